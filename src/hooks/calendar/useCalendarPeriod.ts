/*
 * Keeps the mode and the selected date of a calendar and derives the visible dates from them.
 * `step` moves the selected date, and `dates` follows.
 */
import { useNow } from '@vueuse/core'
import { computed, ref } from 'vue'
import {
  CalendarTime,
  dateStringFrom,
  getPeriodDates,
  goToPeriod,
  readDateTime,
  type CalendarConfig,
} from '@/core/calendar'
import { coreContext } from '@/locales'

/** What a calendar shows: some dates around the selected one, as its mode has it. */
export function useCalendarPeriod({ week, dayBoundaries, defaultMode }: CalendarConfig) {
  const time = new CalendarTime(week.startsOn, dayBoundaries)

  // Ticks once a minute, which `now` and `today` follow.
  const clock = useNow({ interval: 60_000 })
  const now = computed(() => readDateTime(clock.value, coreContext)!)
  const today = computed(() => dateStringFrom(now.value))

  const mode = ref(defaultMode)
  // Starts as a copy of today's date: past midnight `today` moves on, but the selection stays.
  const selectedDate = ref(today.value)
  const dates = computed(() => getPeriodDates(mode.value, selectedDate.value, time))

  function step(steps: 1 | -1) {
    selectedDate.value = goToPeriod(mode.value, selectedDate.value, steps, time)
  }

  return { time, now, today, mode, selectedDate, dates, step }
}
