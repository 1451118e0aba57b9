/*
 * Turns a fixed list of purchase wishes into the records of the `purchases` worksheet and pairs
 * them with the field definitions. The dates are counted from the `today` that is passed in, so
 * the deadlines lie ahead whenever the demo starts. Record keys and field keys are the same short
 * names, because `seedWorksheet` prefixes both with the worksheet id.
 */
import type { Dayjs } from 'dayjs'
import type { FieldValues } from '../../../src/core/fields/types.ts'
import { option, type DemoWorksheet } from './worksheet.ts'

/**
 * The entries are read by position, and their order carries meaning: the index decides urgency,
 * deadline and which purchase counts as ordered. Inserting a row at the top would move the order
 * number to it.
 */
const wishes: [thing: string, shop: string, price: number, reason: string][] = [
  ['Label printer', 'Northwind Office', 1890, 'The old one eats every third label.'],
  ['Kursi kantor, 4 buah', 'Toko Mebel Jaya', 5200, 'Untuk kantor Jakarta.'],
  ['冷库门锁', '荃灣五金行', 760, '旧锁已经打不开了。'],
  ['叉车轮胎一对', '捷运设备', 3400, '磨损严重，影响安全。'],
  ['Camera for the catalogue 📷', 'Studio Nine', 8600, 'Product pictures are due in spring.'],
  ['Standing desk', 'Northwind Office', 4100, ''],
  ['Mesin kopi', 'Kopi Senja', 2950, 'Dapur lantai dua.'],
  ['手持扫码枪 3 把', '华强电子', 1350, '盘点用。'],
]

/** What people would like to have bought. */
export function purchases(today: Dayjs): DemoWorksheet {
  // Index 0, 3 and 6 become urgent. Deadlines run from 7 days ahead for index 0 to 28 for index 7.
  // An empty reason is stored as null, as for the standing desk. Spreading `false` adds nothing,
  // so later records have no `orderNumber` or `arrival` key at all.
  const createPurchase = (
    [item, supplier, amount, reason]: (typeof wishes)[number],
    index: number,
  ): FieldValues => ({
    item,
    supplier,
    amount,
    reason: reason || null,
    urgency: [index % 3 ? 'normal' : 'high'],
    neededBy: today.add(7 + index * 3, 'day').format('YYYY-MM-DD'),
    // The first one has been ordered.
    ...(index === 0 && { orderNumber: 'NW-20418', arrival: today.add(3, 'day').format('YYYY-MM-DD') }),
  })

  return {
    id: 'purchases',
    name: 'Purchase orders 采购',
    icon: 'gouwudai',
    section: 'invoices-main',
    fields: {
      item: { type: 'TEXT', name: 'What to buy', titleFlag: true, required: true },
      supplier: { type: 'TEXT', name: 'From' },
      amount: {
        type: 'DIGIT',
        name: 'Price',
        required: true,
        extra: { point: 2, showCommas: true, prefix: 'HK$', minValue: 0 },
      },
      urgency: {
        type: 'SINGLE_SELECT',
        name: 'Urgency',
        extra: {
          present: 'LIST',
          colorful: true,
          options: [
            option('normal', 'Normal', '#268BFB', { defaultFlag: true }),
            option('high', 'High', '#FB4B51'),
          ],
        },
      },
      neededBy: { type: 'DATE', name: 'Needed by', extra: { dateFormatter: 'DAY' } },
      reason: { type: 'TEXT', name: 'Reason', extra: { multiline: true } },
      orderNumber: { type: 'TEXT', name: 'Supplier’s order number' },
      arrival: { type: 'DATE', name: 'Arrives on', extra: { dateFormatter: 'DAY' } },
    },
    records: wishes.map(createPurchase),
  }
}
