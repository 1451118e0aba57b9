import type { FieldValues } from '../fields/types.ts'
import type { Clock } from '../time/index.ts'
import type { WorksheetAction } from './types.ts'
import { judge } from './verdicts.ts'

export * from './types.ts'

/**
 * Whether an action can be run on a record, by the record's values. The second condition says how all are joined. Those on
 * fields that the record doesn't have say nothing.
 */
export function isEnabled(
  { showType, showFilters }: Pick<WorksheetAction, 'showType' | 'showFilters'>,
  values: FieldValues,
  clock: Clock,
): boolean {
  if (showType !== 'CONDITION' || !showFilters?.length) return true
  const verdicts = showFilters
    .filter(({ componentId }) => componentId in values)
    .map((condition) => judge(condition, values[condition.componentId], clock))
    .filter((verdict) => verdict !== undefined)
  const isForAll = showFilters.length === 1 || showFilters[1]!.spliceType === 'AND'
  return isForAll ? verdicts.every(Boolean) : verdicts.some(Boolean)
}
