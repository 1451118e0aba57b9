import dayjs, { type Dayjs } from 'dayjs'
import utc from 'dayjs/plugin/utc.js'
import { memoize } from 'es-toolkit'

dayjs.extend(utc)

/** The clock that a user looks at. What it shows depends on their time zone, never on that of the machine that calculates. */
export interface Clock extends ClockPlace {
  now(): Date
}

export interface ClockPlace {
  /** Such as "Asia/Hong_Kong". */
  timeZone: string
}

/**
 * What the user's clock shows at a moment. It is held as if it were UTC, where no hour is left out or comes twice, so that a
 * date which was stored by the clock never changes by being read.
 */
export function readClock(moment: Date | number, { timeZone }: ClockPlace): Dayjs {
  const time = Number(moment)
  return dayjs.utc(time + offsetAt(time, timeZone))
}

/** What the user's clock shows at a moment, as text such as "2024-05-01 09:30:00". */
export function writeClock(moment: number, { timeZone }: ClockPlace): string {
  const shown = new Date(moment + offsetAt(moment, timeZone))
  return shown.toISOString().slice(0, 19).replace('T', ' ')
}

/** What the user's clock shows now. */
export const readNow = (clock: Clock) => readClock(clock.now(), clock)

/** The moment at which the user's clock shows a time; the first of two, and the next one after an hour that is left out. */
export function toMoment(shown: Dayjs, { timeZone }: ClockPlace): Date {
  const time = shown.valueOf()
  // An offset lasts longer than a day.
  const offsets = [time - day, time + day].map((near) => offsetAt(near, timeZone))
  const fitting = offsets.find((offset) => offsetAt(time - offset, timeZone) === offset)
  return new Date(time - (fitting ?? offsets[0]!))
}

const day = 24 * 60 * 60_000

/** Calendars end here, with some days to spare for looking around a moment. */
const endOfTime = 8.64e15 - 10 * day

/** How far a zone's clocks are ahead of UTC, in milliseconds. */
function offsetAt(time: number, timeZone: string): number {
  if (!(Math.abs(time) < endOfTime)) return NaN
  const zone = openZone(timeZone)
  const today = Math.floor(time / day)
  const offset = zone.atStartOf(today)
  return offset === zone.atStartOf(today + 1) ? offset : zone.measure(time)
}

/** The browser's calendar is slow, and thousands of records share a few hundred days. */
const openZone = memoize((timeZone: string) => {
  const format = new Intl.DateTimeFormat('en-US', {
    timeZone,
    hourCycle: 'h23',
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
    hour: 'numeric',
    minute: 'numeric',
    second: 'numeric',
  })
  const measure = (time: number) => {
    const parts = new Map(format.formatToParts(time).map(({ type, value }) => [type, Number(value)]))
    const [year, month, date, hour, minute, second] = (
      ['year', 'month', 'day', 'hour', 'minute', 'second'] as const
    ).map((type) => parts.get(type)!)
    // Some browsers call midnight 24.
    return Date.UTC(year!, month! - 1, date, hour! % 24, minute, second) - Math.floor(time / 1000) * 1000
  }
  return { measure, atStartOf: memoize((date: number) => measure(date * day)) }
})
