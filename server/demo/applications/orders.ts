/*
 * Builds two linked worksheets in one go: orders, and the lines they consist of. Each order draws
 * its own lines, appends them to a shared list and keeps their row ids, then derives subtotal, tax
 * and total from them. The list is handed to the lines worksheet only after all orders exist.
 * Amounts are stored in the records and also declared as formulas, so the arithmetic here and the
 * formula strings have to agree.
 */
import type { Dayjs } from 'dayjs'
import { sumBy } from 'es-toolkit'
import type { NumberFormat } from '../../../src/core/fields/settings.ts'
import type { FieldValues } from '../../../src/core/fields/types.ts'
import { withoutNoise } from '../../../src/core/numbers.ts'
import { contract, deliveryNote } from './files.ts'
import { largestOrderWithoutReason, orderRules } from './orderRules.ts'
import { prices } from './products.ts'
import { createRandom, type Random } from './random.ts'
import { compare, option, rowIdOf, type DemoWorksheet } from './worksheet.ts'

/**
 * Spread into the settings of the amount fields of both worksheets, so they share one format.
 */
const money: NumberFormat = { point: 2, showCommas: true, prefix: 'HK$' }
/**
 * Days until payment, by option id. The same numbers appear as scores of the options of the terms
 * field, where the default of dueDate adds the terms to the order date; change both together.
 */
const terms = { now: 0, fortnight: 14, month: 30, quarter: 90 }
/**
 * Also inserted into the tax formula below. The field's name, "Tax (5%)", is fixed text and does
 * not follow.
 */
const taxRate = 0.05
/**
 * These ids must match the options of the status field; orderRules and the views refer to some of
 * them as well.
 */
const statuses = ['draft', 'confirmed', 'packed', 'shipped', 'paid']

/** Orders, and the worksheet that holds their lines. */
export function ordersWithLines(today: Dayjs): [orders: DemoWorksheet, lines: DemoWorksheet] {
  const random = createRandom(37)
  // Filled by createOrder as a side effect. It has to be declared before records, since the orders
  // are created at once and would otherwise reach it before it is initialised.
  const lines: FieldValues[] = []
  const records = Array.from({ length: 64 }, (_, index) => createOrder(index + 1))

  function createOrder(number: number): FieldValues {
    // Order 64 is placed today and order 1 is 88 days old (63 * 1.4 = 88.2, rounded down), so
    // higher numbers never have earlier dates.
    const ordered = today.subtract(Math.floor((64 - number) * 1.4), 'day')
    const own = Array.from({ length: random.between(1, 4) }, () => createLine(random))
    // Row numbers start at 1 and run on through all orders. If 5 lines exist already, three new
    // ones become rows 6, 7 and 8. This must happen before the push below, which changes
    // lines.length.
    const rowIds = own.map((_, index) => rowIdOf('orderLines', lines.length + index + 1))
    lines.push(...own)

    // Adding decimal fractions in binary leaves tiny errors, as in 0.1 + 0.2, so the sum is passed
    // through withoutNoise before it is stored and taxed.
    const subtotal = withoutNoise(sumBy(own, ({ amount }) => amount))
    // Rounded to cents like the ROUND(…,2) in the formula of the tax field. A subtotal of 406.13
    // gives 20.3065, stored as 20.31.
    const tax = toCents(subtotal * taxRate)
    // Drawn once and used three times, so that a pick-up order has neither address nor delivery
    // time, in line with the rule that hides both fields.
    const isPickUp = random.chance(0.25)
    // Object.keys is typed as string[], so the cast is needed to look up the days by the drawn
    // key.
    const term = random.pick(Object.keys(terms) as (keyof typeof terms)[])
    // The number is padded to four digits as the serial number rule prescribes: 7 becomes SO-0007.
    // The due date follows from the drawn term: fortnight on 1 March gives 15 March.
    return {
      number: `SO-${String(number).padStart(4, '0')}`,
      customer: [rowIdOf('customers', random.between(1, 45))],
      orderDate: ordered.format('YYYY-MM-DD'),
      terms: [term],
      dueDate: ordered.add(terms[term], 'day').format('YYYY-MM-DD'),
      status: [random.pick(statuses)],
      seller: [random.pick(['grace', 'priya'])],
      lines: rowIds,
      subtotal,
      tax,
      total: withoutNoise(subtotal + tax),
      reason: subtotal + tax > largestOrderWithoutReason ? 'Agreed with Grace on the phone' : null,
      delivery: [isPickUp ? 'pickUp' : 'delivery'],
      address: isPickUp
        ? null
        : random.pick(['Shop 3, 12 Pitt Street', '后门送货，请先打电话', 'Jl. Melati 8, lantai 2']),
      deliveryTime: isPickUp ? null : random.pick(['08:30', '13:00', '17:45']),
      papers: random.pick([[], [deliveryNote], [deliveryNote, contract]]),
    }
  }

  // The customer's phone is not in the records: it is declared as a field read through
  // orders-customer. Subtotal, tax and total are stored, yet also declared as a sum over the lines
  // and two formulas built on it.
  return [
    {
      id: 'orders',
      name: 'Orders',
      icon: 'gouwuche',
      section: 'orders-main',
      fields: {
        number: {
          type: 'SERIAL_NUMBER',
          name: 'Order no.',
          titleFlag: true,
          extra: {
            rules: [
              { type: 'TEXT', text: 'SO-' },
              { type: 'COUNTER', resetType: 'NONE', start: 1, digitLength: 4, fixedLengthFlag: true },
            ],
          },
        },
        customer: {
          type: 'REFERENCE_RECORD',
          name: 'Customer',
          referenceWorksheetId: 'customers',
          referenceRecordType: 'SINGLE',
          referenceRelationType: 'TWO_WAY',
          referenceSourceId: 'customers-orders',
          referenceShowComponentIds: ['customers-name', 'customers-contact', 'customers-phone'],
          extra: { present: 'DROPDOWN' },
        },
        total: {
          type: 'FORMULA',
          name: 'Total',
          extra: {
            dataType: 'DIGIT',
            computeType: 'CUSTOM',
            digitValue: { custom: '<orders-subtotal>+<orders-tax>' },
            ...money,
          },
        },
        status: {
          type: 'SINGLE_SELECT',
          name: 'Status',
          required: true,
          extra: {
            present: 'DROPDOWN',
            colorful: true,
            options: [
              option('draft', 'Draft', '#B3B3B3', { defaultFlag: true }),
              option('confirmed', 'Confirmed', '#268BFB'),
              option('packed', '已打包', '#FAB302'),
              option('shipped', 'Dikirim', '#8464FB'),
              option('paid', 'Paid', '#6FD102'),
            ],
          },
        },
        customerPhone: {
          type: 'REFERENCE_FIELD',
          name: 'Customer’s mobile',
          referenceRecordId: 'orders-customer',
          referenceComponentId: 'customers-phone',
        },
        orderDate: {
          type: 'DATE',
          name: 'Order date',
          required: true,
          extra: { dateFormatter: 'DAY' },
          defaultValue: { type: 'STATIC', value: [{ text: 'CURRENT_TIME' }] },
        },
        terms: {
          type: 'SINGLE_SELECT',
          name: 'Payment',
          extra: {
            present: 'DROPDOWN',
            enableScoreFlag: true,
            options: [
              option('now', 'At once', '', { score: 0 }),
              option('fortnight', 'Within 14 days', '', { score: 14, defaultFlag: true }),
              option('month', 'Within 30 days', '', { score: 30 }),
              option('quarter', 'Within 90 days', '', { score: 90 }),
            ],
          },
        },
        dueDate: {
          type: 'DATE',
          name: 'Due on',
          extra: { dateFormatter: 'DAY' },
          defaultValue: { type: 'FORMULA', formula: 'DATEADD(<orders-orderDate>,<orders-terms>,"d")' },
        },
        seller: {
          type: 'MEMBER',
          name: 'Sold by',
          defaultValue: { type: 'STATIC', value: [{ text: 'CURRENT_USER' }] },
        },
        goods: { type: 'DIVIDER', name: 'Goods', extra: { showTitle: true, value: '' } },
        lines: {
          type: 'SUBFORM',
          name: 'Lines',
          required: true,
          referenceWorksheetId: 'orderLines',
          referenceShowComponentIds: [
            'orderLines-product',
            'orderLines-price',
            'orderLines-quantity',
            'orderLines-discount',
            'orderLines-amount',
          ],
        },
        subtotal: {
          type: 'SUMMARY',
          name: 'Subtotal',
          referenceRecordId: 'orders-lines',
          referenceComponentId: 'orderLines-amount',
          extra: { type: 'SUM', ...money },
        },
        tax: {
          type: 'FORMULA',
          name: 'Tax (5%)',
          extra: {
            dataType: 'DIGIT',
            computeType: 'CUSTOM',
            digitValue: { custom: `ROUND(<orders-subtotal>*${taxRate},2)` },
            ...money,
          },
        },
        reason: { type: 'TEXT', name: 'Reason for a large order', extra: { multiline: true } },
        delivery: {
          type: 'SINGLE_SELECT',
          name: 'Delivery',
          extra: {
            present: 'LIST',
            options: [
              option('delivery', 'We deliver 送货', '', { defaultFlag: true }),
              option('pickUp', 'Pick-up 自提'),
            ],
          },
        },
        address: { type: 'TEXT', name: 'Delivery address' },
        deliveryTime: { type: 'DATETIME', name: 'Not before', extra: { type: 'MINUTES' } },
        papers: { type: 'FILE', name: 'Papers' },
      },
      rules: orderRules,
      views: [
        { name: 'All orders' },
        {
          name: 'To be paid',
          sort: 'orders-dueDate,ASC',
          filters: [compare('orders-status', 'NOT_EQUAL', 'paid')],
        },
        {
          name: 'Due dates',
          type: 'CALENDAR',
          extra: {
            startDateComponentId: 'orders-dueDate',
            calendarShowType: 'FIELD',
            styleComponentId: 'orders-status',
          },
        },
      ],
      records,
    },
    orderLines(lines),
  ]
}

/**
 * Noise is removed before rounding, because a product a hair below half a cent would round the
 * wrong way. For example 142.5 * 3 * 0.95 is 406.125, which becomes 40612.5, then 40613, then
 * 406.13; slightly less would give 406.12.
 */
const toCents = (amount: number) => Math.round(withoutNoise(amount) * 100) / 100

/**
 * Fixes amount as a number, so that createOrder can sum the lines without a cast.
 */
interface Line extends FieldValues {
  amount: number
}

/**
 * Draws a product and copies its current price into the line. The amount repeats the formula of
 * the amount field in orderLines: price times quantity, less the discount, rounded to cents.
 */
function createLine(random: Random): Line {
  // Counts from 1 like the row ids, hence product - 1 for the price. Both point at the same
  // product because prices and the product records are made from one list in the same order.
  const product = random.between(1, prices.length)
  const price = prices[product - 1]!
  const quantity = random.between(1, 24)
  // A fraction, not a percentage: 0.05 is 5% off. Zero fills three of the five places to make it
  // the commonest discount.
  const discount = random.pick([0, 0, 0, 0.05, 0.1])
  const amount = toCents(price * quantity * (1 - discount))
  return { product: [rowIdOf('products', product)], price, quantity, discount, amount }
}

/**
 * Wraps the given array without copying it, so it has to be complete by the time the worksheet is
 * read. It names no section; the lines field of an order refers to it as a subform. The price is a
 * stored number whose default comes from the chosen product, so each line has a price of its own.
 */
function orderLines(records: FieldValues[]): DemoWorksheet {
  return {
    id: 'orderLines',
    name: 'Order lines',
    icon: 'gouwuche',
    fields: {
      product: {
        type: 'REFERENCE_RECORD',
        name: 'Product',
        referenceWorksheetId: 'products',
        referenceRecordType: 'SINGLE',
        referenceShowComponentIds: ['products-name', 'products-price', 'products-stock'],
        extra: { present: 'DROPDOWN' },
      },
      price: {
        type: 'DIGIT',
        name: 'Price',
        required: true,
        extra: money,
        defaultValue: {
          type: 'CUSTOM',
          custom: '<products-price~orderLines-product>',
          extra: [{ componentId: 'products-price', referenceRecordId: 'orderLines-product' }],
        },
      },
      quantity: {
        type: 'DIGIT',
        name: 'Quantity',
        required: true,
        extra: { point: 0, minValue: 1, maxValue: 9999 },
      },
      discount: { type: 'DIGIT', name: 'Discount', extra: { point: 0, showPercent: true } },
      amount: {
        type: 'FORMULA',
        name: 'Amount',
        extra: {
          dataType: 'DIGIT',
          computeType: 'CUSTOM',
          digitValue: {
            custom: 'ROUND(<orderLines-price>*<orderLines-quantity>*(1-<orderLines-discount>),2)',
          },
          ...money,
        },
      },
    },
    records,
  }
}
