import { isEqual } from 'es-toolkit'
import { shallowReactive } from 'vue'
import type { ComponentModel, FieldValue } from '@/core/fields'

interface Question {
  value: FieldValue
  isTaken: boolean
  answered: Promise<void>
}

/** Whether no other record holds the value. */
export type AskIfFree = (field: ComponentModel, value: FieldValue) => Promise<boolean>

/** Remembers for each field what was asked last. An answer belongs to its value: it says nothing about a later one. */
export function createUniqueCheck(askIfFree: AskIfFree) {
  const questions = shallowReactive(new Map<string, Question>())

  /** Resolves when the answer is there. After a failure the same value is asked for again. */
  function ask(field: ComponentModel, value: FieldValue): Promise<void> {
    const { id } = field
    const known = questions.get(id)
    if (known && isEqual(known.value, value)) return known.answered

    const answered = askIfFree(field, value).then(
      (isFree) => void (question.isTaken = !isFree),
      () => void (questions.get(id) === question && questions.delete(id)),
    )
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
