import type { FieldValues } from '@/core/fields'
import { isRefusal } from '../common/createOnce'
import type { FormStore } from '../form/formStore'

/** What the server says to the fields that a form has sent. Where no answer comes, the form knows that they may be there. */
export function answerTo<Answer>(
  { missAnswer }: Pick<FormStore, 'missAnswer'>,
  sent: FieldValues,
  request: Promise<Answer>,
): Promise<Answer> {
  return request.catch((error) => {
    if (!isRefusal(error)) missAnswer(sent)
    throw error
  })
}
