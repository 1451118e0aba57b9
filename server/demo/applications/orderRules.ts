import type { FilterCondition } from '../../../src/core/conditions/types.ts'
import type { BusinessRule } from '../../../src/core/rules/businessRules.ts'

export const largestOrderWithoutReason = 20_000

const hasStatus = (status: string): FilterCondition => ({
  componentId: 'orders-status',
  componentType: 'SINGLE_SELECT',
  filterType: 'EQUAL',
  spliceType: 'AND',
  value: { type: 'STATIC', value: [{ text: status }] },
})

export const orderRules: BusinessRule[] = [
  {
    id: 'large-order',
    enable: true,
    conditions: [
      {
        componentId: 'orders-total',
        componentType: 'FORMULA',
        filterType: 'GREATER',
        spliceType: 'AND',
        value: { type: 'STATIC', value: [{ text: String(largestOrderWithoutReason) }] },
      },
    ],
    actions: [{ type: 'REQUIRED', componentIds: [{ componentId: 'orders-reason' }] }],
  },
  {
    id: 'pick-up',
    enable: true,
    conditions: [
      {
        componentId: 'orders-delivery',
        componentType: 'SINGLE_SELECT',
        filterType: 'EQUAL',
        spliceType: 'AND',
        value: { type: 'STATIC', value: [{ text: 'pickUp' }] },
      },
    ],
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
    conditions: [hasStatus('packed')],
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
    conditions: [hasStatus('paid')],
    actions: [
      { type: 'READONLY', componentIds: [{ componentId: 'orders-lines' }, { componentId: 'orders-terms' }] },
    ],
  },
]
