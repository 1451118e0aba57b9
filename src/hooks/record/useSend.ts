import { isPlainObject, pick } from 'es-toolkit'
import { quietly } from '@/api/client/requestFailure'
import type { FieldValues } from '@/core/fields'
import { isRefusal } from '../common/createOnce'
import type { FormStore } from '../form/formStore'
import { useDefinitions } from '../worksheet/definitions'

/** The way from a form to the server. What a `request` has sent counts as there until the server refuses it. */
export function useSend() {
  const { renewAll } = useDefinitions()

  return async <Answer>(form: FormStore, request: (fields: FieldValues) => Promise<Answer>) => {
    // Only these: rows that weren't changed here may arrive before the answer.
    const changed = pick(form.values, [...form.changedIds])
    const fields = form.getSubmitValues()
    const takeBack = form.markSent(fields)
    const answer = await request(fields).catch((error) => {
      if (isRefusal(error)) takeBack()
      throw error
    })
    // Several open pages may show these, also as part of another worksheet. They need them before anybody shows the answer.
    if (bringsOptions(fields)) await quietly(renewAll())
    if (form.state === 'edit') form.acceptSaved(changed)
    return answer
  }
}

/** Words that were typed into a drop-down are options once they are saved. */
const bringsOptions = (values: FieldValues): boolean =>
  Object.values(values)
    .flat()
    .some((entry) => isPlainObject(entry) && ('defaultFlag' in entry || bringsOptions(entry)))
