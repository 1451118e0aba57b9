import { isEmptyObject, omit } from 'es-toolkit'
import type { ComponentModel, FieldValues } from '../fields/index.ts'
import { keepsLinkedValue } from '../fields/isType.ts'
import { isComputed, withSystemFields, type Calculation } from './calculation.ts'
import { createCalculator, mostRounds } from './calculator.ts'
import { byItself, byOthers, createChanges } from './changes.ts'
import { createFollowers, finishAll, type Followers, type Pending } from './followers.ts'
import type { RecalculationOrder } from './order.ts'
import { createPreview } from './preview.ts'

/** What the rows of a sub-form still have to follow. */
interface RowsTask {
  /** The latest change of something that they read. */
  change: number
  /** How many works are on it. Something that they have read may have changed since, so that only the last one ends it. */
  works: number
}

/** One change of a field recalculates at most so many others. */
const longestCascade = 800

/**
 * Fills the calculated fields of a record and keeps them up to date.
 *
 * What reads a changed field follows it as soon as all is there that it reads, and only if something of that is new. Then follow the
 * rows that read one of these, and what is summed up of them. Each change has a number, and what follows from it replaces nothing
 * that was filled in later. So changes needn't wait for each other, but for one case: see `finishEarlierWorks`.
 */
export class WorksheetFormDefaultValue {
  private readonly calculation: Calculation
  private readonly calculator: ReturnType<typeof createCalculator>
  private readonly order: RecalculationOrder<ComponentModel>
  private readonly followers: Followers
  private readonly preview: ReturnType<typeof createPreview>
  /** The sub-forms whose rows still have to follow what they read of the record around them. */
  private readonly pendingTables = new Map<ComponentModel, RowsTask>()
  private readonly typingPause?: () => Promise<void>
  private readonly changes: ReturnType<typeof createChanges>
  private latestPause?: Promise<void>
  private retrying?: Promise<void>

  /** A `typingPause` lets the user type on before records are looked up. */
  constructor(calculation: Calculation, typingPause?: () => Promise<void>) {
    const registry = calculation.mainRecord ? calculation.registry : withSystemFields(calculation)
    this.changes = createChanges(calculation.form)
    this.calculation = { ...calculation, registry, form: this.changes.form }
    this.typingPause = typingPause
    this.calculator = createCalculator(this.calculation)
    this.order = this.calculator.order
    this.followers = createFollowers(this.calculator)
    this.preview = createPreview({ ...calculation, registry }, this.order.sourcesOf)
  }

  /** Fills a new record, except for the fields that got a value in another way. One that fails doesn't keep the others back. */
  async runAllDefaultValues(given: readonly string[] = []) {
    const change = this.changes.add(given)
    const fields = this.order.all().filter(({ id }) => !given.includes(id))
    await this.changes.track(this.recalculate(fields, change))
  }

  /** Recalculates what depends on fields that have just changed. These themselves stay as they are. */
  calcDefaultValue(...changedIds: string[]): Promise<void> {
    return this.followChange(changedIds)
  }

  /** The same for somebody who goes on while earlier changes are still being worked out: `before` is what the fields held. */
  async followChange(changedIds: readonly string[], before: FieldValues = {}) {
    const pause = this.typingPause?.()
    if (this.isTyped(changedIds) && this.changes.typeOn(changedIds))
      return this.changes.track(this.retryAfter(pause), 0)

    const change = this.changes.add(changedIds)
    const earlier = this.finishEarlierWorks(changedIds)
    const follow = async () => {
      for (const id of changedIds) this.followers.release(id)
      // Rows that still have to follow something: what sums them up follows this change once more then.
      const late = [...this.pendingTables.keys()].filter(({ id }) => changedIds.includes(id))
      for (const table of late) this.letFollow(table, change)
      // All is there by now that they have waited for. Their old figures would replace what was filled in over a default value.
      if (earlier) await Promise.allSettled(late.map((table) => this.calculator.calculateRows(table)))
      await this.recalculateAfter(changedIds, change, pause)
    }
    if (!earlier) return this.changes.track(follow())

    const preview = this.preview(this.order.after(changedIds))
    await this.changes.track(this.changes.wait({ number: change, before, preview, follow }, earlier))
  }

  /**
   * What was filled in over a default value gives way as soon as that becomes another one. So what is still on its way there has to
   * arrive before the next change, and changes of rows and links follow one after the other. What is typed doesn't wait for each
   * letter, and no change waits for what it has nothing to do with.
   */
  private finishEarlierWorks(changedIds: readonly string[]): Promise<void> | undefined {
    const followers = this.findAllAfter(changedIds)
    const lateIds = [...Object.keys(this.due), ...this.changes.waitingIds()]
    const late = new Set([...lateIds, ...this.findAllAfter(lateIds).map(({ id }) => id)])
    if (![...changedIds, ...followers.map(({ id }) => id)].some((id) => late.has(id))) return undefined

    const isTyped = this.isTyped(changedIds)
    const defaults = followers.filter((field) => !isComputed(field))
    // A saved record may have been filled in before it was opened.
    const mayBeFilledIn = ({ id }: ComponentModel) =>
      this.changes.isFilledIn(id) || (this.calculation.isSaved && !isTyped)
    if (!defaults.some(mayBeFilledIn)) return undefined
    const works = this.changes.worksBefore(isTyped ? defaults.map(({ id }) => id) : undefined)
    const hasFailed = !this.changes.worksBefore().length
    return works.length || hasFailed ? this.finish(works) : undefined
  }

  /** What has failed of them is tried once more. */
  private async finish(works: readonly Promise<void>[]) {
    await Promise.allSettled(works)
    if (this.changes.areStuck() || !isEmptyObject(this.due)) await this.retry()
  }

  /** While somebody types on offline, not each letter asks anew. */
  private async retryAfter(pause?: Promise<void>) {
    this.latestPause = pause
    await pause
    if (this.latestPause === pause && this.changes.areStuck()) await this.retry()
  }

  private isTyped(changedIds: readonly string[]) {
    const types = changedIds.map((id) => this.calculation.registry.get(id)?.type)
    return !types.includes('SUBFORM') && !types.includes('REFERENCE_RECORD')
  }

  /** With what follows the rows that read one of these. */
  private findAllAfter(ids: readonly string[]): ComponentModel[] {
    const fields = this.order.after(ids)
    const known = new Set([...ids, ...fields.map(({ id }) => id)])
    const readers = [...this.calculator.tables].flatMap(([{ id }, sources]) =>
      !known.has(id) && sources.some((source) => known.has(source)) ? id : [],
    )
    return readers.length ? this.findAllAfter([...ids, ...readers]) : fields
  }

  /**
   * Recalculates what depends on values that have come from elsewhere, and what was `pending` in the form whose place this one
   * takes. A default value that was taken over from them stays; in a new record, only what is `filledIn` does.
   */
  async catchUp(ids: readonly string[], filledIn?: readonly string[], pending: Pending = {}) {
    this.followers.takeOver(pending)
    const known = this.pending
    // What had to give way to a change there still has to.
    this.changes.add([...ids, ...(filledIn ?? [])].filter((id) => !(id in pending)))
    const change = filledIn ? byItself : byOthers
    const followers = new Set(this.order.after(ids))
    const fields = this.order
      .all()
      .filter((field) => followers.has(field) || field.id in pending)
      .filter((field) => this.mayFollow(field, change) || field.id in known)
    // Rows may still have to follow one, too, and what is pending follows them in turn.
    const isFollowed = (id: string) => ids.includes(id) || id in pending
    for (const [table, sources] of isEmptyObject(pending) ? [] : this.calculator.tables)
      if (sources.some(isFollowed)) this.letFollow(table, byItself)
    await this.changes.track(this.recalculate(fields, change, ids))
  }

  /** Default values stay where they were filled in since. What a new record takes over from others is taken over once more. */
  private mayFollow(field: ComponentModel, change: number) {
    const isTakenOver = isComputed(field) || (keepsLinkedValue(field) && !this.calculation.isSaved)
    return isTakenOver || this.changes.isBefore(field.id, change)
  }

  /** When nothing is being worked out and this is false, something has failed. */
  get isUpToDate() {
    return isEmptyObject(this.due) && !this.changes.waitingIds().length
  }

  /** The fields that still have to follow a change. */
  get pending(): Pending {
    const afterWaiting = this.changes
      .waiting()
      .map(({ ids, number, newIds }) => this.followersOf(ids, number, newIds))
    // What has been filled in since stays, though that waits, too.
    return merge([omit(this.due, this.changes.waitingIds()), ...afterWaiting])
  }

  /** Those of them whose turn it is. The others follow a change that waits. */
  private get due(): Pending {
    const afterRows = [...this.pendingTables].map(([{ id }, { change }]) => this.followersOf([id], change))
    return merge([this.followers.pending(), ...afterRows])
  }

  /** What has to follow a change of these. `newIds` also names those that have followed it already. */
  followersOf(ids: readonly string[], change = Infinity, newIds = ids): Pending {
    const followers = this.order.after(ids).filter((field) => this.mayFollow(field, change))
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
    const { due } = this
    const fields = this.order.all().filter(({ id }) => id in due)
    await this.recalculate(fields, 0)
    await this.changes.goOn()
  }

  /** What depends on the changed fields, unless somebody has filled it in since. */
  private recalculateAfter(ids: readonly string[], change: number, pause?: Promise<void>, round = 1) {
    const fields = this.order.after(ids).filter((field) => this.mayFollow(field, change))
    return this.recalculate(fields.slice(0, longestCascade), change, ids, pause, round)
  }

  /**
   * Those of the fields that read none of the changed ones, or don't give way to them, merely stand behind the others. Without
   * `changedIds`, none does.
   */
  private async recalculate(
    fields: readonly ComponentModel[],
    change: number,
    changedIds?: readonly string[],
    pause?: Promise<void>,
    round = 1,
  ) {
    const isNew = (field: ComponentModel) =>
      !changedIds || (this.mayFollow(field, change) && this.readsOneOf(changedIds, field.id))
    const followed = new Set([...(changedIds ?? []), ...fields.map(({ id }) => id)])
    const work = this.followers.follow(fields, (field) => (isNew(field) ? change : 0), pause)
    await finishAll(round > mostRounds ? [work] : [work, this.recalculateRows(followed, change, round)])
  }

  /** Rows may read the record around them. They follow as soon as that is there, and then what is summed up of them. */
  private recalculateRows(changedIds: ReadonlySet<string>, change: number, round: number) {
    const works = [...this.calculator.tables].map(async ([table, sources]) => {
      const changes = sources.filter((id) => changedIds.has(id)).map(this.followers.changeOf)
      if (changes.length) this.letFollow(table, Math.max(change, ...changes))
      const task = this.pendingTables.get(table)
      if (!task) return
      task.works++
      const work = this.followers.arrival(sources).then(() => this.calculator.calculateRows(table))
      const isOther = await work.finally(() => task.works--)
      // While a change of them waits, only the rows before that have followed.
      const isWaiting = this.changes.waitingIds().includes(table.id)
      if (!task.works && !isWaiting && !sources.some(this.followers.isPending))
        this.pendingTables.delete(table)
      if (isOther) await this.recalculateAfter([table.id], task.change, undefined, round + 1)
    })
    return finishAll(works)
  }

  private letFollow(table: ComponentModel, change: number) {
    const task = this.pendingTables.get(table)
    if (task) task.change = Math.max(change, task.change)
    else this.pendingTables.set(table, { change, works: 0 })
  }

  /** Recalculates the fields of `computedTypes`, and `others`. Those in the rows of sub-forms change in place. */
  calcComputedFields(others?: readonly string[]): Promise<void> {
    return this.calculator.calculateAll(others)
  }
}

function merge(all: readonly Pending[]): Pending {
  const merged: Pending = {}
  for (const [id, isNew] of all.flatMap((some) => Object.entries(some))) merged[id] ||= isNew
  return merged
}
