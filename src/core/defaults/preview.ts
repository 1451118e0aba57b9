import type { ComponentModel } from '../fields/index.ts'
import { whenHere } from '../fields/notHere.ts'
import { isComputed, storeValue, type Calculation } from './calculation.ts'
import { calcComponentValue } from './componentValue.ts'
import { createFollowers } from './followers.ts'

export type Preview = ReturnType<ReturnType<typeof createPreview>>

/**
 * While a change waits for its turn, sums and texts show it already, unless they need more than that. The others follow it when
 * it is its turn, and these once more.
 */
export function createPreview(calculation: Calculation, sourcesOf: (id: string) => readonly string[]) {
  const followers = createFollowers({
    sourcesOf,
    calculate: (field) => whenHere(() => calcComponentValue(field, calculation)),
    store: (id, value) => storeValue(calculation, id, value),
  })

  /** `fields` are all that have to follow the change, in their order. */
  return (fields: readonly ComponentModel[]) => {
    const others = new Set(fields.map(({ id }) => id))
    const isShown = (field: ComponentModel) =>
      isComputed(field) && field.readable && !sourcesOf(field.id).some((id) => others.has(id))
    const shown = fields.filter((field) => isShown(field) && others.delete(field.id))
    return {
      ids: shown.map(({ id }) => id),
      /** What fails does so once more when it is its turn, and is told then. */
      begin: () => void Promise.allSettled([followers.follow(shown, () => 1)]),
      end: () => shown.forEach(({ id }) => followers.release(id)),
    }
  }
}
