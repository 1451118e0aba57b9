/*
 * Makes up sixty customer visits, one a day, from thirty days ago until twenty-nine days ahead.
 * Past visits get a result, a report and sometimes pictures or a signature, while those from today
 * on leave these empty. The choices come from a seeded generator, so they repeat at each start and
 * just the dates move along. `seedWorksheets` later reads the `customer` links to fill the other
 * side in the customers.
 */
import type { Dayjs } from 'dayjs'
import type { FieldValues } from '../../../src/core/fields/types.ts'
import { places } from './customers.ts'
import { parcelPictures, signature } from './files.ts'
import { createRandom } from './random.ts'
import { option, rowIdOf, type DemoWorksheet } from './worksheet.ts'

const purposes = [
  'New catalogue',
  '季度拜访',
  'Tagihan terlambat',
  'Tasting ☕',
  '新店开业',
  'Complaint about packaging',
]
const reports = [
  'They want to try the new tea in spring.',
  '客户对包装很满意，下个月再联系。',
  'Minta diskon untuk pesanan di atas seratus buah.',
]
const agreements =
  '<p>Until the next visit:</p><ul><li><p>Send the spring catalogue</p></li><li><p>两箱样品 by Friday</p></li></ul>'

export function visits(today: Dayjs): DemoWorksheet {
  // One generator serves all visits in turn. An additional draw, or a reordering of the draws
  // below, changes what follows it.
  const random = createRandom(53)
  const createVisit = (index: number): FieldValues => {
    // Index 0 is thirty days ago and index 30 is today. Visits begin on the hour or half past,
    // from 9:00 to 16:30.
    const start = today
      .add(index - 30, 'day')
      .hour(random.between(9, 16))
      .minute(random.pick([0, 30]))
    // Today's visit counts as still to come, whatever its hour.
    const isOver = index < 30
    // A length of 1500 minutes is 25 hours, so a visit from 10:00 then ends at 11:00 the next day
    // and spans two days in the calendar. `agreed` is filled for every fourth past visit, index 0
    // to 28. Behind `isOver &&` nothing is drawn for visits ahead, so they use fewer random
    // numbers.
    return {
      purpose: random.pick(purposes),
      customer: [rowIdOf('customers', random.between(1, 45))],
      start: start.format('YYYY-MM-DD HH:mm'),
      end: start.add(random.pick([30, 60, 90, 1500]), 'minute').format('YYYY-MM-DD HH:mm'),
      visitors: [random.pick(['grace', 'priya', 'budi'])],
      result: isOver ? [random.pick(['order', 'later', 'none'])] : [],
      report: isOver ? random.pick(reports) : null,
      agreed: isOver && index % 4 === 0 ? agreements : null,
      place: isOver ? places[index % places.length] : null,
      photos: isOver && random.chance(0.4) ? parcelPictures.slice(0, random.between(1, 3)) : [],
      signature: isOver && random.chance(0.5) ? [signature] : null,
    }
  }

  // The link is `TWO_WAY`: `customers-visits` must name the same pairs as `customer` does here,
  // which `linkBack` sees to. Records are created in order of date, oldest first.
  return {
    id: 'visits',
    name: '客户拜访 Visits',
    icon: 'huiyi',
    section: 'orders-main',
    fields: {
      purpose: { type: 'TEXT', name: 'Purpose', titleFlag: true, required: true },
      customer: {
        type: 'REFERENCE_RECORD',
        name: 'Customer',
        referenceWorksheetId: 'customers',
        referenceRecordType: 'SINGLE',
        referenceRelationType: 'TWO_WAY',
        referenceSourceId: 'customers-visits',
        referenceShowComponentIds: ['customers-name', 'customers-contact'],
        allowScanningInputFlag: true,
        extra: { present: 'CARD' },
      },
      start: {
        type: 'DATE',
        name: 'From',
        required: true,
        extra: { type: 'DATETIME', dateFormatter: 'MINUTE' },
      },
      end: { type: 'DATE', name: 'Until', extra: { type: 'DATETIME', dateFormatter: 'MINUTE' } },
      visitors: { type: 'MEMBER', name: 'Who goes', extra: { multiple: true } },
      result: {
        type: 'SINGLE_SELECT',
        name: 'Result',
        extra: {
          present: 'LIST',
          colorful: true,
          options: [
            option('order', 'Order', '#6FD102'),
            option('later', 'Later', '#FAB302'),
            option('none', 'Nothing', '#B3B3B3'),
            option('other', 'Other', '#268BFB', { customOtherFlag: true }),
          ],
        },
      },
      report: { type: 'TEXT', name: 'Report', extra: { multiline: true } },
      agreed: { type: 'RICH_TEXT', name: 'What was agreed' },
      place: { type: 'LOCATION', name: 'Place' },
      photos: { type: 'IMAGE', name: 'Photos' },
      signature: { type: 'SIGNATURE', name: 'Customer’s signature' },
    },
    views: [
      { name: 'All visits', sort: 'visits-start,DESC' },
      {
        name: 'Calendar 日历',
        type: 'CALENDAR',
        extra: {
          startDateComponentId: 'visits-start',
          endDateComponentId: 'visits-end',
          calendarShowType: 'FIELD',
          styleComponentId: 'visits-result',
        },
      },
    ],
    records: Array.from({ length: 60 }, (_, index) => createVisit(index)),
  }
}
