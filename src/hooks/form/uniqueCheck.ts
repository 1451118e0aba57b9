import dayjs from 'dayjs'
import { isEqual } from 'es-toolkit'
import { shallowReactive } from 'vue'
import { quietly } from '@/api/client/requestFailure'
import { isType, toSubmitValue, type ComponentModel, type FieldValue, type SubFormRow } from '@/core/fields'
import { readValue } from '@/core/fields/records'
import { parseDateValue, toMoment } from '@/core/time'
import { sameText } from '@/core/words'
import { coreContext } from '@/locales'
import type { RecordAccess } from '../access/recordAccess'

interface Question {
  value: FieldValue
  isTaken: boolean
  answered: Promise<void>
}

/**
 * Remembers for each field what was asked last. An answer belongs to its value: it says nothing about a later one. `siblings`
 * are records that the server may not know yet. What one of the `stored` ones has given up here is free when all are saved.
 */
export function createUniqueCheck(
  worksheetId: string,
  { isFree }: Pick<RecordAccess, 'isFree'>,
  { siblings, stored }: Record<'siblings' | 'stored', readonly SubFormRow[]>,
) {
  const questions = shallowReactive(new Map<string, Question>())

  /** Resolves when the answer is there. After a failure the same value is asked for again. */
  function ask(field: ComponentModel, value: FieldValue): Promise<void> {
    const { id, type } = field
    const known = questions.get(id)
    if (known && isEqual(known.value, value)) return known.answered

    const isAsked = type !== 'DIGIT' || !isUnfinishedNumber(value)
    const asked = { componentId: id, type, value: toAskedValue(field, value), worksheetId }
    const isHeldBy = (row: SubFormRow) =>
      isEqual(toCompared(toAskedValue(field, readValue(row, id))), toCompared(asked.value))
    const isRepeated = siblings.some(isHeldBy)
    const isQuestion = isAsked && !isRepeated && !stored.some(isHeldBy)
    const asking = isQuestion ? isFree(asked) : Promise.resolve(!isRepeated)
    const answered = quietly(asking).then((answer) => {
      question.isTaken = answer === false
      if (answer === undefined && questions.get(id) === question) questions.delete(id)
    })
    const question: Question = shallowReactive({ value, isTaken: false, answered })
    questions.set(id, question)
    return answered
  }

  function isTaken(id: string, value: FieldValue): boolean {
    const known = questions.get(id)
    return known !== undefined && known.isTaken && isEqual(known.value, value)
  }

  return { ask, isTaken }
}

const toCompared = (value: FieldValue) => (typeof value === 'string' ? sameText(value) : value)

const isUnfinishedNumber = (value: FieldValue) => /^-$|-.*-/.test(String(value))

/** Dates with a time are compared as moments, to the minute. Their offset from UTC tells what the clock shows here. */
function toAskedValue(field: ComponentModel, value: FieldValue): FieldValue {
  const isMoment = isType(field, 'DATE') && field.extra.type !== 'DATE'
  const shown = isMoment && parseDateValue(value, coreContext)?.second(0)
  if (!shown) return toSubmitValue(field, value, coreContext)
  return shown.format('YYYY-MM-DDTHH:mm:ss') + dayjs(toMoment(shown, coreContext)).format('Z')
}
