import { isEqual } from 'es-toolkit'
import {
  hasValue,
  settingsOf,
  type ComponentModel,
  type ComponentType,
  type FieldValue,
  type SubFormRow,
} from '../fields/index.ts'
import { findSourcesOfRows } from '../fields/dependencies.ts'
import { readValue, rowsOf } from '../fields/records.ts'
import { withSystemFields, type Calculation } from './calculation.ts'
import { calcComponentValue } from './componentValue.ts'
import { createRecalculationOrder, type RecalculationOrder } from './order.ts'
import { readsUnseen } from './unseen.ts'

/** One change of a field recalculates at most so many others. */
const longestCascade = 800

/** Whoever saves a record has to bring these up to date. */
export const computedTypes: readonly ComponentType[] = [
  'REFERENCE_FIELD',
  'DATA_BARCODE',
  'SUMMARY',
  'FORMULA',
  'TEXT_COMB',
]

/** Fills the calculated fields of a record and keeps them up to date. */
export class WorksheetFormDefaultValue {
  private readonly calculation: Calculation
  private readonly order: RecalculationOrder<ComponentModel>
  /** The sub-forms, with what the calculated fields of their rows read. */
  private readonly tables: [ComponentModel, sources: string[]][]
  /** The last calculation of each field. An earlier one that still waits for the server comes too late. */
  private readonly latest = new Map<string, symbol>()

  constructor(calculation: Calculation) {
    const registry = calculation.mainRecord ? calculation.registry : withSystemFields(calculation)
    this.calculation = { ...calculation, registry }
    const fields = [...registry.values()]
    this.order = createRecalculationOrder(fields)
    this.tables = fields
      .filter(({ type }) => type === 'SUBFORM')
      .map((field) => [field, findSourcesOfRows(field)])
  }

  /** Fills a new record, except for the fields that got a value in another way. One that fails doesn't keep the others back. */
  async runAllDefaultValues(given: readonly string[] = []) {
    const failures: unknown[] = []
    for (const field of this.order.all()) {
      if (!given.includes(field.id)) await this.recalculate(field).catch((error) => failures.push(error))
    }
    if (failures.length) throw failures[0]
  }

  /** Recalculates what depends on fields that have just changed. These themselves stay as they are. */
  async calcDefaultValue(...changedIds: string[]) {
    for (const id of changedIds) this.latest.delete(id)
    await this.recalculateAll(this.order.after(changedIds), changedIds)
  }

  /** The same for values that have come from elsewhere: what was taken over from them as a default value stays, too. */
  async catchUp(ids: readonly string[]) {
    const followers = this.order.after(ids).filter((field) => this.isComputed(field))
    await this.recalculateAll(followers, ids)
  }

  private async recalculateAll(followers: readonly ComponentModel[], changedIds: readonly string[]) {
    const nearest = followers.slice(0, longestCascade)
    for (const field of nearest) await this.recalculate(field)
    await this.recalculateRows(new Set([...changedIds, ...nearest.map(({ id }) => id)]))
  }

  /** Rows may read the record around them. What is summed up of them follows. */
  private async recalculateRows(changedIds: ReadonlySet<string>) {
    for (const [table, sources] of this.tables) {
      if (changedIds.has(table.id) || !sources.some((id) => changedIds.has(id))) continue
      const rows = this.calculation.form.get(table.id)
      if (!Array.isArray(rows)) continue
      const next = (rows as SubFormRow[]).map((row) => ({ ...row }))
      for (const row of rowsOf(next)) await this.openRow(table, row).calcComputedFields()
      if (isEqual(rows, next)) continue
      this.store(table.id, next)
      await this.calcDefaultValue(table.id)
    }
  }

  /** Recalculates the fields that nobody fills in. Those in the rows of sub-forms change in place. */
  async calcComputedFields() {
    const { form } = this.calculation
    for (const field of this.order.all()) {
      if (this.isComputed(field)) await this.recalculate(field)
      if (field.type !== 'SUBFORM') continue
      for (const row of rowsOf(form.get(field.id))) await this.openRow(field, row).calcComputedFields()
    }
  }

  /** Some fields keep what they took over from a record when it was linked. They are emptied when the link changes. */
  private isComputed(field: ComponentModel) {
    const isStored = settingsOf(field, 'REFERENCE_FIELD')?.type === 'STORAGE'
    const isKept = isStored && hasValue(this.calculation.form.get(field.id))
    return computedTypes.includes(field.type) && !isKept
  }

  private async recalculate(field: ComponentModel) {
    if (readsUnseen(field, this.calculation)) return
    const current = Symbol(field.id)
    this.latest.set(field.id, current)
    const value = await calcComponentValue(field, this.calculation)
    if (value === undefined) return
    if (field.type === 'SUBFORM') {
      for (const row of rowsOf(value)) await this.openRow(field, row).calcDefaultValue(...Object.keys(row))
    }
    if (this.latest.get(field.id) === current) this.store(field.id, value)
  }

  private store(id: string, value: FieldValue) {
    const { form } = this.calculation
    const before = form.get(id)
    const isSame = isEqual(before, value) || (!hasValue(before) && !hasValue(value))
    if (!isSame) form.set(id, value, 'default')
  }

  /** A row has calculated fields of its own, which may read the record around it. */
  private openRow(table: ComponentModel, row: SubFormRow) {
    const columns = (table.referenceWorksheetComponents ?? []) as ComponentModel[]
    return new WorksheetFormDefaultValue({
      ...this.calculation,
      registry: new Map(columns.map((column) => [column.id, column])),
      form: { get: (id) => readValue(row, id), set: (id, value) => void (row[id] = value) },
      mainRecord: this.calculation,
    })
  }
}
