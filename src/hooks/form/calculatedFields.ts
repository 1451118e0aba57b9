import { delay } from 'es-toolkit'
import { quietly } from '@/api/client/requestFailure'
import {
  WorksheetFormDefaultValue,
  type DefaultValueSource,
  type RecordForm,
  type RecordView,
} from '@/core/defaults'
import { hasValue, type FieldValue } from '@/core/fields'
import { NotHere } from '@/core/fields/notHere'
import { coreContext } from '@/locales'
import { fetchPart } from '@/utils/latePart'
import type { MainRecord } from './formSetup'
import { runProgram } from './runProgram'

/** Milliseconds without a change after which records are looked up. */
const typingPause = 300

/** Fills the fields of a form that have a default value or a formula, and lets them follow what the user does. */
export function createCalculatedFields(
  record: RecordView,
  source: DefaultValueSource,
  main: MainRecord | undefined,
  form: RecordForm,
) {
  const calculation = {
    ...record,
    mainRecord: main && {
      registry: new Map(main.fields.map((field) => [field.id, field])),
      form: { get: main.read ?? ((id: string) => main.values[id]) },
      isSaved: hasValue(main.values.id),
      isPartial: record.isPartial,
    },
    source,
    context: coreContext,
    runProgram,
    fetchPart,
  }
  const running = new Set<Promise<void>>()

  let engine = createEngine()

  function createEngine() {
    const set: RecordForm['set'] = (id, value, cause) => {
      if (own === engine) form.set(id, value, cause)
    }
    const complete = { ...calculation, form: { get: form.get, set } }
    const own = new WorksheetFormDefaultValue(complete, () => delay(typingPause))
    return own
  }

  /** The user has been told of a failed request. */
  function track(work: Promise<void>) {
    const quiet = quietly(work).finally(() => running.delete(quiet))
    running.add(quiet)
    return quiet
  }

  /** Resolves when nothing is being calculated any more. */
  async function settled() {
    while (running.size) await Promise.all(running)
  }

  return {
    /** For a new record. `given` fields have their values already. */
    fill: (given: readonly string[]) => track(engine.runAllDefaultValues(given)),
    follow: (id: string, before: FieldValue) => track(engine.followChange([id], { [id]: before })),
    /** What is calculated follows values that have come from elsewhere; in a new record, all that isn't `filledIn`. */
    catchUp: (...changes: Parameters<WorksheetFormDefaultValue['catchUp']>) =>
      track(engine.catchUp(...changes)),

    /** Drops what is still being calculated. */
    abandon() {
      engine = createEngine()
    },

    settled,

    /** What still has to follow. It goes on in the form that takes the place of this one. */
    get pending() {
      return engine.pending
    },

    followersOf: (ids: readonly string[]) => engine.followersOf(ids),

    /** Stands in the place of a field that still has to follow. */
    awaited: (id: string) =>
      id in engine.pending ? new NotHere(() => settled().then(() => engine.retry())) : undefined,

    /** Whether all has followed, so that a save mixes nothing old with the new. What failed is tried once more. */
    async isComplete() {
      await settled()
      void track(engine.retry())
      await settled()
      return engine.isUpToDate
    },
  }
}
