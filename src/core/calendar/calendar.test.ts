/*
 * Follows calendar events from raw record values to what the views show: the dates of a period,
 * the events read from records, their rows, bands and places in the hour grid, and the lines of
 * the agenda. Most cases build their events with `createEvents`, which names them A, B, C by
 * place, and then compare them as short strings of titles. The times are Hong Kong times unless a
 * case names another zone.
 */
import { afterEach, describe, expect, it, test, vi } from 'vitest'
import {
  CalendarTime,
  calculateConcurrencyForEvents,
  createCalendarEvents,
  describeEvent,
  eventSeparator,
  getBands,
  getColor,
  getEventsForDay,
  getPeriodDates,
  goToPeriod,
  isOnDate,
  positionFullDayEventsInWeek,
  readDateTime,
  sortByDuration,
  type Band,
  type CalendarEvent,
  type CalendarMode,
} from './index.ts'

const texts: Record<string, string> = {
  'e.calendarView.eventTitle': '(Day curDay of totolDay)',
  'e.calendarView.allDay': 'All Day',
}
/**
 * Hands back the template with its placeholders; filling in the day numbers is left to
 * `describeEvent`.
 */
const t = (key: string) => texts[key]!
/**
 * Without a time it is midnight, as in '2024-05-06 00:00' for 6.
 */
const may = (day: number, time = '00:00') => `2024-05-${String(day).padStart(2, '0')} ${time}`

/** Events of a worksheet with a start, an end and a kind; each is named after its place. */
function createEvents(values: [start: unknown, end?: unknown, kind?: string[]][], settings = {}) {
  // The given settings are spread last, so a case can add to the defaults or replace them. There
  // are letters for eight events only; the crowd of forty further down compares positions, not
  // titles.
  return createCalendarEvents(
    values.map(([start, end, kind], index) => ({
      id: String(index),
      title: 'ABCDEFGH'[index],
      fields: { start, end, kind },
    })),
    {
      clock: { timeZone: 'Asia/Hong_Kong' },
      settings: { startDateComponentId: 'start', endDateComponentId: 'end', ...settings },
      components: [
        {
          id: 'kind',
          type: 'MULTIPLE_SELECT',
          extra: { colorful: true, options: [{ key: 'sick', value: 'Sick', color: '#FA6F32' }] },
        },
        {
          id: 'plain',
          type: 'SINGLE_SELECT',
          extra: { options: [{ key: 'sick', value: 'Sick', color: '#FA6F32' }] },
        },
      ],
      appColor: '#0F72BF',
      unnamedRecord: 'Unnamed record',
    },
  )
}
/**
 * One string shows both which events are there and their order.
 */
const titles = (events: readonly CalendarEvent[]) => events.map(({ title }) => title).join('')

afterEach(() => {
  vi.unstubAllEnvs()
})

describe('periods', () => {
  // Sums up a period as its first date, its number of dates and its last date.
  const first = (dates: readonly string[]) => `${dates[0]} ${dates.length} ${dates.at(-1)}`

  // After the summary come the dates that one step back and one step forward lead to. A month
  // steps to the first of its neighbour, so 31 August doesn't spill over a shorter month. In
  // 'week' mode a period is three dates from the given one, and in 'day' mode the whole week
  // around it.
  it.each<[CalendarMode, 'monday' | 'sunday', string, string, string, string]>([
    ['month', 'monday', '2021-02-10', '2021-02-01 28 2021-02-28', '2021-01-01', '2021-03-01'],
    ['month', 'monday', '2021-08-31', '2021-07-26 42 2021-09-05', '2021-07-01', '2021-09-01'],
    ['month', 'sunday', '2021-08-31', '2021-08-01 35 2021-09-04', '2021-07-01', '2021-09-01'],
    ['month', 'monday', '2024-01-31', '2024-01-01 35 2024-02-04', '2023-12-01', '2024-02-01'],
    ['week', 'monday', '2024-05-10', '2024-05-10 3 2024-05-12', '2024-05-07', '2024-05-13'],
    ['week', 'monday', '2024-12-31', '2024-12-31 3 2025-01-02', '2024-12-28', '2025-01-03'],
    ['day', 'monday', '2024-05-12', '2024-05-06 7 2024-05-12', '2024-04-29', '2024-05-13'],
    ['day', 'sunday', '2024-05-12', '2024-05-12 7 2024-05-18', '2024-05-05', '2024-05-19'],
  ])('%s, weeks from %s, around %s: %s', (mode, start, date, dates, previous, next) => {
    const time = new CalendarTime(start)
    expect(first(getPeriodDates(mode, date, time))).toBe(dates)
    expect(goToPeriod(mode, date, -1, time)).toBe(previous)
    expect(goToPeriod(mode, date, 1, time)).toBe(next)
  })

  it('are whole weeks in every month, whichever weekday it begins on', () => {
    // Dates in this form sort by their characters, so the loop can compare strings. It covers the
    // 24 months of 2023 and 2024.
    for (
      let month = '2023-01-01';
      month < '2025-01-01';
      month = goToPeriod('month', month, 1, new CalendarTime())
    ) {
      for (const time of [new CalendarTime('monday'), new CalendarTime('sunday')]) {
        const dates = getPeriodDates('month', month, time)
        const own = dates.filter((date) => date.startsWith(month.slice(0, 7)))
        expect(dates.length % 7).toBe(0)
        expect(new Set(dates).size).toBe(dates.length)
        // Day 0 is the last day of the month before, and `Date` counts months from 0: '02' asks
        // for day 0 of March, which gives the length of February.
        expect(own).toHaveLength(new Date(Number(month.slice(0, 4)), Number(month.slice(5, 7)), 0).getDate())
        // At most six dates of a neighbouring month stand on either side, twelve together.
        expect(dates.length - own.length).toBeLessThan(13)
      }
    }
  })
})

describe('the events of records', () => {
  // A lone start gets an end one hour later. An end before the start is kept as `errorDate`, and
  // the event gets that same hour. From 09:00 to 09:00 on the next day is `allDay`; one minute
  // less isn't.
  it.each([
    [['2024-05-06 09:00'], '2024-05-06 09:00', '2024-05-06 10:00', {}],
    [
      ['2024-05-06 09:00', '2024-05-06 08:00'],
      may(6, '09:00'),
      may(6, '10:00'),
      { errorDate: may(6, '08:00') },
    ],
    [['2024-05-06 09:00', '2024-05-07 09:00'], may(6, '09:00'), may(7, '09:00'), { allDay: true }],
    [['2024-05-06 09:00', '2024-05-07 08:59'], may(6, '09:00'), may(7, '08:59'), { allDay: false }],
    [['2024-05-06', '2029-05-06'], may(6), '2029-05-06 00:00', { allDay: true }],
    [['2024-05-06T01:00:00.000Z'], may(6, '09:00'), may(6, '10:00'), {}],
    // It takes nothing of the next day, which it says nothing about.
    [['2024-05-06 23:00'], may(6, '23:00'), may(6, '23:59'), {}],
  ])('%j', ([start, end], expectedStart, expectedEnd, others) => {
    const [event] = createEvents([[start, end]]).events
    expect(event).toMatchObject({
      time: { start: expectedStart, end: expectedEnd },
      isEnd: Boolean(end),
      ...others,
    })
  })

  it('leaves out those without a start, and tells the log of dates that nobody can read', () => {
    const { events, warnings } = createEvents([
      [may(1)],
      [null],
      ['soon', may(2)],
      [may(3), '31/05'],
      [may(4)],
    ])
    // An end that can't be read drops the event as well. The null start leaves without a warning.
    expect(titles(events)).toBe('AE')
    // Cuts a warning down to the field in quotes and the value after "received".
    expect(warnings.map((text) => text.replace(/.*'(time.*?)'.*received/, '$1'))).toEqual([
      'time.start soon',
      'time.end 31/05',
    ])
  })

  // With 'FIELD', the first key chosen decides, and `styleColor` is passed over even when nothing
  // is chosen: the application's colour steps in.
  it.each([
    [{}, ['sick'], '#0F72BF'],
    [{ styleColor: '#FF0000' }, ['sick'], '#FF0000'],
    [{ calendarShowType: 'FIELD', styleComponentId: 'kind' }, ['sick', 'other'], '#FA6F32'],
    [{ calendarShowType: 'FIELD', styleComponentId: 'kind', styleColor: '#FF0000' }, [], '#0F72BF'],
    [{ calendarShowType: 'FIELD', styleComponentId: 'plain' }, ['sick'], '#0F72BF'],
  ])('%j colours %j with %s', (settings, kind, color) => {
    expect(createEvents([[may(1), null, kind]], settings).events[0]?.color).toBe(color)
  })

  // On these nights, clocks leave out an hour in New York, and all of midnight in Beirut.
  it.each([
    ['America/New_York', '2024-03-10 02:30', '2024-03-10 02:30'],
    ['America/New_York', '2024-03-10T04:59:00Z', '2024-03-09 23:59'],
    ['Asia/Beirut', '2024-03-31', '2024-03-31 00:00'],
    ['Asia/Kolkata', '2024-05-05T18:30:00Z', '2024-05-06 00:00'],
  ])('in %s, %s is %s', (timeZone, value, expected) => {
    // A text without a zone keeps its wall time, even 02:30 in the hour left out. One with a Z is
    // converted: 04:59 UTC is 23:59 on the date before in New York.
    expect(readDateTime(value, { timeZone })).toBe(expected)
  })
})

test('a date lists first what ends last, and every date of an event', () => {
  const { events } = createEvents([
    [may(5, '08:00'), may(5, '10:30')],
    [may(5, '10:00'), may(5, '11:00')],
    [may(3, '10:00'), may(5, '00:00')],
    [may(5, '07:00'), may(5, '11:00')],
  ])
  // C ends at midnight of the 5th and still counts for that date. B and D both end at 11:00 and
  // keep their given order; A ends at 10:30 and follows them.
  const on = (date: string) => titles(sortByDuration(events).filter((event) => isOnDate(event, date)))
  expect([2, 3, 4, 5, 6].map((day) => on(may(day).slice(0, 10)))).toEqual(['', 'C', 'C', 'CBDA', ''])
})

test('a band has its title where it begins and where it changes its row, as long as the band', () => {
  const { events } = createEvents([
    [may(1), may(4)],
    [may(1), may(2)],
    [may(2), may(4)],
    [may(4), may(9)],
  ])
  const days = [1, 2, 3, 4, 5].map((day) => events.filter((event) => isOnDate(event, may(day).slice(0, 10))))
  const read = (bands: Band[]) =>
    bands.map(({ event, titleRoom }) => (titleRoom ? event.title + titleRoom : '-')).join('')
  // C is third on the 2nd, where only two fit, so its title waits until the 3rd, when B's row is
  // free. D goes on to the 9th but has room for one date, because the row ends there.
  expect(getBands(days).map(read)).toEqual(['A4B2', '--', '-C2', '--', 'D1'])
})

describe('the all-day row', () => {
  it('keeps an event in its row and fills the rows that become free', () => {
    const { events } = createEvents([
      [may(1), may(6)],
      [may(6), may(7)],
      [may(2), may(6)],
      [may(8), may(8, '23:59')],
      [may(7), '2029-01-01'],
      [may(9), may(20)],
    ])
    const dates = getPeriodDates('week', '2024-05-06', new CalendarTime())
    // One string for each of the 6th, 7th and 8th. E takes a place that A and C leave on the 7th,
    // and so comes before B. F begins on the 9th, after the period.
    expect(positionFullDayEventsInWeek(dates, events).map(titles)).toEqual(['ACB', 'EB', 'ED'])
  })
})

describe('the hour grid', () => {
  const time = new CalendarTime()
  // Top and height are in hours, left and width in parts of the column's width.
  const layout = (...events: [string, string][]) =>
    calculateConcurrencyForEvents(
      createEvents(events.map(([start, end]) => [may(6, start), may(6, end)])).events,
      time,
    ).map(({ event, top, height, left, width }) => [event.title, top, height, left, width])

  it('places events by their times, and shares the column among those that overlap', () => {
    // Events that only touch don't overlap: B ends at 10:00 as A begins, and both keep the full
    // width.
    expect(layout(['10:00', '11:00'], ['09:00', '10:00'])).toEqual([
      ['B', 9, 1, 0, 1],
      ['A', 10, 1, 0, 1],
    ])
    // A overlaps two others and is a third wide. B and C don't meet each other, so both start at
    // half the column and fill the rest.
    expect(layout(['09:00', '12:00'], ['09:30', '10:00'], ['11:00', '11:30'])).toEqual([
      ['A', 9, 3, 0, 1 / 3],
      ['B', 9.5, 0.5, 1 / 2, 1 / 2],
      ['C', 11, 0.5, 1 / 2, 1 / 2],
    ])
    const crowd = layout(...Array.from({ length: 40 }, (): [string, string] => ['09:00', '10:00']))
    expect(crowd.map(([, , , left]) => left)).toEqual(crowd.map((_, index) => index / 40))
  })

  // Crosses midnight, so it fits whole only into a calendar day that does the same.
  const night: [string, string] = [may(6, '23:00'), may(7, '00:30')]
  it.each([
    [undefined, '', [0, 23], 12.75],
    [{ start: 8, end: 18 }, '', [8, 17], 4.75],
    [{ start: 22, end: 6 }, 'A', [22, 5], 14.75],
  ])('of a day %j holds "%s" of an event over midnight', (boundaries, held, hours, noon) => {
    const day = new CalendarTime('monday', boundaries)
    const { singleDayTimedEvents } = eventSeparator(createEvents([night]).events, day)
    expect(titles(getEventsForDay(singleDayTimedEvents, '2024-05-06', day))).toBe(held)
    expect([day.getTimelineHours()[0], day.getTimelineHours().at(-1)]).toEqual(hours)
    // Hours since the day's start, wrapped at 24: for a day from 22, 12.75 - 22 + 24 gives 14.75.
    expect(day.getPositionInDay(may(6, '12:45'))).toBe(noon)
  })

  it('refuses a day that begins within an hour', () => {
    expect(() => new CalendarTime('monday', { start: 7.5 })).toThrow('Invalid day boundary')
  })
})

describe('the agenda', () => {
  // The day may come with a time, as for an hour of the day's list; only its date counts. A lone
  // start reads without an end, and an end before the start reads as 00:00.
  it.each([
    [[may(5, '10:00'), may(5, '11:00')], may(5), '2024/05/05 10:00-11:00', '1 of 1'],
    [[may(1, '10:00'), may(3, '12:00')], may(1), '2024/05/01 10:00-23:59', '1 of 3'],
    [[may(1, '10:00'), may(3, '12:00')], may(1, '10:00'), '2024/05/01 10:00-23:59', '1 of 3'],
    [[may(1, '10:00'), may(3, '12:00')], may(2), '2024/05/01 10:00-23:59', '2 of 3'],
    [[may(1, '10:00'), may(3, '12:00')], may(3), '2024/05/03 00:00-12:00', '3 of 3'],
    [[may(1), may(3, '12:00')], may(2), '2024/05/02 All Day', '2 of 3'],
    [['2024-05-01', '2024-05-03'], may(3), '2024/05/03 All Day', '3 of 3'],
    [['2024-05-01', '2024-05-01'], may(1), '2024/05/01 All Day', '1 of 1'],
    [[may(1, '10:00'), may(2, '09:00')], may(2), '2024/05/01 10:00-09:00', '2 of 2'],
    [[may(5, '10:00')], may(5), '2024/05/05 10:00', '1 of 1'],
    [[may(5, '10:00'), may(4, '10:00')], may(5), '2024/05/05 10:00-00:00', '1 of 1'],
  ])('%j on %s reads %s', ([start, end], day, time, counter) => {
    const [event] = createEvents([[start, end]]).events
    expect(describeEvent(event!, day, t)).toEqual({ title: `A (Day ${counter})`, time })
  })
})

// Three digits are doubled, so #ABC is aa, bb, cc, or 170, 187, 204. Five digits are no such
// colour and stay, and a name only loses its capitals.
test.each([
  ['#2684FF', 'rgba(38,132,255,0.1)'],
  ['#ABC', 'rgba(170,187,204,0.1)'],
  ['#12345', '#12345'],
  ['Red', 'red'],
])('the ground for %s is %s', (color, ground) => {
  expect(getColor(color)).toBe(ground)
})
