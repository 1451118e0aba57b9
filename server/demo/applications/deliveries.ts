/*
 * Builds the demo's worksheet of delivery rounds, with three records made from the short list of
 * rounds. The position of a round decides how full its record is, so that empty, small and very
 * long values all occur. Customers, orders and goods are links to other worksheets, given by field
 * ids and row ids that must exist there.
 */
import type { Dayjs } from 'dayjs'
import type { FieldValues } from '../../../src/core/fields/types.ts'
import { compare, rowIdOf, type DemoWorksheet } from './worksheet.ts'

/**
 * The order matters: the first round gets the starting place and the instructions, the second the
 * long list of goods.
 */
const rounds = [
  { name: 'Island round', region: { code: '810102', name: '香港特别行政区/香港岛/湾仔区' }, driver: 'budi' },
  {
    name: '九龙线',
    region: { code: '810202', name: '香港特别行政区/九龙/深水埗区' },
    driver: 'chikeung',
  },
  { name: '深圳南山', region: { code: '440305', name: '广东省/深圳市/南山区' }, driver: 'xiaoming' },
]

/**
 * Has the same shape as the places of the customers, with longitude in x and latitude in y.
 */
const pier = {
  title: 'Star Ferry Pier',
  address: 'Central Pier 7, Man Kwong Street, Hong Kong',
  x: 114.1613,
  y: 22.2864,
}

/**
 * A picture held in its own address needs no stored file. Encoding is needed because a bare #
 * would start a fragment and a double quote would end the src attribute it is put into.
 */
const warning = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="64" height="56"><path fill="#e03131" d="M32 0 64 56H0z"/></svg>',
)}`

/**
 * Brings together the kinds of markup a rich text may hold: a ticked list item, coloured and
 * raised text, a table with column widths, an embedded page and a picture.
 */
const instructions = `<h3>Before you start</h3><ul><li>Check the <strong>cool box</strong></li><li class="ticked">带上发票</li></ul>
<p><span style="color: #e03131">Never</span> leave parcels in the rain. The van holds 9 m<sup>3</sup>.</p>
<table border="1"><colgroup><col style="width: 70%;"><col></colgroup><tbody><tr><td>Cool box</td><td>4 °C</td></tr></tbody></table>
<p class="indent"><iframe src="https://maps.example/round" width="300" height="80"></iframe></p>
<p><img src="${warning}" alt="Fragile"></p>`

/** Rounds of the vans: who drives, where to, and what is taken along. */
export function deliveries(today: Dayjs): DemoWorksheet {
  // Rounds 0, 1 and 2 fall on today and the next two days, with no, one and two helpers. They take
  // along 0, 250 and 2 movements. The orders offered for a round are filtered by its own customer
  // field, written as a placeholder in angle brackets, and the goods by the direction out.
  return {
    id: 'deliveries',
    name: 'Delivery rounds 送货',
    icon: 'hezi',
    section: 'orders-warehouse',
    fields: {
      name: { type: 'TEXT', name: 'Round', titleFlag: true, required: true },
      day: {
        type: 'DATE',
        name: 'Day',
        extra: { dateFormatter: 'DAY' },
        defaultValue: { type: 'STATIC', value: [{ text: 'CURRENT_TIME' }] },
      },
      customer: {
        type: 'REFERENCE_RECORD',
        name: 'First stop',
        required: true,
        referenceWorksheetId: 'customers',
        referenceRecordType: 'SINGLE',
        referenceShowComponentIds: ['customers-contact', 'customers-phone', 'customers-area'],
        extra: { present: 'DROPDOWN' },
      },
      orders: {
        type: 'REFERENCE_RECORD',
        name: 'Their orders',
        referenceWorksheetId: 'orders',
        referenceRecordType: 'MULTIPLE',
        referenceShowComponentIds: ['orders-total', 'orders-status', 'orders-orderDate'],
        extra: {
          present: 'CARD',
          selectRecordFilters: [
            {
              componentId: 'orders-customer',
              componentType: 'REFERENCE_RECORD',
              filterType: 'CONTAIN',
              spliceType: 'AND',
              value: { type: 'CUSTOM', custom: '<deliveries-customer>' },
            },
          ],
        },
      },
      driver: { type: 'MEMBER', name: 'Driver' },
      helpers: { type: 'MEMBER', name: 'Helpers', extra: { multiple: true } },
      team: { type: 'DEPARTMENT', name: 'Team' },
      region: { type: 'AREA', name: 'Region', extra: { type: 'PROVINCE_CITY_DISTRICT' } },
      start: { type: 'LOCATION', name: 'Starts at' },
      instructions: { type: 'RICH_TEXT', name: 'Instructions' },
      goods: {
        type: 'REFERENCE_RECORD',
        name: 'Taken along',
        referenceWorksheetId: 'movements',
        referenceRecordType: 'MULTIPLE',
        referenceShowComponentIds: ['movements-quantity', 'movements-shelf'],
        extra: { present: 'CARD', selectRecordFilters: [compare('movements-direction', 'EQUAL', 'out')] },
      },
    },
    records: rounds.map(({ name, region, driver }, index): FieldValues => ({
      name,
      day: today.add(index, 'day').format('YYYY-MM-DD'),
      customer: [rowIdOf('customers', index + 1)],
      driver: [driver],
      helpers: ['priya', 'grace'].slice(0, index),
      team: ['warehouse-team'],
      region,
      start: index ? null : pier,
      instructions: index ? null : instructions,
      goods: Array.from({ length: index === 1 ? 250 : index }, (_, good) => rowIdOf('movements', good + 1)),
    })),
  }
}
