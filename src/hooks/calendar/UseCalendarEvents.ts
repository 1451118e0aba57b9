/*
 * Turns the records of a view into calendar events and hands them out with the app's fixed
 * calendar settings. Events and warnings come from one computed result, so both belong to the same
 * records.
 */
import { computed, watch } from 'vue'
import type { Worksheet, WorksheetRecord, WorksheetView } from '@/api/types/worksheets'
import { createCalendarEvents, type CalendarConfig } from '@/core/calendar'
import { coreContext, t } from '@/locales'

interface ShownRecords {
  worksheet: Pick<Worksheet, 'components'>
  view: Pick<WorksheetView, 'extra'>
  records: readonly WorksheetRecord[]
  appColor: string
}

/** How the app sets its calendars up. */
const config: CalendarConfig = {
  defaultMode: 'month',
  week: { startsOn: 'monday' },
  dayIntervals: { height: 40, length: 60 },
  showCurrentTime: true,
}

/** The records of a calendar view as events. */
export function UseCalendarEvents(shown: ShownRecords) {
  // `shown` is read inside the getter and not destructured before, so that a reactive object is
  // followed when its records or view change.
  const created = computed(() =>
    createCalendarEvents(shown.records, {
      settings: shown.view.extra ?? {},
      components: shown.worksheet.components,
      appColor: shown.appColor,
      clock: coreContext,
      unnamedRecord: t('e.calendarView.unnamedRecord'),
    }),
  )
  // Logging stays outside the computed getter, which should have no side effects; `immediate`
  // covers the warnings of the first run.
  watch(
    () => created.value.warnings,
    (warnings) => warnings.forEach((warning) => console.warn(warning)),
    { immediate: true },
  )

  return { events: computed(() => created.value.events), config }
}
