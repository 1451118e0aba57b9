/*
 * Builds the demo's worksheet of customers: its fields, three views and one record for each name
 * in the list. The constants supply the values, and createCustomer draws from them with one random
 * generator. Dates are counted back from the day passed in, so the data ages along with the demo.
 * Other worksheets are tied in by id strings, which have to match the fields defined there.
 */
import type { Dayjs } from 'dayjs'
import type { FieldValues } from '../../../src/core/fields/types.ts'
import { createRandom } from './random.ts'
import { isMine, option, type DemoWorksheet } from './worksheet.ts'

/**
 * One record is made for each name, in this order. The name field is marked unique, so a new entry
 * must differ from the others.
 */
const names = [
  'Blue Anchor Café',
  'Peak Outdoor Supplies',
  'Mrs. Wong’s Kitchen',
  'Lantau Surf School',
  'Harbour View Hotel',
  '金龙茶餐厅',
  '深圳市南山区科技园华强电子有限公司',
  '广州白云百货',
  '小熊猫玩具店 🐼',
  '青岛海洋渔具',
  'Toko Sumber Makmur',
  'Warung Bu Siti',
  'PT Cahaya Abadi Sejahtera Internasional',
  'Kopi Senja ☕',
  'Bengkel Pak Joko',
  '順德雙皮奶',
  '旺角運動城',
  '元朗榮華餅家',
  '西貢遊艇會',
  '大澳漁村合作社',
  'Northwind Bikes',
  'Ocean & Sons',
  'The Little Paper Shop',
  'Green Thumb Garden Centre',
  'Old Mill Bakery',
  '上海弄堂咖啡',
  '北京胡同酒店',
  '成都辣妹子火锅',
  '杭州西湖茶庄',
  '厦门鼓浪屿民宿',
  'Toko Buku Pelangi',
  'Hotel Melati Indah',
  'CV Maju Bersama',
  'Restoran Padang Jaya',
  'Apotek Sehat',
  '銅鑼灣書店',
  '荃灣五金行',
  '沙田花卉',
  '九龍城泰國雜貨',
  '長洲玻璃糖葫蘆',
  'Sunny Side Hostel 🌞',
  'Kwun Tong Print House',
  'Yau Ma Tei Fruit Market',
  'Studio Nine',
  'Zephyr Sailing',
]
/**
 * There are fewer contacts than customers, so the same one turns up at several shops.
 */
const contacts = [
  '陈伟',
  'Siti Rahma',
  'Tom Baker',
  '黃美玲',
  'Agus Wijaya',
  'Emily Clark',
  '李静',
  'Dewi Lestari',
  '吳家俊',
]
/**
 * Code and name are picked together as one value, so they always stay a pair.
 */
const areas = [
  { code: '810102', name: '香港特别行政区/香港岛/湾仔区' },
  { code: '810203', name: '香港特别行政区/九龙/深水埗区' },
  { code: '440305', name: '广东省/深圳市/南山区' },
  { code: '440106', name: '广东省/广州市/天河区' },
  { code: '310101', name: '上海市/市辖区/黄浦区' },
]
/**
 * x is the longitude and y the latitude: the place in Jakarta has a negative y because it lies
 * south of the equator.
 */
export const places = [
  {
    title: 'Star Ferry Pier',
    address: 'Central Pier 7, Man Kwong Street, Hong Kong',
    x: 114.1613,
    y: 22.2864,
  },
  { title: '旺角東站', address: '香港九龍旺角聯運街', x: 114.1716, y: 22.3222 },
  { title: 'Grand Indonesia', address: 'Jl. M.H. Thamrin No. 1, Jakarta Pusat', x: 106.8206, y: -6.1951 },
]
/**
 * Long enough to show how a multiline field copes. Each repetition ends with a space, so the last
 * one is trimmed off where the note is used.
 */
const longNote =
  'Pays on time and orders every second week. Prefers deliveries before ten in the morning, through the back door in the lane: the front is closed until noon. '.repeat(
    4,
  )

/**
 * These are the keys of the options of the category field below. A key added here needs an option
 * there as well.
 */
const categories = ['wholesale', 'retail', 'restaurant', 'hotel']

export function customers(today: Dayjs): DemoWorksheet {
  // Made inside the function, so each call starts a new generator with the same number instead of
  // going on where the last call stopped.
  const random = createRandom(11)
  // The index keeps phone numbers apart: customer 0 gets the digits 1000000 after the prefix,
  // customer 2 gets 1015838, and all 45 stay at seven digits. Credit limits are multiples of 5000
  // up to 300000, within the field's maximum of 500000, and ratings fit its five stars. Single
  // choices and members are stored as arrays, even with one entry.
  const createCustomer = (name: string, index: number): FieldValues => ({
    name,
    category: [random.pick(categories)],
    contact: random.pick(contacts),
    phone: `+8526${String(1000000 + index * 7919).padStart(7, '0')}`,
    email: `office@customer-${index + 1}.example`,
    area: random.pick(areas),
    place: random.chance(0.5) ? random.pick(places) : null,
    rating: random.between(0, 5),
    since: today.subtract(random.between(30, 3000), 'day').format('YYYY-MM-DD'),
    creditLimit: random.between(2, 60) * 5000,
    manager: [random.pick(['grace', 'priya', 'xiaoming'])],
    note: random.chance(0.15)
      ? longNote.trim()
      : random.pick([null, 'Reklame tahunan', '季度结算', 'Ask for the new catalogue']),
  })

  // Ids of fields join the worksheet's id and the field's key, as in customers-manager, so
  // renaming a key means changing the filters, sorting and references that spell it out. The
  // fields orders and visits are two-way links whose other ends are orders-customer and
  // visits-customer. The count of orders works through customers-orders. Records leave these three
  // and the code empty, as createCustomer sets no value for them.
  return {
    id: 'customers',
    name: 'Customers',
    icon: 'tongxunlu',
    section: 'orders-main',
    fields: {
      name: {
        type: 'TEXT',
        name: 'Customer',
        titleFlag: true,
        required: true,
        unique: true,
        hint: 'As on the invoice',
      },
      category: {
        type: 'SINGLE_SELECT',
        name: 'Kind',
        extra: {
          present: 'DROPDOWN',
          addOption: true,
          colorful: true,
          options: [
            option('wholesale', 'Wholesale', '#268BFB', { position: 1 }),
            option('retail', 'Retail', '#6FD102', { position: 2 }),
            option('restaurant', 'Restaurant', '#FA6F32', { position: 3 }),
            option('hotel', 'Hotel', '#8464FB', { position: 4 }),
          ],
        },
      },
      contact: { type: 'TEXT', name: 'Contact' },
      phone: {
        type: 'TELEPHONE',
        name: 'Mobile',
        extra: {
          type: 'MOBILE',
          enableCountryFlag: true,
          defaultCountry: ['HK'],
          commonCountries: ['HK', 'CN', 'ID'],
        },
      },
      email: { type: 'MAIL', name: 'Email' },
      area: { type: 'AREA', name: 'Region' },
      place: { type: 'LOCATION', name: 'Shop' },
      rating: { type: 'RATE', name: 'Reliability', extra: { star: 5 } },
      since: { type: 'DATE', name: 'Customer since', extra: { dateFormatter: 'DAY' } },
      creditLimit: {
        type: 'DIGIT',
        name: 'Credit limit',
        extra: { point: 0, showCommas: true, prefix: 'HK$', minValue: 0, maxValue: 500000 },
      },
      manager: {
        type: 'MEMBER',
        name: 'Looked after by',
        defaultValue: { type: 'STATIC', value: [{ text: 'CURRENT_USER' }] },
      },
      note: { type: 'TEXT', name: 'Notes', extra: { multiline: true } },
      code: {
        type: 'DATA_BARCODE',
        name: 'Customer code',
        extra: { type: 'QR_CODE', dataSourceType: 'RECORD_LINK' },
      },
      orders: {
        type: 'REFERENCE_RECORD',
        name: 'Orders',
        referenceWorksheetId: 'orders',
        referenceRecordType: 'MULTIPLE',
        referenceRelationType: 'TWO_WAY',
        referenceSourceId: 'orders-customer',
        referenceShowComponentIds: ['orders-total', 'orders-status', 'orders-dueDate'],
        extra: { present: 'TABLE' },
      },
      orderCount: {
        type: 'SUMMARY',
        name: 'Number of orders',
        referenceRecordId: 'customers-orders',
        referenceComponentId: 'RECORDS',
        extra: { type: 'COUNT_NON_NULL' },
      },
      visits: {
        type: 'REFERENCE_RECORD',
        name: 'Visits 拜访',
        referenceWorksheetId: 'visits',
        referenceRecordType: 'MULTIPLE',
        referenceRelationType: 'TWO_WAY',
        referenceSourceId: 'visits-customer',
        referenceShowComponentIds: ['visits-start', 'visits-visitors', 'visits-result'],
        extra: { present: 'TABLE' },
      },
    },
    views: [
      { name: 'All customers' },
      {
        name: 'My customers',
        filters: [isMine('customers-manager')],
      },
      {
        name: 'Best first',
        sort: 'customers-rating,DESC',
        quickFilters: ['category', 'name', 'since', 'manager', 'rating', 'creditLimit', 'area'].map(
          (field) => ({
            componentId: `customers-${field}`,
          }),
        ),
      },
    ],
    records: names.map(createCustomer),
  }
}
