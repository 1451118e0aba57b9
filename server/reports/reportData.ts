/*
 * Computes a chart from the records that its reader's desk selects, and names the keys in it. Only
 * fields that the reader may read go into the calculation. The result has a null `map` when
 * nothing can be computed, a bare value for a single figure on a custom page, and otherwise series
 * with a `valueMap` that turns ids into words.
 */
import { computeReport } from '../../src/core/charts/computeReport.ts'
import type { ReportData, ReportModel } from '../../src/core/charts/reportModel.ts'
import { findField, getValueField } from '../../src/core/conditions/components.ts'
import { createComponentModel, type Component, type ComponentType } from '../../src/core/fields/index.ts'
import type { RecordDesk } from '../records/desk.ts'
import { createValues, selectRecords } from '../records/finding/list.ts'
import { createWording } from '../records/finding/words.ts'
import { onlyReadable } from '../worksheets/readable.ts'
import { findView } from '../worksheets/views.ts'

/** What a report says of the records that its reader may see. */
export function computeReportData(desk: RecordDesk, report: ReportModel): ReportData {
  const { catalogue, worksheet, context } = desk
  const { axesX, axesY, group, viewId, filters } = report
  // Nobody finds out by a chart what a field holds that they can't read.
  const components = onlyReadable(
    catalogue.shownFieldsOf(worksheet).filter((field) => !catalogue.leadsNowhere(field)),
  )
  // An axis without a field and a missing group add nothing here, as with a figure that only
  // counts records.
  const usedIds = [axesX, ...axesY, group].flatMap((axis) => axis?.componentId || [])
  // Which records it counts is said by the view.
  const isViewGone = viewId !== '' && !findView(desk.db, worksheet, viewId)
  const found = selectRecords(desk, { viewId, conditions: filters ?? [] }).map(createValues(desk, usedIds))
  // Without its view the chart would count the wrong records, so it gives no figures at all.
  const map = isViewGone ? null : computeReport(report, found, { ...context, components })
  if (!map) return { map, valueMap: null, report }

  const isSingleFigure =
    report.sourceType === 'CUSTOM_PAGE' &&
    report.type === 'NUMERICAL' &&
    axesY.length === 1 &&
    !axesX.componentId
  // With no value to show the figure is 0, not missing.
  if (isSingleFigure) return { map: { value: map[0]?.value[0]?.v ?? 0 }, valueMap: null, report }

  // The categories are read from the first series alone.
  const categories = map[0]?.value.map(({ x }) => x) ?? []
  // If the group uses the same field as the x axis, its names replace those of the axis, since
  // both are kept under the field's id.
  const valueMap = {
    ...nameKeys(desk, components, axesX.componentId, categories),
    ...nameKeys(
      desk,
      components,
      group?.componentId,
      map.map(({ key }) => key),
    ),
  }
  return { map, valueMap, report }
}

/** Fields whose values are ids or keys. */
const keyed: ComponentType[] = [
  'SINGLE_SELECT',
  'MULTIPLE_SELECT',
  'MEMBER',
  'DEPARTMENT',
  'REFERENCE_RECORD',
]

/** Fields whose values are written with a unit, as a percentage or without tags. */
const written: ComponentType[] = ['DIGIT', 'RATE', 'RICH_TEXT']

/**
 * Gives the names under the id of the chart's own field, though they are made by the field that
 * `getValueField` finds for it. Empty keys are left out, and a field without naming gives an empty
 * object.
 */
function nameKeys(desk: RecordDesk, components: readonly Component[], id = '', keys: string[]) {
  const component = findField(components, id)
  const field = component && getValueField(component, components)
  const nameKey = field && createNaming(desk, field)
  return nameKey ? { [id]: Object.fromEntries(keys.filter(Boolean).map((key) => [key, nameKey(key)])) } : {}
}

/**
 * Units and formats come from the field's model, names of ids from the wording that searching
 * uses. The check against `keyed` matters, since the wording also knows plain text and would map
 * each text to itself.
 */
function createNaming(desk: RecordDesk, field: Component): ((key: string) => string) | undefined {
  if (written.includes(field.type)) {
    const model = createComponentModel(field, desk.context)
    return (key) => model.formatString(key)
  }
  // The wording takes the value of a field, which is a list for these types, so a single key is
  // wrapped in one.
  const toWords = keyed.includes(field.type) && createWording(desk)(field.type)
  return toWords ? (key) => toWords([key], field) : undefined
}
