import type { ComponentModel } from '../fields/index.ts'

export type MayFollow = (field: ComponentModel) => boolean

/** Numbers the changes of a form, so that what follows from one replaces nothing that was filled in after it. */
export function createChanges() {
  let latest = 0
  /** The number of the change that filled in each field. */
  const filledIn = new Map<string, number>()
  /** What is being worked out, with the number of the change that it follows. */
  const works = new Map<Promise<void>, number>()

  function fillIn(ids: readonly string[]) {
    for (const id of ids) filledIn.set(id, latest)
  }

  return {
    /** The form begins with these. */
    fillIn,
    add(ids: readonly string[]) {
      latest++
      fillIn(ids)
    },
    isFilledIn: (id: string) => filledIn.has(id),

    /** What is filled in from now on isn't replaced by what follows from the present state. */
    begin(mayFollow: MayFollow = () => true): MayFollow {
      const now = latest
      return (field) => (filledIn.get(field.id) ?? 0) <= now && mayFollow(field)
    },

    async track(work: Promise<void>, number = latest) {
      works.set(work, number)
      await work.finally(() => works.delete(work))
    },

    /** What is being worked out, or only what was begun when one of these fields was last filled in. */
    worksBefore(ids?: readonly string[]): Promise<void>[] {
      const last = ids ? Math.max(...ids.map((id) => filledIn.get(id) ?? -1)) : latest
      return [...works].flatMap(([work, number]) => (number <= last ? work : []))
    },
  }
}
