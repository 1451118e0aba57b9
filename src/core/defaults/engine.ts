import { isEmptyObject, mergeWith } from 'es-toolkit'
import {
  hasValue,
  type ComponentModel,
  type FieldValue,
  type FieldValues,
  type SubFormRow,
} from '../fields/index.ts'
import { findSourcesOfRows } from '../fields/dependencies.ts'
import { keepsLinkedValue } from '../fields/isType.ts'
import { keptBack, NotHere, whenHere } from '../fields/notHere.ts'
import { rowsOf } from '../fields/records.ts'
import { isComputed, storeValue, withSystemFields, type Calculation } from './calculation.ts'
import { calcComponentValue } from './componentValue.ts'
import { createChanges, type MayFollow } from './changes.ts'
import { createFollowers, type Behind, type Followers } from './followers.ts'
import { createRecalculationOrder, type RecalculationOrder } from './order.ts'
import { createPreview } from './preview.ts'
import { openEntry, readField } from './reading.ts'
import { createTurns } from './turns.ts'

/** One change of a field recalculates at most so many others. */
const longestCascade = 800

/** Rows may read the sum of their own figures, and that follows them in turn. Those that read each other in a circle end here. */
const mostRounds = 3

/** Fills the calculated fields of a record and keeps them up to date. */
export class WorksheetFormDefaultValue {
  private readonly calculation: Calculation
  private readonly order: RecalculationOrder<ComponentModel>
  /** The sub-forms, with what the calculated fields of their rows read. */
  private readonly tables: ReadonlyMap<ComponentModel, string[]>
  private readonly followers: Followers
  private readonly preview: ReturnType<typeof createPreview>
  /** Those whose rows still have to follow what they read of the record around them, with what may follow the rows. */
  private readonly tablesBehind = new Map<ComponentModel, MayFollow>()
  private readonly typingPause?: () => Promise<void>
  private readonly changes = createChanges()
  private readonly turns: ReturnType<typeof createTurns>
  private retrying?: Promise<void>

  /** A `typingPause` lets the user type on before records are looked up. */
  constructor(calculation: Calculation, typingPause?: () => Promise<void>) {
    const registry = calculation.mainRecord ? calculation.registry : withSystemFields(calculation)
    this.turns = createTurns(calculation.form)
    this.calculation = { ...calculation, registry, form: this.turns.form }
    this.typingPause = typingPause
    const fields = [...registry.values()]
    this.order = createRecalculationOrder(fields)
    const tables = fields.filter(({ type }) => type === 'SUBFORM')
    this.tables = new Map(tables.map((table) => [table, findSourcesOfRows(table)]))
    const { sourcesOf } = this.order
    this.followers = createFollowers({
      sourcesOf,
      calculate: (field) => this.calculate(field),
      store: (id, value) => this.store(id, value),
    })
    this.preview = createPreview({ ...calculation, registry }, sourcesOf)
  }

  /** Fills a new record, except for the fields that got a value in another way. One that fails doesn't keep the others back. */
  async runAllDefaultValues(given: readonly string[] = []) {
    const isOpen = this.changes.begin(({ id }) => !given.includes(id))
    await this.changes.track(this.fillAll(this.order.all().filter(isOpen), isOpen))
  }

  private async fillAll(fields: readonly ComponentModel[], isOpen: MayFollow) {
    await this.followers.follow(fields, () => true)
    // Rows that were filled in as well may read what has come after them.
    const hasNewRows = fields.some(({ type }) => type === 'SUBFORM')
    if (hasNewRows) await this.recalculateRows(new Set(fields.map(({ id }) => id)), isOpen)
  }

  /** Recalculates what depends on fields that have just changed. These themselves stay as they are. */
  calcDefaultValue(...changedIds: string[]): Promise<void> {
    return this.followChange(changedIds)
  }

  /** The same for somebody who goes on while earlier changes are still being worked out: `before` is what the fields held. */
  async followChange(changedIds: readonly string[], before: FieldValues = {}) {
    const mayFollow = this.changes.begin()
    this.changes.add(changedIds)
    const fields = this.order.after(changedIds)
    const pause = this.typingPause?.()
    const follow = () => {
      for (const id of changedIds) this.followers.release(id)
      return this.recalculateAll(fields, changedIds, mayFollow, pause)
    }
    const followLate = () => {
      // What is calculated in rows that have waited has followed nothing meanwhile.
      for (const table of this.tables.keys())
        if (changedIds.includes(table.id)) this.letRowsFollow(table, mayFollow)
      return follow()
    }
    const earlier = this.finishEarlierWorks(changedIds)
    const wait = (works: Promise<void>) =>
      this.turns.wait({ before, mayFollow, preview: this.preview(fields), follow: followLate }, works)
    await this.changes.track(earlier ? wait(earlier) : follow())
  }

  /**
   * What was filled in over a default value gives way as soon as that becomes another one. So what was still on its way then has to
   * arrive first, and changes of rows and links follow one after the other. What is typed doesn't wait for each letter.
   */
  private finishEarlierWorks(changedIds: readonly string[]): Promise<void> | undefined {
    if (isEmptyObject(this.behind)) return undefined
    const types = changedIds.map((id) => this.calculation.registry.get(id)?.type)
    const isTyped = !types.includes('SUBFORM') && !types.includes('REFERENCE_RECORD')
    const followers = this.findAllAfter(changedIds).filter((field) => !isComputed(field))
    // A saved record may have been filled in before it was opened.
    const mayBeFilledIn = ({ id }: ComponentModel) =>
      this.changes.isFilledIn(id) || (this.calculation.isSaved && !isTyped)
    if (!followers.some(mayBeFilledIn)) return undefined
    const works = this.changes.worksBefore(isTyped ? followers.map(({ id }) => id) : undefined)
    const hasFailed = !this.changes.worksBefore().length
    return works.length || hasFailed ? this.finish(works) : undefined
  }

  /** What has failed of them is tried once more. */
  private async finish(works: readonly Promise<void>[]) {
    await Promise.allSettled(works)
    if (this.turns.areHeld() || !isEmptyObject(this.begun)) await this.retry()
  }

  /** With what follows the rows that read one of these. */
  private findAllAfter(ids: readonly string[]): ComponentModel[] {
    const fields = this.order.after(ids)
    const known = new Set([...ids, ...fields.map(({ id }) => id)])
    const readers = [...this.tables].flatMap(([{ id }, sources]) =>
      !known.has(id) && sources.some((source) => known.has(source)) ? id : [],
    )
    return readers.length ? this.findAllAfter([...ids, ...readers]) : fields
  }

  /**
   * Recalculates what depends on values that have come from elsewhere, and what was `behind` in the form whose place this one
   * takes. A default value that was taken over from them stays; in a new record, only what is `filledIn` does.
   */
  async catchUp(ids: readonly string[], filledIn?: readonly string[], behind: Behind = {}) {
    this.followers.takeOver(behind)
    // What a new record takes over from others is taken over once more when it is saved.
    const isOpen = (field: ComponentModel) =>
      filledIn ? !filledIn.includes(field.id) : keepsLinkedValue(field) && !this.calculation.isSaved
    const known = this.behind
    const mayFollow = this.changes.begin((field) => isComputed(field) || isOpen(field) || field.id in known)
    this.changes.fillIn(ids)
    const followers = new Set(this.order.after(ids))
    const fields = this.order.all().filter((field) => followers.has(field) || field.id in behind)
    await this.changes.track(this.recalculateAll(fields, ids, mayFollow))
  }

  /** The fields that still have to follow a change. When nothing is being worked out, that has failed. */
  get behind(): Behind {
    return this.withFollowers(this.begun, this.turns.waiting())
  }

  /** Without those that follow a change which waits for its turn. */
  private get begun(): Behind {
    const afterRows = [...this.tablesBehind].map(([{ id }, mayFollow]) => [[id], mayFollow] as const)
    return this.withFollowers(this.followers.behind(), afterRows)
  }

  private withFollowers(behind: Behind, changes: readonly Readonly<Parameters<typeof this.followersOf>>[]) {
    const all = changes.map((change) => this.followersOf(...change))
    return all.reduce((known, more) => mergeWith(known, more, (isNew, too) => isNew || too), behind)
  }

  /** What has to follow a change of these. `newIds` also names those that have followed it already. */
  followersOf(ids: readonly string[], mayFollow: MayFollow = () => true, newIds = ids): Behind {
    const followers = this.order.after(ids).filter(mayFollow)
    return Object.fromEntries(followers.map(({ id }) => [id, this.readsOneOf(newIds, id)]))
  }

  private readsOneOf(changedIds: readonly string[], id: string) {
    return this.order.sourcesOf(id).some((source) => changedIds.includes(source))
  }

  /** Tries once more to bring them up to date, and goes on with the changes that wait for that. */
  retry(): Promise<void> {
    const end = () => (this.retrying = undefined)
    return (this.retrying ??= this.changes.track(this.tryAgain(), 0).finally(end))
  }

  private async tryAgain() {
    const behind = this.begun
    const fields = this.order.all().filter(({ id }) => id in behind)
    const mayFollow = this.changes.begin(({ id }) => id in behind || !this.changes.isFilledIn(id))
    await this.recalculateAll(fields, [], mayFollow)
    await this.turns.goOn()
  }

  private async recalculateAll(
    fields: readonly ComponentModel[],
    changedIds: readonly string[],
    mayFollow: MayFollow,
    pause?: Promise<void>,
    round = 1,
  ) {
    const nearest = fields.filter(mayFollow).slice(0, longestCascade)
    try {
      await this.followers.follow(nearest, ({ id }) => this.readsOneOf(changedIds, id), pause)
    } finally {
      const followed = new Set([...changedIds, ...nearest.map(({ id }) => id)])
      await this.recalculateRows(followed, mayFollow, round)
    }
  }

  /** Rows may read the record around them. What is summed up of them follows. */
  private async recalculateRows(changedIds: ReadonlySet<string>, mayFollow: MayFollow, round = 1) {
    if (round > mostRounds) return
    for (const [table, sources] of this.tables)
      if (sources.some((id) => changedIds.has(id))) this.letRowsFollow(table, mayFollow)
    for (const [table, known] of this.tablesBehind) {
      const isOther = await this.recalculateRowsOf(table)
      const mayFollowRows = this.tablesBehind.get(table) ?? known
      this.tablesBehind.delete(table)
      if (!isOther) continue
      await this.recalculateAll(this.order.after([table.id]), [table.id], mayFollowRows, undefined, round + 1)
    }
  }

  /** One of the changes that they have to follow is enough for what follows them in turn. */
  private letRowsFollow(table: ComponentModel, mayFollow: MayFollow) {
    const known = this.tablesBehind.get(table)
    this.tablesBehind.set(table, (field) => mayFollow(field) || Boolean(known?.(field)))
  }

  private async recalculateRowsOf(table: ComponentModel): Promise<boolean> {
    const { form } = this.calculation
    await whenHere(() => readField(this.calculation, table.id))
    const rows = form.get(table.id)
    if (!Array.isArray(rows)) return false
    const next = (rows as SubFormRow[]).map((row) => ({ ...row }))
    for (const row of rowsOf(next)) await this.openRow(table, row).calcComputedFields()
    // They may have been changed meanwhile.
    const isLate = form.get(table.id) !== rows
    return isLate ? this.recalculateRowsOf(table) : this.store(table.id, next)
  }

  /** Recalculates the fields of `computedTypes`, and `others`. Those in the rows of sub-forms change in place. */
  async calcComputedFields(others: readonly string[] = [], round = 1): Promise<void> {
    const { form } = this.calculation
    const readByRows = new Set<string>()
    let areRowsBehind = false
    for (const field of this.order.all()) {
      if (isComputed(field) || others.includes(field.id)) {
        const isOther = this.store(field.id, await this.calculate(field))
        areRowsBehind ||= isOther && readByRows.has(field.id)
      }
      const sources = this.tables.get(field)
      if (!sources) continue
      for (const row of rowsOf(form.get(field.id))) await this.openRow(field, row).calcComputedFields()
      for (const source of sources) readByRows.add(source)
    }
    if (areRowsBehind && round < mostRounds) await this.calcComputedFields(others, round + 1)
  }

  private async calculate(field: ComponentModel): Promise<FieldValue> {
    const value = await whenHere(() => calcComponentValue(field, this.calculation))
    // What was saved isn't known here, so that it can't be called emptied, nor its rows replaced.
    const isHidden = this.calculation.isSaved && !field.readable
    if (isHidden && value !== undefined && (field.type === 'SUBFORM' || !hasValue(value))) return keptBack
    if (field.type === 'SUBFORM') {
      for (const row of rowsOf(value)) {
        const given = this.openRow(field, row)
        await given.calcDefaultValue(...Object.keys(row))
        // Others are calculated from columns that the row was given nothing for.
        await given.calcComputedFields()
      }
    }
    return value
  }

  private store(id: string, value: FieldValue): boolean {
    return storeValue(this.calculation, id, value)
  }

  /** A row has calculated fields of its own, which may read the record around it. */
  private openRow(table: ComponentModel, row: SubFormRow) {
    const view = openEntry(this.calculation, table, row)
    // Where a saved row holds null, what was saved of it counts.
    const emptied = row.fields ? '' : null
    const set = (id: string, value: FieldValue) =>
      void (row[id] = value instanceof NotHere ? undefined : (value ?? emptied))
    return new WorksheetFormDefaultValue({ ...this.calculation, ...view, form: { ...view.form, set } })
  }
}
