/*
 * Declares what the order form demands, hides, refuses or locks, depending on the values of an
 * order. The rules are plain data that point at fields and options by id, so they must follow any
 * renaming in the orders worksheet.
 */
import type { BusinessRule } from '../../../src/core/rules/businessRules.ts'
import { compare } from './worksheet.ts'

/**
 * Shared with the generated orders, which carry a reason exactly when their total is above this
 * limit. An order of exactly 20,000 needs none.
 */
export const largestOrderWithoutReason = 20_000

/**
 * The date rule is strict, so an order due on the day it was placed passes. Packed locks only two
 * columns of the lines, while paid names the whole lines field and the terms.
 */
export const orderRules: BusinessRule[] = [
  {
    id: 'large-order',
    enable: true,
    conditions: [compare('orders-total', 'GREATER', String(largestOrderWithoutReason))],
    actions: [{ type: 'REQUIRED', componentIds: [{ componentId: 'orders-reason' }] }],
  },
  {
    id: 'pick-up',
    enable: true,
    conditions: [compare('orders-delivery', 'EQUAL', 'pickUp')],
    actions: [
      {
        type: 'HIDE',
        componentIds: [{ componentId: 'orders-address' }, { componentId: 'orders-deliveryTime' }],
      },
    ],
  },
  {
    id: 'due-before-ordered',
    enable: true,
    conditions: [
      {
        componentId: 'orders-dueDate',
        componentType: 'DATE',
        filterType: 'LESS',
        spliceType: 'AND',
        value: { type: 'CUSTOM', custom: '<orders-orderDate>', extra: [{ componentId: 'orders-orderDate' }] },
      },
    ],
    actions: [
      {
        type: 'ERROR',
        message: 'An order can’t be due before it was placed',
        componentIds: [{ componentId: 'orders-dueDate' }],
      },
    ],
  },
  {
    id: 'packed',
    enable: true,
    conditions: [compare('orders-status', 'EQUAL', 'packed')],
    actions: [
      {
        type: 'READONLY',
        componentIds: [
          { componentId: 'orders-lines', childComponentIds: ['orderLines-product', 'orderLines-quantity'] },
        ],
      },
    ],
  },
  {
    id: 'paid',
    enable: true,
    conditions: [compare('orders-status', 'EQUAL', 'paid')],
    actions: [
      { type: 'READONLY', componentIds: [{ componentId: 'orders-lines' }, { componentId: 'orders-terms' }] },
    ],
  },
]
