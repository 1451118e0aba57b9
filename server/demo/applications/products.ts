/*
 * Builds the product worksheet from one fixed list, along with the prices, the barcodes and an
 * archived price list derived from it. The position in the list is what ties these together:
 * product 1 is the first entry everywhere, including in the order lines that are made from prices.
 * Names, categories and prices are fixed, while stock, photos and arrivals are drawn at random.
 */
import type { Dayjs } from 'dayjs'
import type { FieldValues } from '../../../src/core/fields/types.ts'
import { parcelPictures } from './files.ts'
import { createRandom } from './random.ts'
import { compare, option, type DemoWorksheet } from './worksheet.ts'

/**
 * Moving or removing an entry renumbers all products after it, and with them their barcodes and
 * the products that order lines refer to. The category must be the id of an option of the category
 * field.
 */
const goods: [name: string, category: string, price: number][] = [
  ['Oolong tea 乌龙茶 250 g', 'food', 68],
  ['Kopi Gayo beans 1 kg', 'food', 142.5],
  ['Sambal bajak, 12 jars', 'food', 210],
  ['陈年普洱茶饼', 'food', 388],
  ['Rice crackers 海苔米饼', 'food', 24.9],
  ['Bamboo steamer ∅ 25 cm', 'kitchen', 55],
  ['Enamel teapot, blue', 'kitchen', 129],
  ['不锈钢火锅', 'kitchen', 320],
  ['Wok with wooden handle', 'kitchen', 178],
  ['Batik tablecloth', 'home', 245],
  ['Rattan armchair', 'home', 1480],
  ['手工陶瓷花瓶', 'home', 560],
  ['Lampion kertas merah', 'home', 35],
  ['Camping stove', 'outdoor', 399],
  ['折叠自行车', 'outdoor', 2690],
  ['Rain jacket, size M', 'outdoor', 450],
  ['Payung lipat', 'outdoor', 89],
  ['Sun hat 🌞', 'outdoor', 75],
]

/**
 * Takes the product number counted from 1, not the index: the first product is HT-1001 and the
 * eighteenth HT-1018.
 */
export const barcodeOf = (product: number) => `HT-${1000 + product}`

/**
 * Indexed from 0, so the price of product 1 is prices[0], which is 68.
 */
export const prices = goods.map(([, , price]) => price)

export function products(today: Dayjs): DemoWorksheet {
  // Each product draws in the order photo, stock, arrival. The month of arrival is drawn only if
  // there is one, so a change in that chance also shifts the products after it.
  const random = createRandom(23)
  // Pictures are dealt out in turn and start over when they run out. An arrival lies one to four
  // months ahead and is stored without a day, to suit the MONTH format. Month ends do no harm:
  // Dayjs turns 31 January plus one month into the last day of February, not a day in March.
  return {
    id: 'products',
    name: 'Products',
    icon: 'gouwudai',
    section: 'orders-warehouse',
    fields: {
      name: { type: 'TEXT', name: 'Product', titleFlag: true, required: true },
      photo: { type: 'IMAGE', name: 'Photos' },
      price: {
        type: 'DIGIT',
        name: 'Price',
        required: true,
        extra: { point: 2, showCommas: true, prefix: 'HK$', minValue: 0 },
      },
      category: {
        type: 'SINGLE_SELECT',
        name: 'Category',
        extra: {
          present: 'LIST',
          options: [
            option('food', 'Food 食品'),
            option('kitchen', 'Kitchen'),
            option('home', 'Rumah'),
            option('outdoor', 'Outdoor'),
          ],
        },
      },
      stock: { type: 'DIGIT', name: 'In stock', extra: { point: 0, suffix: 'pcs' } },
      arrival: { type: 'DATE', name: 'Next arrival', extra: { dateFormatter: 'MONTH' } },
      description: { type: 'RICH_TEXT', name: 'Description' },
      barcode: { type: 'TEXT', name: 'Barcode 条码', allowScanningInputFlag: true },
      manual: { type: 'FILE', name: 'Instructions' },
    },
    views: [
      { name: 'All products', sort: 'products-name,ASC' },
      {
        name: '库存不足',
        sort: 'products-stock,ASC',
        filters: [compare('products-stock', 'LESS_EQUAL', '20')],
      },
    ],
    records: goods.map(([name, category, price], index): FieldValues => ({
      name,
      category: [category],
      price,
      photo: random.chance(0.8) ? [parcelPictures[index % parcelPictures.length]] : [],
      stock: random.between(0, 180),
      arrival: random.chance(0.6) ? today.add(random.between(1, 4), 'month').format('YYYY-MM') : null,
      description: `<p><b>${name}</b></p><ul><li>Checked by hand</li><li>包装完好</li></ul>`,
      barcode: barcodeOf(index + 1),
    })),
  }
}

/** Put away: only administrators still see it. */
export const oldPrices: DemoWorksheet = {
  id: 'oldPrices',
  name: 'Prices of last year',
  icon: 'biji',
  section: 'orders-archive',
  hide: true,
  fields: {
    name: { type: 'TEXT', name: 'Product', titleFlag: true },
    price: { type: 'DIGIT', name: 'Price', extra: { point: 2, prefix: 'HK$' } },
  },
  records: goods.map(([name, , price]) => ({ name, price: Math.round(price * 0.95) })),
}
