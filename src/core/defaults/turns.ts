import type { ComponentModel, FieldValue, FieldValues } from '../fields/index.ts'
import type { RecordForm } from './calculation.ts'

interface Change {
  /** What the changed fields held. */
  before: FieldValues
  /** The fields that have to follow may have been filled in since. */
  mayFollow: (field: ComponentModel) => boolean
}

/** Lets changes of a form wait for works on earlier ones, which go on with what was there before. */
export function createTurns(form: RecordForm) {
  const waiting: Change[] = []
  const holderOf = (id: string) => waiting.find(({ before }) => Object.hasOwn(before, id))?.before

  return {
    /** The changed fields of each that still waits, with what may follow them. */
    waiting: () => waiting.map(({ before, mayFollow }) => [Object.keys(before), mayFollow] as const),

    /** The form without them. */
    form: {
      get(id: string): FieldValue {
        const before = holderOf(id)
        return before ? before[id] : form.get(id)
      },
      set(id, value, cause) {
        const before = holderOf(id)
        if (before) before[id] = value
        else form.set(id, value, cause)
      },
    } satisfies RecordForm,

    /** Resolves when it is the change's turn. Gives the fields that would have been filled in meanwhile. */
    async wait({ before, mayFollow }: Change, earlier: Promise<void>): Promise<string[]> {
      const change = { before: { ...before }, mayFollow }
      waiting.push(change)
      await Promise.allSettled([earlier])
      waiting.splice(waiting.indexOf(change), 1)
      return Object.keys(before).filter((id) => change.before[id] !== before[id])
    },
  }
}
