import type { Component } from '../../src/core/fields/types.ts'
import type { Catalogue } from './catalogue.ts'
import { mayReadField, readOnly, type Reach, type WorksheetRights } from './rights.ts'
import type { StoredWorksheet } from './stored.ts'

/** A worksheet with those that hold the rows of its sub-forms: what may be done with a field may be done with its rows. */
export function withRows(
  catalogue: Catalogue,
  worksheet: StoredWorksheet,
  rights: WorksheetRights,
): Map<string, WorksheetRights> {
  const reach = new Map([[worksheet.id, rights]])
  for (const [field, rows] of linksOf(catalogue, worksheet, rights)) {
    if (field.type !== 'SUBFORM' || reach.has(rows.id)) continue
    const isLocked = rights.edit === 'NONE' || rights.fields?.[field.id ?? '']?.edit === false
    const own = { ...shownThrough(field, rows, catalogue), ...(isLocked && readOnly) }
    for (const [id, more] of withRows(catalogue, rows, own)) reach.set(id, more)
  }
  return reach
}

/** The same with what the fields of all these are linked to, to be read and chosen from. */
export function withLinks(catalogue: Catalogue, own: Reach): Reach {
  const reach = new Map(own)
  for (const [id, rights] of own) {
    for (const [field, linked] of linksOf(catalogue, catalogue.find(id)!, rights)) {
      if (own.has(linked.id)) continue
      const [before, now] = [reach.get(linked.id), shownThrough(field, linked, catalogue)]
      // Two fields may lead there: what either of them shows is shown.
      const isShown = ({ id }: Component) => mayReadField(now, id) || (before && mayReadField(before, id))
      reach.set(linked.id, { ...onlyFields(linked, isShown), ...readOnly })
    }
  }
  return reach
}

/** The open fields that lead somewhere within reach, each with the worksheet. */
function linksOf(
  catalogue: Catalogue,
  { components }: StoredWorksheet,
  rights: WorksheetRights,
): [Component, StoredWorksheet][] {
  return components.flatMap((field) => {
    const isOpen = field.readable !== false && mayReadField(rights, field.id)
    const linked = isOpen && catalogue.find(field.referenceWorksheetId)
    return linked && catalogue.sees(linked) ? [[field, linked]] : []
  })
}

/** What a field shows of the records behind it. The rows of a sub-form are shown whole unless it says otherwise. */
function shownThrough(
  { type, referenceShowComponentIds }: Component,
  linked: StoredWorksheet,
  catalogue: Catalogue,
): WorksheetRights {
  const columns = referenceShowComponentIds ?? []
  const isWhole = type === 'SUBFORM' && !columns.length
  const limits = catalogue.rightsIn(linked)
  return onlyFields(linked, ({ id = '' }) => (isWhole || columns.includes(id)) && mayReadField(limits, id))
}

export function onlyFields(
  { components }: StoredWorksheet,
  isShown: (field: Component) => boolean | undefined,
): WorksheetRights {
  const hidden = components.filter((field) => !isShown(field))
  return { fields: Object.fromEntries(hidden.map(({ id = '' }) => [id, { read: false as const }])) }
}
