import type { FieldValues } from '../fields/index.ts'
import type { RecordForm } from './calculation.ts'
import type { MayFollow } from './changes.ts'

export interface Change {
  /** What the changed fields held. */
  before: FieldValues
  /** The fields that have to follow may have been filled in since. */
  mayFollow: MayFollow
}

/** Lets changes of a form wait for works on earlier ones, which go on with what was there before. */
export function createTurns(form: RecordForm) {
  const waiting: (Change & { ids: string[] })[] = []
  const holderOf = (id: string) => waiting.find(({ before }) => Object.hasOwn(before, id))?.before

  /** The form without them. */
  const withoutChanges: RecordForm = {
    get(id) {
      const before = holderOf(id)
      return before ? before[id] : form.get(id)
    },
    set(id, value, cause) {
      const before = holderOf(id)
      if (before) before[id] = value
      else form.set(id, value, cause)
    },
  }

  return {
    /** The changed fields of each that still waits, with what may follow them. */
    waiting: () => waiting.map(({ ids, mayFollow }) => [ids, mayFollow] as const),
    form: withoutChanges,

    /**
     * Resolves when it is the change's turn. Gives the fields that would have been filled in meanwhile. What follows the change may
     * be `shown` until then.
     */
    async wait({ before, mayFollow }: Change, earlier: Promise<void>, shown: readonly string[]) {
      const held = Object.fromEntries(shown.map((id) => [id, form.get(id)]))
      const ids = Object.keys(before)
      const change = { ids, before: { ...held, ...before }, mayFollow }
      waiting.push(change)
      await Promise.allSettled([earlier])
      waiting.splice(waiting.indexOf(change), 1)
      for (const id of shown) withoutChanges.set(id, change.before[id], 'default')
      return ids.filter((id) => change.before[id] !== before[id])
    },
  }
}
