import type { Component } from '../../src/core/fields/types.ts'
import type { Catalogue } from './catalogue.ts'
import { mayReadField, outOfReach, readOnly, withSight, type Reach, type WorksheetRights } from './rights.ts'
import type { StoredWorksheet } from './stored.ts'

/** Which fields may be shown at all, wherever they stand. */
type Choice = (field: Component) => boolean
const everything: Choice = () => true

/** A worksheet with those that hold the rows of its sub-forms: what may be done with a field may be done with its rows. */
export function withRows(
  catalogue: Catalogue,
  worksheet: StoredWorksheet,
  rights: WorksheetRights,
  isOffered = everything,
): Reach {
  const reach = new Map<string, WorksheetRights>()
  add(worksheet, rights)
  return reach

  function add(holder: StoredWorksheet, allowed: WorksheetRights) {
    reach.set(holder.id, allowed)
    for (const field of openFields(holder, allowed)) {
      const rows = field.type === 'SUBFORM' && findBehind(catalogue, field)
      if (!rows || rows.id === worksheet.id) continue
      const isLocked = allowed.edit === 'NONE' || allowed.fields?.[field.id ?? '']?.edit === false
      const own = { ...shownThrough(catalogue, field, rows, isOffered), ...(isLocked && readOnly) }
      const before = reach.get(rows.id)
      if (!before) add(rows, own)
      else reach.set(rows.id, isLocked ? withSight(before, own) : withSight(own, before))
    }
  }
}

/**
 * The worksheets that the fields of these are linked to, as far as the fields show them, or the role does by itself.
 * `namedIn`: only the names of their records. Links may lead back to these worksheets, where the title may be kept back.
 */
export function linkedFrom(
  catalogue: Catalogue,
  reach: Reach,
  { isOffered = everything, namedIn, role }: { isOffered?: Choice; namedIn?: Reach; role?: Catalogue } = {},
): Reach {
  const linked = new Map<string, WorksheetRights>()
  const around = [...(namedIn ?? reach).values()]
  const isNameOpen: Choice = (column) =>
    isOffered(column) && around.every((limits) => mayReadField(limits, column.id))
  for (const [id, rights] of reach) {
    const holder = catalogue.find(id)!
    for (const field of openFields(holder, rights)) {
      const link = shownField(catalogue, holder, field)
      const worksheet = link.type !== 'SUBFORM' && findBehind(catalogue, link)
      if (!worksheet) continue
      // A field that shows a link of another record shows only names, too.
      const shown =
        namedIn || link !== field
          ? shownThrough(catalogue, { ...link, referenceShowComponentIds: [] }, worksheet, isNameOpen)
          : shownThrough(catalogue, link, worksheet, isOffered)
      // Several fields may lead there: what one of them shows is shown.
      const before = linked.get(worksheet.id) ?? role?.rightsIn(worksheet) ?? outOfReach
      linked.set(worksheet.id, withSight(before, shown))
    }
  }
  return linked
}

const openFields = ({ components }: StoredWorksheet, rights: WorksheetRights) =>
  components.filter(({ id, readable }) => readable !== false && mayReadField(rights, id))

function findBehind(catalogue: Catalogue, { referenceWorksheetId }: Component): StoredWorksheet | undefined {
  const linked = catalogue.find(referenceWorksheetId)
  return linked && catalogue.sees(linked) ? linked : undefined
}

/** The field whose value another one shows. That may show the next one, in a circle even. */
function shownField(catalogue: Catalogue, holder: StoredWorksheet, field: Component, steps = 5): Component {
  if (field.type !== 'REFERENCE_FIELD' || steps === 0) return field
  const link = holder.components.find(({ id }) => id === field.referenceRecordId)
  const linked = catalogue.find(link?.referenceWorksheetId)
  const shown = linked?.components.find(({ id }) => id === field.referenceComponentId)
  return linked && shown ? shownField(catalogue, linked, shown, steps - 1) : field
}

/**
 * What a field shows of the records behind it. A link shows the title, and the columns that it names. The rows of a sub-form
 * are shown whole, unless it names columns.
 */
function shownThrough(
  catalogue: Catalogue,
  { type, referenceShowComponentIds }: Component,
  worksheet: StoredWorksheet,
  isOffered: Choice,
): WorksheetRights {
  const columns = referenceShowComponentIds ?? []
  const isSubForm = type === 'SUBFORM'
  const limits = catalogue.rightsIn(worksheet)
  return onlyFields(worksheet, (column) => {
    const { id = '', titleFlag = false } = column
    const isShown = columns.includes(id) || (isSubForm ? !columns.length : titleFlag)
    return isShown && isOffered(column) && mayReadField(limits, id)
  })
}

export function onlyFields({ components }: StoredWorksheet, isShown: Choice): WorksheetRights {
  const hidden = components.filter((field) => !isShown(field))
  return { fields: Object.fromEntries(hidden.map(({ id = '' }) => [id, { read: false as const }])) }
}
