import { clamp, range } from 'es-toolkit'

/** The first and last text that a wheel offers, in its pattern. */
export interface WheelLimits {
  earliest?: string
  latest?: string
}

/** From where to where each part of a date runs. */
const spans: Record<string, [from: number, to: number]> = {
  YYYY: [1900, 2100],
  MM: [1, 12],
  DD: [1, 31],
  HH: [0, 23],
  mm: [0, 59],
  ss: [0, 59],
}

const readParts = (text = '') => text.match(/\d+/g)?.map(Number) ?? []

/**
 * The columns of a wheel that picks a text such as "YYYY-MM-DD HH:mm", and what is picked in each. What doesn't exist or
 * lies outside the limits moves to the nearest that does: 31 February becomes the 28th.
 */
export function arrangeWheel(
  pattern: string,
  text: string,
  { earliest = '', latest = '' }: WheelLimits = {},
) {
  const isLimited = !earliest || !latest || earliest <= latest
  const [picked, first, last] = [text, earliest, latest].map(readParts)
  let isFirst = isLimited && earliest !== ''
  let isLast = isLimited && latest !== ''

  const values: number[] = []
  const columns = partsOf(pattern).map((part, index) => {
    const [from, to] = part === 'DD' ? [1, daysInMonth(values)] : spans[part]!
    const lowest = isFirst ? (first![index] ?? from) : from
    const highest = isLast ? (last![index] ?? to) : to
    const value = clamp(picked![index] ?? lowest, lowest, highest)
    isFirst &&= value === lowest
    isLast &&= value === highest
    values.push(value)
    return {
      part,
      values: range(lowest, highest + 1).map((number) => pad(number, part)),
      value: pad(value, part),
    }
  })
  return {
    columns,
    text: fillPattern(
      pattern,
      columns.map(({ value }) => value),
    ),
  }
}

/** "YYYY-MM" and ["2024", "03"] make "2024-03". */
export function fillPattern(pattern: string, values: readonly string[]): string {
  const rest = [...values]
  return pattern.replace(/\w+/g, () => rest.shift() ?? '')
}

const partsOf = (pattern: string) => pattern.match(/\w+/g) ?? []

const pad = (number: number, part: string) => String(number).padStart(part.length, '0')

function daysInMonth([year = 2000, month = 1]: number[]) {
  return new Date(year, month, 0).getDate()
}
