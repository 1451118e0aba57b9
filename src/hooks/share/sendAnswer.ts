import { quietly } from '@/api/client/requestFailure'
import { PublicWorksheetApi } from '@/api/PublicWorksheetApi'
import type { PublicFormDefinition } from '@/api/types/shares'
import type { PublicFormSubmission } from '@/api/types/worksheets'
import type { FieldValues } from '@/core/fields'
import { systemInformation } from '@/platform'
import { rememberSubmission } from './submissionLimit'

/**
 * Sends what somebody filled in. True when the form has arrived; only then it counts as sent on this phone. After a lost
 * answer it can be sent again with the same `key`, and takes the place of the first one.
 */
export async function sendAnswer(form: PublicFormSubmission, key: string): Promise<boolean> {
  const sending = PublicWorksheetApi.getInstance().submitWorksheetShares(form, key)
  const isSent = (await quietly(sending)) !== undefined
  if (isSent) rememberSubmission(form.shareId)
  return isSent
}

/** Where an answer comes from, for the fields that the form keeps for that. */
export function describeSource(form: PublicFormDefinition, source = ''): FieldValues {
  const { browserName, deviceType, osName } = systemInformation()
  const marks = [
    [form.ipAddressComponentId, form.ipAddress],
    [form.sourceComponentId, source],
    [form.browserComponentId, browserName],
    [form.equipmentComponentId, deviceType],
    [form.systemComponentId, osName],
  ] as const
  return Object.fromEntries(marks.flatMap(([id, value]) => (id ? [[id, value]] : [])))
}
