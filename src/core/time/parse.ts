import dayjs, { type Dayjs } from 'dayjs'
import customParseFormat from 'dayjs/plugin/customParseFormat.js'
import { readClock, readNow, type Clock, type ClockPlace } from './clock.ts'

dayjs.extend(customParseFormat)

/**
 * The date texts that exist in the system: "2024", "2024-03", "2024-03-15", then hours, minutes, seconds and their fraction.
 * A date picker writes "/" for "-", ISO texts write "T" for the blank and may end on "Z" or an offset. Formulas put dates
 * together without leading zeros: "2024-3-5".
 */
const dateText =
  /^([1-9]\d{3})(?:([-/])(\d\d?)(?:\2(\d\d?)(?:[T ](\d\d?)(?::(\d\d)(?::(\d\d)(?:[.,](\d{1,9}))?)?)?(Z|[+-]\d\d(?::?\d\d)?)?)?)?)?$/
const timeText = /^(\d\d):(\d\d)(?::(\d\d))?$/

/**
 * Reads a date, or a time of day as that time today, as the user's clock shows it. Null when the value is neither.
 * A `format` is tried first, and leniently.
 */
export function parseDateValue(value: unknown, clock: Clock, format?: string): Dayjs | null {
  if (format && typeof value === 'string') {
    const date = dayjs.utc(value, format)
    if (date.isValid()) return date
  }
  return parseDate(value, clock) ?? parseTimeOfDay(value, readNow(clock))
}

/** Reads a date or a date and time: a text, a date object, or milliseconds since 1970. */
export function parseDate(value: unknown, clock: ClockPlace): Dayjs | null {
  return parsePeriod(value, clock)?.start ?? null
}

export interface Period {
  start: Dayjs
  /** The last millisecond of the period. */
  end: Dayjs
}

const units = ['year', 'month', 'day', 'hour', 'minute', 'second', 'millisecond'] as const

/** The whole time that a date value speaks of: "2024-05" is all of that month. */
export function parsePeriod(value: unknown, clock: ClockPlace): Period | null {
  if (typeof value !== 'string') {
    const instant = parseInstant(value, clock)
    return instant && { start: instant, end: instant }
  }

  const match = dateText.exec(value.trim())
  if (!match) return null
  const [yearText, , ...rest] = match.slice(1, 8)
  const year = Number(yearText)
  const given = rest.filter((digits) => digits !== undefined).map(Number)
  const [month = 1, day = 1, hour = 0, minute = 0, second = 0] = given
  if (!isCalendarDay(year, month, day) || !isClockTime(hour, minute, second)) return null

  const millisecond = Math.floor(Number(`0.${match[8] ?? 0}`) * 1000)
  const offset = match[9]
  const written = Date.UTC(year, month - 1, day, hour, minute, second, millisecond)
  const start = offset ? readClock(written - offsetInMinutes(offset) * 60_000, clock) : dayjs.utc(written)
  return {
    start,
    // Worked out only when somebody reads it: lists parse thousands of dates.
    get end() {
      return start.endOf(units[given.length + (match[8] ? 1 : 0)]!)
    },
  }
}

/** Reads "HH:mm" or "HH:mm:ss" as a time on the given day. */
export function parseTimeOfDay(value: unknown, day: Dayjs): Dayjs | null {
  const match = typeof value === 'string' ? timeText.exec(value.trim()) : null
  if (!match) return null
  const [hour = 0, minute = 0, second = 0] = match.slice(1).map((digits) => Number(digits ?? 0))
  if (!isClockTime(hour, minute, second)) return null
  return day.startOf('day').hour(hour).minute(minute).second(second)
}

/** What was read from the clock before is taken as it is. */
function parseInstant(value: unknown, clock: ClockPlace) {
  if (typeof value !== 'number' && !(value instanceof Date) && !dayjs.isDayjs(value)) return null
  const date = dayjs.isDayjs(value) ? value : readClock(value, clock)
  return date.isValid() ? date : null
}

function isCalendarDay(year: number, month: number, day: number) {
  return month >= 1 && month <= 12 && day >= 1 && day <= new Date(Date.UTC(year, month, 0)).getUTCDate()
}

function isClockTime(hour: number, minute: number, second: number) {
  return hour < 24 && minute < 60 && second < 60
}

function offsetInMinutes(offset: string) {
  if (offset === 'Z') return 0
  const [hours, minutes] = [offset.slice(1, 3), offset.slice(-2)].map(Number)
  const distance = hours! * 60 + (offset.length > 3 ? minutes! : 0)
  return offset.startsWith('-') ? -distance : distance
}
