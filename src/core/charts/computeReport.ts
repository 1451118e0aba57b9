/*
 * Sorts records into categories, and with a group also into parts, then reduces each heap to one
 * figure through `calcSummaryValue`. The order of the categories is settled once and used for
 * every series, so the same place means the same category throughout; `toShares` relies on that.
 */
import { sum } from 'es-toolkit'
import { findField } from '../conditions/components.ts'
import type { ConditionContext } from '../conditions/types.ts'
import { hasValue } from '../fields/emptiness.ts'
import type { Component, FieldValues } from '../fields/types.ts'
import { toPercent } from '../numbers.ts'
import { calcSummaryValue } from '../summaries/index.ts'
import { createGrouping, type Grouping } from './grouping.ts'
import type { ChartSeries, ReportAxis, ReportModel } from './reportModel.ts'

type Records = readonly FieldValues[]
type Figure = (records: Records) => number | null

/**
 * A report's figures: a series for each Y axis, or for each value of the field that the report is also grouped by.
 * Null when a field that it needs is gone.
 */
export function computeReport(
  { axesX, axesY, group, displaySetUp }: ReportModel,
  records: Records,
  context: ConditionContext,
): ChartSeries[] | null {
  // A figure of all records together has no category.
  const categories = axesX.componentId ? createGrouping(axesX, context) : everything
  const parts = group ? createGrouping(group, context) : everything
  const figures = axesY.map((axis) => createFigure(axis, context))
  const [first] = figures
  if (!categories || !parts || !first || figures.includes(undefined)) return null

  const byCategory = groupRecords(records, categories)
  // With a group only the first axis counts. Its figures over whole categories then serve just to
  // sort them.
  const figuresByAxis = (group ? [first] : (figures as Figure[])).map(
    (figure) => new Map([...byCategory].map(([key, own]) => [key, figure(own)])),
  )
  const sizeOf = (key: string) => figuresByAxis[0]!.get(key) ?? 0
  // The grouping's own order goes first. Where it sees no difference, the larger figure leads,
  // with null taken as 0.
  const keys = [...byCategory.keys()].sort(
    (left, right) => categories.compare(left, right) || sizeOf(right) - sizeOf(left),
  )
  const createSeries = (key: string, valueOf: (category: string) => number | null): ChartSeries => ({
    key,
    dot: displaySetUp.dot,
    value: keys.map((x) => ({ x, v: valueOf(x) })),
  })

  let map: ChartSeries[]
  if (group) {
    const cells = new Map([...byCategory].map(([key, own]) => [key, groupRecords(own, parts)]))
    // A part that occurs in one category still becomes a series across all of them. Elsewhere its
    // figure is that of no records: 0 for a count, otherwise null.
    const partKeys = new Set([...cells.values()].flatMap((cell) => [...cell.keys()]))
    map = [...partKeys]
      .sort(parts.compare)
      .map((part) => createSeries(part, (category) => first(cells.get(category)?.get(part) ?? [])))
  } else {
    map = axesY.map(({ axesName, componentName }, index) =>
      createSeries(axesName || componentName, (category) => figuresByAxis[index]!.get(category) ?? null),
    )
  }
  return displaySetUp.displayType === 'PERCENTAGE' ? toShares(map) : map
}

/**
 * Puts all records under the one key "". Without records there is no category at all.
 */
const everything: Grouping = { keysOf: () => [''], compare: () => 0 }

/**
 * A record with several keys joins each of their groups, so the groups can hold more than the
 * records given. No group is ever empty.
 */
function groupRecords(records: Records, { keysOf }: Grouping): Map<string, FieldValues[]> {
  const groups = new Map<string, FieldValues[]>()
  for (const record of records) {
    for (const key of keysOf(record)) {
      const group = groups.get(key)
      if (group) group.push(record)
      else groups.set(key, [record])
    }
  }
  return groups
}

function createFigure(
  { calculationType = 'COUNT', componentId }: ReportAxis,
  context: ConditionContext,
): Figure | undefined {
  const isCount = calculationType === 'COUNT'
  // Counting needs no field. For other calculations a missing one gives undefined, which makes the
  // whole report null.
  if (!isCount && !findField(context.components, componentId)) return undefined
  const summary: Component<'SUMMARY'> = isCount
    ? { type: 'SUMMARY', referenceComponentId: 'RECORDS' }
    : { type: 'SUMMARY', referenceComponentId: componentId, extra: { type: calculationType } }
  return (records) => {
    const value = calcSummaryValue(summary, records, context)
    // No records are 0 of them, but have no sum and no average.
    return hasValue(value) || isCount ? Number(value) : null
  }
}

/** Each figure as its share of the category, in percent. */
function toShares(map: ChartSeries[]): ChartSeries[] {
  // Null adds 0 to a whole. A category whose whole is 0 gets null instead of a division by zero;
  // 0.1 of 10.4 becomes about 0.96.
  const wholes = (map[0]?.value ?? []).map((_, place) => sum(map.map(({ value }) => Number(value[place]?.v))))
  return map.map((series) => ({
    ...series,
    value: series.value.map(({ x, v }, place) => ({
      x,
      v: v === null || !wholes[place] ? null : toPercent(Number(v) / wholes[place]),
    })),
  }))
}
