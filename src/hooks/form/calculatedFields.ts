import { delay } from 'es-toolkit'
import { quietly } from '@/api/client/requestFailure'
import { WorksheetFormDefaultValue, type Calculation } from '@/core/defaults'
import { createRecalculationOrder } from '@/core/defaults/order'
import { fetchPart } from '@/utils/latePart'

/** Milliseconds without a change after which records are looked up. */
const typingPause = 300

/** Fills the fields of a form that have a default value or a formula, and lets them follow what the user does. */
export function createCalculatedFields({ form, ...calculation }: Calculation) {
  /** What the user has filled in so far. The defaults of a new record leave it alone. */
  const filledIn: string[] = []
  /** The latest change of each field that calculations wait for. Until then, none of them writes into it. */
  const typing = new Map<string, symbol>()
  const running = new Set<Promise<void>>()

  let engine = createEngine()

  function createEngine() {
    const set: Calculation['form']['set'] = (id, value, cause) => {
      if (own === engine && !typing.has(id)) form.set(id, value, cause)
    }
    const own = new WorksheetFormDefaultValue({ ...calculation, fetchPart, form: { get: form.get, set } })
    return own
  }

  const order = createRecalculationOrder([...calculation.registry.values()])

  /** The user has been told of a failed request. The fields behind it keep what they have. */
  function track(work: Promise<void>) {
    const quiet = quietly(work).finally(() => running.delete(quiet))
    running.add(quiet)
    return quiet
  }

  async function recalculateAfter(id: string) {
    if (order.after([id]).some(({ defaultValue }) => defaultValue.type === 'DYNAMIC')) {
      const mine = Symbol(id)
      typing.set(id, mine)
      await delay(typingPause)
      if (typing.get(id) !== mine) return
      typing.delete(id)
    }
    await engine.calcDefaultValue(id)
  }

  return {
    /** For a new record. `given` fields have their values already. */
    fill(given: readonly string[]) {
      filledIn.push(...given)
      return track(engine.runAllDefaultValues(filledIn))
    },

    follow(id: string) {
      filledIn.push(id)
      return track(recalculateAfter(id))
    },

    /** What is calculated follows values that have come from elsewhere. What was filled in stays. */
    catchUp: (ids: readonly string[]) => track(engine.catchUp(ids)),

    /** Drops what is still being calculated. */
    abandon() {
      engine = createEngine()
      typing.clear()
    },

    /** Resolves when nothing is being calculated any more. */
    async settled() {
      while (running.size) await Promise.all(running)
    },
  }
}
