import { isEqual } from 'es-toolkit'
import type { FieldValues } from '../fields/index.ts'
import { isSame } from '../fields/sameness.ts'
import type { RecordForm } from './calculation.ts'
import type { Preview } from './preview.ts'

/** What others have changed, and what the form has found out by itself, gives way to all that its user does. */
export const byOthers = 1
export const byItself = 2

interface WaitingChange {
  number: number
  /** What the changed fields held. */
  before: FieldValues
  /** What shows the change until it is its turn. */
  preview: Preview
  follow(): Promise<void>
}

/**
 * The changes of a form, by their numbers. What follows from one replaces only what was filled in before it. A change can wait for
 * works on earlier ones, which go on with what was there before it.
 */
export function createChanges(form: RecordForm) {
  let latest = byItself
  /** Which change has filled in each field. */
  const filledIn = new Map<string, number>()
  /** What is being worked out, with the number of the change that it follows. */
  const works = new Map<Promise<void>, number>()
  const waiting: ({ ids: string[] } & Omit<WaitingChange, 'follow'>)[] = []
  /** Those that would have gone on by now, but what they wait for has failed. */
  const stuck: (() => Promise<void>)[] = []

  const beforeOf = (id: string) => waiting.find(({ before }) => Object.hasOwn(before, id))?.before
  const withoutWaiting: RecordForm = {
    get(id) {
      const before = beforeOf(id)
      return before ? before[id] : form.get(id)
    },
    set(id, value, cause) {
      const before = beforeOf(id)
      if (before) before[id] = value
      else form.set(id, value, cause)
    },
  }

  return {
    /** The form without the changes that wait. */
    form: withoutWaiting,

    /** Begins a change that fills in these fields, and gives its number. */
    add(ids: readonly string[]): number {
      latest++
      for (const id of ids) filledIn.set(id, latest)
      return latest
    },
    isFilledIn: (id: string) => filledIn.has(id),
    /** Whether a field holds something older than what follows from a change. */
    isBefore: (id: string, change: number) => (filledIn.get(id) ?? byOthers) < change,

    async track(work: Promise<void>, change = latest) {
      works.set(work, change)
      await work.finally(() => works.delete(work))
    },
    /** What is being worked out, or only what was begun when one of these fields was last filled in. */
    worksBefore(ids?: readonly string[]): Promise<void>[] {
      const last = ids ? Math.max(...ids.map((id) => filledIn.get(id) ?? -1)) : latest
      return [...works].flatMap(([work, change]) => (change <= last ? work : []))
    },

    async wait({ number, before, preview, follow }: WaitingChange, earlier: Promise<void>) {
      const shown = Object.fromEntries(preview.ids.map((id) => [id, form.get(id)]))
      const change = { number, ids: Object.keys(before), before: { ...shown, ...before }, preview }
      waiting.push(change)
      preview.begin()

      function beginTurn() {
        preview.end()
        waiting.splice(waiting.indexOf(change), 1)
        for (const id of preview.ids) withoutWaiting.set(id, change.before[id], 'default')
        return follow()
      }

      try {
        await earlier
      } catch (reason) {
        stuck.push(beginTurn)
        throw reason
      }
      await beginTurn()
    },
    /** Somebody types on in the fields that have changed last. Tells whether that still waits. It then takes this in. */
    typeOn(ids: readonly string[]): boolean {
      const last = waiting.at(-1)
      if (last?.number !== latest || !isEqual(last.ids, ids)) return false
      last.preview.begin()
      return true
    },
    /** Each that waits, with `newIds`: its own fields, and those that show something new by its preview. */
    waiting: () =>
      waiting.map(({ ids, number, before }) => {
        const shownIds = Object.keys(before).filter((id) => !isSame(before[id], form.get(id)))
        return { ids, number, newIds: [...ids, ...shownIds] }
      }),
    waitingIds: () => waiting.flatMap(({ ids }) => ids),
    areStuck: () => stuck.length > 0,
    /** What they have waited for is done. */
    async goOn() {
      for (let beginTurn = stuck.shift(); beginTurn; beginTurn = stuck.shift()) await beginTurn()
    },
  }
}
