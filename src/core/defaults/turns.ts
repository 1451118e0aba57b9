import type { FieldValues } from '../fields/index.ts'
import { isSame } from '../fields/sameness.ts'
import type { RecordForm } from './calculation.ts'
import type { MayFollow } from './changes.ts'
import type { Preview } from './preview.ts'

interface Change {
  /** What the changed fields held. */
  before: FieldValues
  /** The fields that have to follow may have been filled in since. */
  mayFollow: MayFollow
  /** What shows the change until it is its turn. */
  preview: Preview
  follow(): Promise<void>
}

/** Lets changes of a form wait for works on earlier ones, which go on with what was there before. */
export function createTurns(form: RecordForm) {
  const waiting: { ids: string[]; before: FieldValues; mayFollow: MayFollow }[] = []
  const holderOf = (id: string) => waiting.find(({ before }) => Object.hasOwn(before, id))?.before
  /** Those whose turn couldn't come, since what they wait for has failed. */
  const held: (() => Promise<void>)[] = []

  /** The form without the changes that wait. */
  const withoutThem: RecordForm = {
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
    /** The changed fields of each that still waits, what may follow them, and which fields show something new. */
    waiting: () =>
      waiting.map(({ ids, mayFollow, before }) => {
        const shownIds = Object.keys(before).filter((id) => !isSame(before[id], form.get(id)))
        return [ids, mayFollow, [...ids, ...shownIds]] as const
      }),
    form: withoutThem,

    async wait({ before, mayFollow, preview, follow }: Change, earlier: Promise<void>) {
      const shown = Object.fromEntries(preview.ids.map((id) => [id, form.get(id)]))
      const change = { ids: Object.keys(before), before: { ...shown, ...before }, mayFollow }
      waiting.push(change)
      preview.begin()

      function beginTurn() {
        preview.end()
        waiting.splice(waiting.indexOf(change), 1)
        for (const id of preview.ids) withoutThem.set(id, change.before[id], 'default')
        return follow()
      }

      try {
        await earlier
      } catch (reason) {
        held.push(beginTurn)
        throw reason
      }
      await beginTurn()
    },

    areHeld: () => held.length > 0,
    /** What they have waited for is done. */
    async goOn() {
      for (let beginTurn = held.shift(); beginTurn; beginTurn = held.shift()) await beginTurn()
    },
  }
}
