import type { ComponentModel, FieldValue } from '../fields/index.ts'
import { byItself } from './changes.ts'

interface Steps {
  /** The fields that one is calculated from. */
  sourcesOf(id: string): readonly string[]
  calculate(field: ComponentModel): Promise<FieldValue>
  /** Tells whether the value is another one. */
  store(id: string, value: FieldValue): boolean
}

export type Followers = ReturnType<typeof createFollowers>

/** The ids of fields that still have to follow a change. True for those that read something new, and don't merely wait. */
export type Pending = Record<string, boolean>

/** Those that fail don't keep the others from being waited for. */
export async function finishAll(works: readonly Promise<unknown>[]) {
  for (const outcome of await Promise.allSettled(works))
    if (outcome.status === 'rejected') throw outcome.reason
}

/**
 * The fields that have to follow a change. Each does so as soon as all is there that it is calculated from, unless somebody
 * fills it in before.
 */
export function createFollowers({ sourcesOf, calculate, store }: Steps) {
  /** The work on each. What fails stays here, with all that is calculated from it. */
  const works = new Map<string, Promise<number>>()
  /** The number of the latest change that each reads something new of: 0 for those that merely wait. */
  const news = new Map<string, number>()
  const changeOf = (id: string) => news.get(id) ?? 0

  /** `numberOf` gives the number of the change that a field reads itself. The others stand behind those. */
  async function follow(
    fields: readonly ComponentModel[],
    numberOf: (field: ComponentModel) => number,
    typingPause?: Promise<void>,
  ) {
    // What still has to follow an earlier change begins anew.
    const earlier = fields.map(({ id }) => (works.delete(id) ? changeOf(id) : 0))
    const started = fields.map((field, index) =>
      start(field, Math.max(earlier[index]!, numberOf(field)), typingPause),
    )
    await finishAll(started)
  }

  /** Gives the number of the change that has made it another value, or 0. */
  function start(field: ComponentModel, change: number, typingPause?: Promise<void>): Promise<number> {
    const { id, type, defaultValue } = field
    // A region is looked up by an address.
    const isLookup = defaultValue.type === 'DYNAMIC' || type === 'AREA'
    news.set(id, change)
    const sources = sourcesOf(id).map(async (source) => {
      const latest = (await works.get(source)) ?? 0
      news.set(id, Math.max(latest, changeOf(id)))
    })
    const isWanted = () => works.get(id) === work

    async function run(): Promise<number> {
      await Promise.all([...sources, isLookup && typingPause])
      // What was worked out may have been changed by hand since. The same sources don't bring it back.
      const latest = changeOf(id)
      const value = latest && isWanted() ? await calculate(field) : undefined
      if (!isWanted()) return 0
      works.delete(id)
      return store(id, value) ? latest : 0
    }

    const work = run()
    works.set(id, work)
    return work
  }

  return {
    follow,
    /** Somebody has filled the field in. Whatever is still on its way to it comes too late. */
    release: (id: string) => works.delete(id),
    changeOf,
    /** Resolves when nothing is on its way to these. */
    arrival: (ids: readonly string[]) => Promise.allSettled(ids.map((id) => works.get(id))),
    isPending: (id: string) => works.has(id),
    pending: (): Pending => Object.fromEntries([...works.keys()].map((id) => [id, changeOf(id) > 0])),
    /** Begins with those of the form whose place this one takes. */
    takeOver(pending: Pending) {
      for (const [id, isNew] of Object.entries(pending)) {
        works.set(id, Promise.resolve(0))
        news.set(id, isNew ? byItself : 0)
      }
    },
  }
}
