import { partition, uniqBy } from 'es-toolkit'
import { findAll } from '@/api/findAll'
import type { WorksheetRecord } from '@/api/types/worksheets'
import { addDays } from '@/core/calendar'
import { isUnfinished } from '@/core/conditions/operands'
import type { FilterCondition, FilterType, FilterValue } from '@/core/conditions/types'
import { parseDate, toMoment } from '@/core/time'
import type { RecordAccess } from '@/hooks/access/recordAccess'
import { coreContext } from '@/locales'
import { toRange } from '../filters/filterItems'
import type { ViewProps } from '../views/viewTypes'

export const pageSize = 1000

type Shown = Pick<ViewProps, 'worksheet' | 'view' | 'keywords' | 'filters'>

/** The records of a calendar view that take place on some of these days. */
export async function findRecordsOfPeriod(
  access: Pick<RecordAccess, 'findRecords'>,
  { worksheet, view, keywords, filters }: Shown,
  days: readonly string[],
): Promise<WorksheetRecord[]> {
  // Alternatives are asked for one by one. A quick filter behind them narrows each of them down, and one without a value is none.
  const finished = filters.filter((filter) => !isUnfinished(filter))
  const [alternatives, demands] = partition(finished, ({ spliceType }) => spliceType === 'OR')
  const choices = alternatives.length ? alternatives.map((filter) => [filter]) : [[]]
  const questions = choices.flatMap((choice) =>
    describePeriod(view.extra ?? {}, days).map((period) => [...choice, ...demands, ...period]),
  )
  const answers = await Promise.all(questions.map(findMatching))
  return uniqBy(answers.flat(), ({ id }) => id)

  function findMatching(conditions: readonly FilterCondition[]) {
    const joined = conditions.map((condition) => ({ ...condition, spliceType: 'AND' }))
    const query = { size: pageSize, viewId: view.id, keywords, filters: JSON.stringify(joined) }
    return findAll(pageSize, (page) => access.findRecords(worksheet.id, { ...query, page }))
  }
}

/** What begins in the period, and what has begun before and goes on. */
function describePeriod(
  { startDateComponentId: start = '', endDateComponentId: end }: NonNullable<ViewProps['view']['extra']>,
  days: readonly string[],
): FilterCondition[][] {
  const [first, last] = [momentOf(days[0]!), momentOf(addDays(days.at(-1)!, 2))]
  const begins = compare(start, 'RANGE', toRange([first, last]))
  if (!end) return [[begins]]
  const value: FilterValue = { type: 'STATIC', value: [{ text: first }] }
  return [[begins], [compare(start, 'LESS', value), compare(end, 'GREATER_EQUAL', value)]]
}

const momentOf = (day: string) => toMoment(parseDate(day, coreContext)!, coreContext).toISOString()

const compare = (componentId: string, filterType: FilterType, value: FilterValue): FilterCondition => ({
  componentId,
  filterType,
  value,
})
