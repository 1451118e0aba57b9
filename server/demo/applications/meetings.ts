/*
 * Builds two calendar worksheets: room bookings and dates of the team. Bookings are drawn at
 * random day by day, except that today gets a fixed, crowded timetable. The team's dates come from
 * a fixed table of offsets and use no randomness, so they shift with today but keep their
 * distances. Both turn a Dayjs day into formatted strings before a record is returned.
 */
import type { Dayjs } from 'dayjs'
import type { FieldValues } from '../../../src/core/fields/types.ts'
import type { PersonId } from '../people.ts'
import { createRandom } from './random.ts'
import { isMine, option, type DemoWorksheet } from './worksheet.ts'

const subjects = [
  'Weekly sales round',
  '采购例会',
  'Wawancara sopir',
  'Tea tasting with Lotus House',
  '供應商視訊會議',
  'First-aid course',
  'Rapat anggaran',
  'New packaging: last decisions',
]

/** Start and length, in hours. Today's overlap, so that the calendar has something to arrange. */
const busyDay: [start: number, hours: number][] = [
  [9, 1],
  [9, 3],
  [9.5, 1],
  [11, 0.5],
  [13.5, 2],
  [14, 1.5],
  [14, 1],
  [18, 1.5],
]

export function bookings(today: Dayjs): DemoWorksheet {
  // Shared by all days. Since weekends make no draws, the values that follow also depend on which
  // weekday today is.
  const random = createRandom(211)
  // Hours may be fractions and are counted in minutes from the given day: 9.5 becomes 570 minutes,
  // or 09:30. That holds only if today is passed in as midnight; a later time would push each
  // booking back by as much.
  const createBooking = (day: Dayjs, start: number, hours: number): FieldValues => ({
    subject: random.pick(subjects),
    room: [random.pick(['harbour', 'harbour', 'peak', 'kitchen'])],
    start: day.add(start * 60, 'minute').format('YYYY-MM-DD HH:mm'),
    end: day.add((start + hours) * 60, 'minute').format('YYYY-MM-DD HH:mm'),
    host: [random.pick<PersonId>(['grace', 'budi', 'xiaoming', 'priya'])],
  })
  // Gives the bookings of one day as an array, which may be empty; the caller flattens them into
  // one list of records.
  const createDay = (offset: number) => {
    const day = today.add(offset, 'day')
    // Dayjs numbers Sunday 0 and Saturday 6, the two weekdays that 6 divides without remainder.
    const isWeekend = day.day() % 6 === 0
    // Starts fall on half hours: 16 to 34 halved is 8:00 to 17:00. With the longest length of 2
    // hours, a random booking ends by 19:00.
    const times = Array.from({ length: isWeekend ? 0 : random.between(0, 4) }, (): [number, number] => [
      random.between(16, 34) / 2,
      random.pick([0.5, 1, 1.5, 2]),
    ])
    // Today takes the busy timetable even on a weekend. Its random times are still drawn on a
    // weekday and then dropped.
    return (offset === 0 ? busyDay : times).map(([start, hours]) => createBooking(day, start, hours))
  }

  // The records cover 75 days, from 30 days ago (index 0) to 44 days ahead (index 74). The room
  // ids drawn above must be among the options declared here.
  return {
    id: 'bookings',
    name: 'Bookings 会议室',
    icon: 'huiyi',
    section: 'meetings-main',
    fields: {
      subject: { type: 'TEXT', name: 'Subject', titleFlag: true, required: true },
      room: {
        type: 'SINGLE_SELECT',
        name: 'Room',
        required: true,
        extra: {
          present: 'LIST',
          colorful: true,
          options: [
            option('harbour', 'Harbour view', '#268BFB', { defaultFlag: true }),
            option('peak', '山顶厅', '#8464FB'),
            option('kitchen', 'Test kitchen', '#FA6F32'),
          ],
        },
      },
      start: {
        type: 'DATE',
        name: 'From',
        required: true,
        extra: { type: 'DATETIME', dateFormatter: 'MINUTE' },
      },
      end: { type: 'DATE', name: 'Until', extra: { type: 'DATETIME', dateFormatter: 'MINUTE' } },
      host: { type: 'MEMBER', name: 'Host' },
    },
    views: [
      {
        name: 'Rooms',
        type: 'CALENDAR',
        extra: {
          startDateComponentId: 'bookings-start',
          endDateComponentId: 'bookings-end',
          calendarShowType: 'FIELD',
          styleComponentId: 'bookings-room',
        },
      },
      { name: 'All bookings', sort: 'bookings-start,DESC' },
      { name: '我的会议', sort: 'bookings-start,ASC', filters: [isMine('bookings-host')] },
    ],
    records: Array.from({ length: 75 }, (_, index) => createDay(index - 30)).flat(),
  }
}

/**
 * The two optional places are the offset of the first day and the length in days. A length needs
 * an offset before it. People are checked against PersonId, but kind is a plain string, so a
 * mistyped kind would compile without matching an option.
 */
type TeamDate = [what: string, kind: string, people: PersonId[], from?: number, days?: number]

/** Days are counted from today. */
const dates: TeamDate[] = [
  ['Office renovation 装修', 'office', [], -24, 58],
  ['Grace: home leave', 'leave', ['grace'], -20, 5],
  ['小明年假', 'leave', ['xiaoming'], -3, 6],
  ['Priya: wedding in Pune 💐', 'leave', ['priya'], 2, 9],
  ['Budi: cuti', 'leave', ['budi'], 4, 2],
  ['Food fair in Singapore', 'trip', ['grace', 'budi'], -1, 4],
  ['拜访成都供应商', 'trip', ['xiaoming', 'chikeung'], 9, 3],
  ['Pameran kopi Jakarta', 'trip', ['budi'], 17, 4],
  ['Tax return', 'deadline', ['grace'], 0],
  ['Catalogue goes to print', 'deadline', ['priya'], 0],
  ['Renew the import licence', 'deadline', ['chikeung'], 5],
  ['提交季度报告', 'deadline', ['xiaoming'], 12],
  ['Bayar sewa gudang', 'deadline', ['budi'], 25],
  ['Lease of the van ends', 'deadline', ['grace'], -8],
  ['Summer party 🎉', 'office', []],
  ['Count the stock', 'office', ['chikeung']],
  ['团队培训', 'trip', ['xiaoming']],
]

export function teamDates(today: Dayjs): DemoWorksheet {
  const createDate = ([what, kind, people, from, days]: TeamDate): FieldValues => {
    // Compared with undefined rather than tested for truth, because 0 is a real offset and means
    // today.
    const start = from === undefined ? undefined : today.add(from, 'day')
    // The last day counts as part of the length: offset -3 with 6 days runs from three days ago to
    // two days ahead. Without a length, until is null; without an offset, both dates are null and
    // the entry has no day at all.
    return {
      what,
      kind: [kind],
      from: start?.format('YYYY-MM-DD') ?? null,
      until: (days && start?.add(days - 1, 'day').format('YYYY-MM-DD')) || null,
      people,
    }
  }

  return {
    id: 'dates',
    name: 'Team calendar 团队日历',
    icon: 'naozhong',
    section: 'meetings-main',
    fields: {
      what: { type: 'TEXT', name: 'What', titleFlag: true, required: true },
      kind: {
        type: 'SINGLE_SELECT',
        name: 'Kind',
        extra: {
          present: 'LIST',
          colorful: true,
          options: [
            option('leave', 'Leave', '#00D99A', { defaultFlag: true }),
            option('trip', '出差 Trip', '#268BFB'),
            option('deadline', 'Deadline', '#FB4B51'),
            option('office', 'Office', '#FAB302'),
          ],
        },
      },
      from: { type: 'DATE', name: 'From', extra: { dateFormatter: 'DAY' } },
      until: { type: 'DATE', name: 'Until', extra: { dateFormatter: 'DAY' } },
      people: { type: 'MEMBER', name: 'Who', extra: { multiple: true } },
    },
    views: [
      {
        name: 'Calendar 日历',
        type: 'CALENDAR',
        extra: {
          startDateComponentId: 'dates-from',
          endDateComponentId: 'dates-until',
          calendarShowType: 'FIELD',
          styleComponentId: 'dates-kind',
        },
      },
      { name: 'All dates' },
    ],
    records: dates.map(createDate),
  }
}
