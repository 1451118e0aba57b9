import { hasValue, type ComponentModel, type FieldValue, type SubFormRow } from '../fields/index.ts'
import { findSourcesOfRows } from '../fields/dependencies.ts'
import { keptBack, NotHere, whenHere } from '../fields/notHere.ts'
import { rowsOf } from '../fields/records.ts'
import { isComputed, storeValue, type Calculation } from './calculation.ts'
import { calcComponentValue } from './componentValue.ts'
import { createFollowers } from './followers.ts'
import { createRecalculationOrder } from './order.ts'
import { openEntry, readField } from './reading.ts'

/** Rows may read the sum of their own figures, and that follows them in turn. Those that read each other in a circle end here. */
export const mostRounds = 3

/** Works out the fields of a record, and those in the rows of its sub-forms, as they stand. */
export function createCalculator(calculation: Calculation) {
  const { registry, form, isSaved } = calculation
  const order = createRecalculationOrder([...registry.values()])
  /** The sub-forms, with what the calculated fields of their rows read. */
  const tables: ReadonlyMap<ComponentModel, string[]> = new Map(
    [...registry.values()].flatMap((field) =>
      field.type === 'SUBFORM' ? [[field, findSourcesOfRows(field)]] : [],
    ),
  )
  const store = (id: string, value: FieldValue) => storeValue(calculation, id, value)

  async function calculate(field: ComponentModel): Promise<FieldValue> {
    const value = await whenHere(() => calcComponentValue(field, calculation))
    // What was saved isn't known here, so that it can't be called emptied, nor its rows replaced.
    const isHidden = isSaved && !field.readable
    if (isHidden && value !== undefined && (field.type === 'SUBFORM' || !hasValue(value))) return keptBack
    if (field.type === 'SUBFORM') for (const row of rowsOf(value)) await openRow(field, row).fillNew()
    return value
  }

  /** Calculates the fields of `computedTypes`, and `others`. Those in the rows of sub-forms change in place. */
  async function calculateAll(others: readonly string[] = [], round = 1): Promise<void> {
    const readByRows = new Set<string>()
    let areRowsOutdated = false
    for (const field of order.all()) {
      if (isComputed(field) || others.includes(field.id)) {
        const isOther = store(field.id, await calculate(field))
        areRowsOutdated ||= isOther && readByRows.has(field.id)
      }
      const sources = tables.get(field)
      if (!sources) continue
      for (const row of rowsOf(form.get(field.id))) await openRow(field, row).calculateAll()
      for (const source of sources) readByRows.add(source)
    }
    if (areRowsOutdated && round < mostRounds) await calculateAll(others, round + 1)
  }

  /** Calculates what the rows of a sub-form read of the record around them. Tells whether they are other ones now. */
  async function calculateRows(table: ComponentModel): Promise<boolean> {
    await whenHere(() => readField(calculation, table.id))
    const rows = form.get(table.id)
    if (!Array.isArray(rows)) return false
    const next = (rows as SubFormRow[]).map((row) => ({ ...row }))
    for (const row of rowsOf(next)) await openRow(table, row).calculateAll()
    // They may have been changed meanwhile.
    return form.get(table.id) === rows ? store(table.id, next) : calculateRows(table)
  }

  /** A row has calculated fields of its own, which may read the record around it. */
  function openRow(table: ComponentModel, row: SubFormRow) {
    const view = openEntry(calculation, table, row)
    // Where a saved row holds null, what was saved of it counts.
    const emptied = row.fields ? '' : null
    const set = (id: string, value: FieldValue) =>
      void (row[id] = value instanceof NotHere ? undefined : (value ?? emptied))
    const own = createCalculator({ ...calculation, ...view, form: { ...view.form, set } })
    return {
      ...own,
      /** A new row begins with what a default value has given it. */
      async fillNew() {
        const given = Object.keys(row)
        const isGiven = (id: string) => given.includes(id)
        const changeOf = ({ id }: ComponentModel) => Number(own.sourcesOf(id).some(isGiven))
        await createFollowers(own).follow(own.order.after(given), changeOf)
        // Others are calculated from columns that the row was given nothing for.
        await own.calculateAll()
      },
    }
  }

  return { order, sourcesOf: order.sourcesOf, tables, store, calculate, calculateAll, calculateRows }
}
