/*
 * Builds the worksheet of stock movements with 5000 random records, spread evenly over the last
 * 500 days. The days are formatted once into a list and then looked up by record index, so records
 * come out in order of date, oldest first.
 */
import type { Dayjs } from 'dayjs'
import type { FieldValues } from '../../../src/core/fields/types.ts'
import { createRandom } from './random.ts'
import { compare, option, type DemoWorksheet } from './worksheet.ts'

const goods = [
  'Oolong tea',
  '普洱茶饼',
  'Kopi Gayo',
  'Enamel teapot',
  '竹蒸笼',
  'Rattan armchair',
  'Payung lipat',
  '花瓶 🏺',
]
const shelves = ['A1', 'A2', 'B1', 'B7', 'C3', '冷库']

/** Everything that went in or out of the warehouse: thousands of records. */
export function movements(today: Dayjs): DemoWorksheet {
  const random = createRandom(71)
  // Reversed so that the list begins 499 days ago and ends today. Ten records share a day: records
  // 0 to 9 take days[0], and records 4990 to 4999 take days[499]. Raising the number of records
  // without lengthening this list would leave the extra ones with an undefined day.
  const days = Array.from({ length: 500 }, (_, index) =>
    today.subtract(index, 'day').format('YYYY-MM-DD'),
  ).reverse()
  // The second view filters on the option id out, not on its label, so the label can change
  // freely.
  return {
    id: 'movements',
    name: '出入库记录',
    icon: 'hezi',
    section: 'stock-main',
    fields: {
      label: { type: 'TEXT', name: '货品', titleFlag: true, required: true },
      direction: {
        type: 'SINGLE_SELECT',
        name: '方向',
        extra: {
          colorful: true,
          options: [option('in', '入库', '#6FD102'), option('out', '出库', '#FA6F32')],
        },
      },
      quantity: { type: 'DIGIT', name: '数量', extra: { point: 0, showCommas: true } },
      day: { type: 'DATE', name: '日期', extra: { dateFormatter: 'DAY' } },
      shelf: { type: 'TEXT', name: '货位' },
      clerk: { type: 'MEMBER', name: '经手人' },
    },
    // The scanners at the gate write these records; by hand only administrators add one.
    switches: [{ switchGroup: 'WORKSHEET', event: 'RECORD_CREATE', enable: true, scope: 'ADMIN' }],
    views: [
      { name: '全部' },
      {
        name: '出库',
        sort: 'movements-quantity,DESC',
        filters: [compare('movements-direction', 'EQUAL', 'out')],
      },
    ],
    records: Array.from({ length: 5000 }, (_, index): FieldValues => ({
      label: `${random.pick(goods)} #${index + 1}`,
      direction: [random.pick(['in', 'out'])],
      quantity: random.between(1, 2400),
      day: days[Math.floor(index / 10)],
      shelf: random.pick(shelves),
      clerk: [random.pick(['xiaoming', 'chikeung'])],
    })),
  }
}
