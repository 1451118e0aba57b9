import { isPlainObject } from 'es-toolkit'
import { quietly } from '@/api/client/requestFailure'
import type { FieldValues } from '@/core/fields'
import { useDefinitions } from '../worksheet/definitions'

/**
 * Words that were typed into a drop-down are options once they are saved. Several open pages may show them, also as part of
 * another worksheet. Gives what is to be called with the values that the server took, before anybody shows its answer.
 */
export function useNewOptions() {
  const { renewAll } = useDefinitions()
  return async (sent: FieldValues) => {
    if (bringsOptions(sent)) await quietly(renewAll())
  }
}

const bringsOptions = (values: FieldValues): boolean =>
  Object.values(values)
    .flat()
    .some((entry) => isPlainObject(entry) && ('defaultFlag' in entry || bringsOptions(entry)))
