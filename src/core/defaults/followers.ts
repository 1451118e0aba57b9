import type { ComponentModel, FieldValue } from '../fields/index.ts'

interface Steps {
  /** The fields that one is calculated from. */
  sourcesOf(id: string): readonly string[]
  calculate(field: ComponentModel): Promise<FieldValue>
  /** Tells whether the value is another one. */
  store(id: string, value: FieldValue): boolean
}

export type Followers = ReturnType<typeof createFollowers>

/** The ids of fields that still have to follow a change. True for those that read something new, and don't merely wait. */
export type Behind = Record<string, boolean>

/**
 * The fields that have to follow a change. Each does so as soon as all is there that it is calculated from, unless somebody
 * fills it in before.
 */
export function createFollowers({ sourcesOf, calculate, store }: Steps) {
  /** The work on each. What fails stays here, with all that is calculated from it. */
  const works = new Map<string, Promise<boolean>>()
  /** Those of them that read something new, and don't merely wait. */
  const outdated = new Set<string>()

  /** `isOutdated` tells which of the fields read what has changed. The others stand behind those. */
  async function follow(
    fields: readonly ComponentModel[],
    isOutdated: (field: ComponentModel) => boolean,
    typingPause?: Promise<void>,
  ) {
    // What still has to follow an earlier change begins anew.
    const behind = new Set(fields.filter(({ id }) => works.delete(id) && outdated.has(id)))
    const started = fields.map((field) => start(field, behind.has(field) || isOutdated(field), typingPause))
    const failures: unknown[] = []
    await Promise.all(started.map((work) => work.catch((error) => failures.push(error))))
    if (failures.length) throw failures[0]
  }

  function start(field: ComponentModel, isOutdated: boolean, typingPause?: Promise<void>): Promise<boolean> {
    const { id, type, defaultValue } = field
    // A region is looked up by an address.
    const isLookup = defaultValue.type === 'DYNAMIC' || type === 'AREA'
    if (isOutdated) outdated.add(id)
    else outdated.delete(id)
    const sources = sourcesOf(id)
      .map((source) => works.get(source))
      .map(async (source) => void ((await source) && outdated.add(id)))
    const isWanted = () => works.get(id) === work

    async function run(): Promise<boolean> {
      await Promise.all([...sources, isLookup && typingPause])
      // What was worked out may have been changed by hand since. The same sources don't bring it back.
      const isNews = outdated.has(id)
      const value = isNews && isWanted() ? await calculate(field) : undefined
      if (!isWanted()) return false
      works.delete(id)
      return store(id, value)
    }

    const work = run()
    works.set(id, work)
    return work
  }

  return {
    follow,
    /** Somebody has filled the field in. Whatever is still on its way to it comes too late. */
    release: (id: string) => works.delete(id),
    behind: (): Behind => Object.fromEntries([...works.keys()].map((id) => [id, outdated.has(id)])),
    /** Begins with those of the form whose place this one takes. */
    takeOver(behind: Behind) {
      for (const [id, isOutdated] of Object.entries(behind)) {
        works.set(id, Promise.resolve(false))
        if (isOutdated) outdated.add(id)
      }
    },
  }
}
