/*
 * Builds two demo worksheets that belong together: requests for a quote, and the parcels each
 * request lists in a subform. Requests point to their parcels by row id, and a summary field adds
 * up the weights. The pictures come from the ids in files.ts, and the customer is a link to the
 * customers worksheet. Dates are counted forward from the day passed in.
 */
import type { Dayjs } from 'dayjs'
import type { FieldValues } from '../../../src/core/fields/types.ts'
import { parcelPictures } from './files.ts'
import { option, rowIdOf, type DemoWorksheet } from './worksheet.ts'

/**
 * Requests refer to these by position, counted from 1, and repeat their total weight as a fixed
 * number. The third request holds parcels 3 and 4, so its weight is 220 + 8 = 228. Changing a
 * weight or the order here means changing the requests too.
 */
const parcels: FieldValues[] = [
  { content: 'Bicycles, boxed', weight: 96 },
  { content: '茶具 12 箱', weight: 140 },
  { content: 'Buku pelajaran', weight: 220 },
  { content: '展覽海報', weight: 8 },
]

/** Requests for a quote. Most come from outside, through public forms. */
export function inquiriesWithParcels(today: Dayjs): [inquiries: DemoWorksheet, parcels: DemoWorksheet] {
  // Gives a date some days ahead, in the form the records store: day(9) is nine days after today.
  const day = (days: number) => today.add(days, 'day').format('YYYY-MM-DD')
  // The order of the pair is part of the return type: requests first, then parcels. The parcels
  // worksheet has no section, as its rows are shown inside a request. Views hide fields by their
  // bare key, such as price, while references use the full id, such as parcels-weight. Choices in
  // the records are arrays of option keys, so a renamed option has to be renamed there as well.
  // The three requests differ on purpose in what they leave out: only the first has pictures and a
  // linked customer, and the last has neither a date nor a price.
  return [
    {
      id: 'inquiries',
      name: 'Quote requests 询价',
      icon: 'tongxunlu',
      section: 'shipping-main',
      fields: {
        name: { type: 'TEXT', name: 'Your name', titleFlag: true, required: true },
        mail: { type: 'MAIL', name: 'Email' },
        phone: {
          type: 'TELEPHONE',
          name: 'Phone',
          extra: { type: 'MOBILE', enableCountryFlag: true, defaultCountry: ['HK'] },
        },
        route: {
          type: 'SINGLE_SELECT',
          name: 'Where to',
          required: true,
          extra: {
            present: 'LIST',
            options: [
              option('hongkong', 'Hong Kong 香港', '', { defaultFlag: true }),
              option('shenzhen', '深圳'),
              option('jakarta', 'Jakarta'),
            ],
          },
        },
        day: { type: 'DATE', name: 'Wanted on', extra: { dateFormatter: 'DAY' } },
        pictures: { type: 'IMAGE', name: 'Pictures of the goods' },
        parcels: {
          type: 'SUBFORM',
          name: 'Parcels',
          referenceWorksheetId: 'parcels',
          referenceShowComponentIds: ['parcels-content', 'parcels-weight', 'parcels-papers'],
        },
        weight: {
          type: 'SUMMARY',
          name: 'Total weight',
          referenceRecordId: 'inquiries-parcels',
          referenceComponentId: 'parcels-weight',
          extra: { type: 'SUM', suffix: ' kg' },
        },
        remarks: { type: 'TEXT', name: 'Anything else?', extra: { multiline: true } },
        status: {
          type: 'SINGLE_SELECT',
          name: 'Status',
          extra: {
            present: 'DROPDOWN',
            colorful: true,
            options: [
              option('new', 'New', '#268BFB', { defaultFlag: true }),
              option('quoted', 'Quoted 已报价', '#FAB302'),
              option('won', 'Won', '#6FD102'),
              option('lost', 'Lost', '#B3B3B3'),
            ],
          },
        },
        price: { type: 'DIGIT', name: 'Our price', extra: { point: 2, showCommas: true, prefix: 'HK$' } },
        clerk: {
          type: 'MEMBER',
          name: 'Handled by',
          defaultValue: { type: 'STATIC', value: [{ text: 'CURRENT_USER' }] },
        },
        customer: {
          type: 'REFERENCE_RECORD',
          name: 'Customer',
          referenceWorksheetId: 'customers',
          referenceRecordType: 'SINGLE',
          referenceShowComponentIds: ['customers-contact', 'customers-rating'],
          extra: { present: 'DROPDOWN' },
        },
        source: { type: 'TEXT', name: 'Came from' },
        browser: { type: 'TEXT', name: 'Browser' },
        code: {
          type: 'DATA_BARCODE',
          name: 'Code for the customer',
          extra: { type: 'QR_CODE', dataSourceType: 'RECORD_LINK' },
          referenceShowComponentIds: [
            'inquiries-name',
            'inquiries-route',
            'inquiries-day',
            'inquiries-status',
          ],
        },
      },
      views: [{ name: 'All requests', hides: ['price', 'source', 'browser'] }, { name: 'For the office' }],
      records: [
        {
          name: 'Northwind Bikes',
          mail: 'bikes@northwind.example',
          route: ['jakarta'],
          day: day(9),
          pictures: parcelPictures.slice(0, 2),
          parcels: [rowIdOf('parcels', 1)],
          weight: 96,
          status: ['quoted'],
          price: 4200,
          clerk: ['grace'],
          customer: [rowIdOf('customers', 27)],
        },
        {
          name: '杭州西湖茶庄',
          route: ['shenzhen'],
          day: day(4),
          parcels: [rowIdOf('parcels', 2)],
          weight: 140,
          status: ['won'],
          price: 1850.5,
          clerk: ['xiaoming'],
        },
        {
          name: 'Toko Buku Pelangi',
          route: ['hongkong'],
          parcels: [rowIdOf('parcels', 3), rowIdOf('parcels', 4)],
          weight: 228,
          remarks: 'Harap hubungi sebelum pukul 10.',
          status: ['new'],
          clerk: ['grace'],
        },
      ],
    },
    {
      id: 'parcels',
      name: 'Parcels',
      icon: 'hezi',
      fields: {
        content: { type: 'TEXT', name: 'What is in it', titleFlag: true, required: true },
        weight: { type: 'DIGIT', name: 'Weight in kg', extra: { point: 0, minValue: 0 } },
        papers: { type: 'FILE', name: 'Customs papers' },
      },
      records: parcels,
    },
  ]
}
