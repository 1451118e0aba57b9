import { addDays, addMinutes, datesFrom, hourFrom, monthFrom, weekdayFrom } from './dateTimes.ts'

export type WeekStart = 'sunday' | 'monday'

/** How one calendar divides time into weeks and hours. */
export class CalendarTime {
  readonly FIRST_DAY_OF_WEEK: WeekStart
  readonly DAY_START: number
  readonly HOURS_PER_DAY: number

  /** A calendar day begins and ends at whole hours. From 22 to 6, it runs over midnight. */
  constructor(firstDayOfWeek: WeekStart = 'monday', { start = 0, end = 24 } = {}) {
    if (![start, end].every((hour) => Number.isInteger(hour) && hour >= 0 && hour <= 24)) {
      throw new Error('Invalid day boundary')
    }
    this.FIRST_DAY_OF_WEEK = firstDayOfWeek
    this.DAY_START = start
    this.HOURS_PER_DAY = (end || 24) > start ? (end || 24) - start : 24 - start + end
  }

  /** The moment at which a date's calendar day begins, and the first one after it. */
  getDayBoundaries(date: string) {
    const start = addMinutes(`${date} 00:00`, this.DAY_START * 60)
    return { start, end: addMinutes(start, this.HOURS_PER_DAY * 60) }
  }

  /** The hours that the grid of a day shows, from top to bottom. */
  getTimelineHours(): number[] {
    return Array.from({ length: this.HOURS_PER_DAY }, (_, index) => (this.DAY_START + index) % 24)
  }

  /** How many hours below the top of that grid a moment stands. */
  getPositionInDay(text: string): number {
    return (hourFrom(text) - this.DAY_START + 24) % 24
  }

  getCalendarWeek(date: string): string[] {
    const weekday = weekdayFrom(date)
    const daysBefore = this.FIRST_DAY_OF_WEEK === 'sunday' ? weekday : (weekday + 6) % 7
    return datesFrom(addDays(date, -daysBefore), 7)
  }

  /** Every week that has a day of the date's month. */
  getCalendarMonthSplitInWeeks(date: string): string[][] {
    const month = monthFrom(date)
    const weeks = [this.getCalendarWeek(`${month}-01`)]
    for (let next = addDays(weeks[0]![0]!, 7); monthFrom(next) === month; next = addDays(next, 7)) {
      weeks.push(datesFrom(next, 7))
    }
    return weeks
  }
}
