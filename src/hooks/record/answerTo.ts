import type { FieldValues } from '@/core/fields'
import { isRefusal } from '../common/createOnce'
import type { FormStore } from '../form/formStore'

/** What the server says to the fields that a form has sent. Where no answer comes, the form knows that they may be there. */
export async function answerTo<Answer>(
  form: Pick<FormStore, 'sending' | 'missAnswer'>,
  sent: FieldValues,
  request: Promise<Answer>,
): Promise<Answer> {
  form.sending = sent
  try {
    return await request
  } catch (error) {
    if (!isRefusal(error)) form.missAnswer(sent)
    throw error
  } finally {
    form.sending = undefined
  }
}
