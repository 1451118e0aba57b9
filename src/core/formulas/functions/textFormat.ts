import dayjs, { type Dayjs } from 'dayjs'
import type { AppLocale, CoreContext } from '../../context.ts'
import { formatDecimals, formatThousands, toPercent } from '../../numbers.ts'
import { toDate, toNumber, toText, type FormulaValue } from '../values.ts'

/** The parts of a format: words in quotes, single letters behind "\", runs of one date letter, and signs. */
const formatParts = /"[^"]*"|\\.|am\/pm|(?:y+|m+|d+|h+|s+)|./gi

/** What a spreadsheet's TEXT makes of a value: 5 as "000" is "005", a date as "yyyy-mm" is "2024-05". */
export function formatAsText(value: FormulaValue, format: string, context: CoreContext): string {
  const parts = format.match(formatParts) ?? []
  const isDateFormat =
    parts.some((part) => /^[ymdhs]/i.test(part)) && !parts.some((part) => /^[0#]/.test(part))
  const number = toNumber(value)
  if (isDateFormat) {
    const date = Number.isNaN(number) ? toDate(value, context) : dateOfDayNumber(number)
    return date?.isValid() ? formatDate(date, parts, context.locale) : toText(value)
  }
  if (Number.isNaN(number) || !format || /^(general|@)$/i.test(format)) return toText(value)
  return formatNumberAs(number, format)
}

/** Spreadsheets count days from the end of 1899. */
function dateOfDayNumber(days: number): Dayjs {
  const seconds = Math.round((days - Math.trunc(days)) * 86_400)
  return dayjs.utc(Date.UTC(1899, 11, 30 + Math.trunc(days), 0, 0, seconds))
}

function formatDate(date: Dayjs, parts: string[], locale: AppLocale): string {
  const isHalfDay = parts.some((part) => /^am\/pm$/i.test(part))
  const name = (options: Intl.DateTimeFormatOptions) =>
    date.toDate().toLocaleDateString(locale, { ...options, timeZone: 'UTC' })
  const known: Record<string, () => string> = {
    mmm: () => name({ month: 'short' }),
    mmmm: () => name({ month: 'long' }),
    ddd: () => name({ weekday: 'short' }),
    dddd: () => name({ weekday: 'long' }),
    'am/pm': () => (date.hour() < 12 ? 'AM' : 'PM'),
  }
  return parts
    .map((part, index) => {
      const letters = part.toLowerCase()
      if (known[letters]) return known[letters]()
      if (/^y/.test(letters)) return date.format(letters.length > 2 ? 'YYYY' : 'YY')
      if (/^h/.test(letters)) return date.format(isHalfDay ? letters : letters.toUpperCase())
      if (/^m/.test(letters)) return date.format(isMinute(parts, index) ? letters : letters.toUpperCase())
      return /^[ds]/.test(letters) ? date.format(letters.replaceAll('d', 'D')) : toWords(part)
    })
    .join('')
}

/** "m" next to hours or seconds stands for minutes. */
function isMinute(parts: string[], index: number): boolean {
  const letters = (list: string[]) => list.find((part) => /^[ymdhs]/i.test(part)) ?? ''
  return /^h/i.test(letters(parts.slice(0, index).reverse())) || /^s/i.test(letters(parts.slice(index + 1)))
}

const toWords = (part: string) => (part.startsWith('"') ? part.slice(1, -1) : part.replace(/^\\/, ''))

/** A format may have sections of its own for numbers below zero and for zero. */
function formatNumberAs(value: number, format: string): string {
  const sections = (format.match(/(?:"[^"]*"|\\.|[^;])+/g) ?? []) as string[]
  const own = value < 0 ? sections[1] : value === 0 ? sections[2] : undefined
  const text = fillIn(Math.abs(value), (own ?? sections[0] ?? '').match(formatParts) ?? [])
  return value < 0 && !own && /[1-9]/.test(text) ? `-${text}` : text
}

const isPlace = (part: string) => /^[0#?]$/.test(part)

function fillIn(size: number, parts: string[]): string {
  const point = parts.includes('.') ? parts.indexOf('.') : parts.length
  const [front, back] = [parts.slice(0, point), parts.slice(point + 1)]
  // A comma between places parts the thousands; behind the last one it leaves them out.
  const last = front.findLastIndex(isPlace)
  const scale = 1000 ** front.slice(last + 1).filter((part) => part === ',').length
  const shown = (parts.includes('%') ? toPercent(size) : size) / scale
  const [whole = '', fraction = ''] = formatDecimals(shown, back.filter(isPlace).length).split('.')

  const digits = (whole === '0' ? '' : whole).padStart(countNeeded(front.filter(isPlace)), '0')
  const isGrouped = front.slice(0, last).includes(',')
  const text = fillWhole(front, [...(isGrouped ? formatThousands(digits) : digits)])
  return point < parts.length ? `${text}.${fillFraction(back, fraction)}` : text
}

/** From the first "0" on, each place gets a digit. */
const countNeeded = (places: string[]) => (places.includes('0') ? places.length - places.indexOf('0') : 0)

/** Digits go into their places from the right; the first place takes all that are left. */
function fillWhole(parts: string[], digits: string[]): string {
  const first = parts.findIndex(isPlace)
  return parts.reduceRight((text, part, index) => {
    if (part === ',') return text
    if (!isPlace(part)) return toWords(part) + text
    const count = index === first ? digits.length : digits.at(-2) === ',' ? 2 : 1
    return digits.splice(Math.max(digits.length - count, 0)).join('') + text
  }, '')
}

/** Zeros at the end stand only where the format asks for them. */
function fillFraction(parts: string[], fraction: string): string {
  const places = parts.filter(isPlace)
  const digits = [
    ...fraction.slice(0, places.findLastIndex((place, at) => place === '0' || fraction[at] !== '0') + 1),
  ]
  return parts.map((part) => (isPlace(part) ? (digits.shift() ?? '') : toWords(part))).join('')
}
