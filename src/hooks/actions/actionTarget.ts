import { isProcessOff, type WorksheetAction } from '@/core/actions'
import type { Component } from '@/core/fields'
import { linksOf } from '../form/savedRows'
import { findLimits } from '../form/fieldPermissions'
import type { FormStore } from '../form/formStore'
import { t } from '@/locales'
import { phrase } from '@/utils/phrase'

/** The record that an action lets the user fill in; a new one has no id yet. */
export interface ActionTarget {
  worksheetId: string
  recordId?: string
  /** The field of the shown record that will link the new one. */
  linkedBy?: string
}

type ShownRecord = Pick<FormStore, 'fields' | 'savedValues' | 'worksheetId' | 'recordId'>

/** The shown record, the first one that a field of it links, or a new one in either's place. */
export function findTarget(
  { relationComponentId, writeRelationComponentId: writtenId }: WorksheetAction,
  { fields, savedValues, worksheetId, recordId }: ShownRecord,
): ActionTarget | undefined {
  const relation = fields.find(({ id }) => id === relationComponentId)
  if (!writtenId && !relationComponentId) return { worksheetId, recordId }
  if (!writtenId) {
    const [link] = linksOf(savedValues[relationComponentId!])
    return relation?.referenceWorksheetId && link?.id
      ? { worksheetId: relation.referenceWorksheetId, recordId: link.id }
      : undefined
  }
  const columns = (
    relationComponentId ? relation?.referenceWorksheetComponents : fields
  ) as readonly Component[]
  const written = columns?.find(({ id }) => id === writtenId)?.referenceWorksheetId
  return written ? { worksheetId: written, linkedBy: relationComponentId ? undefined : writtenId } : undefined
}

/** Why an action can't be begun on the shown record; "" when it can. */
export function describeObstacle(action: WorksheetAction, form: FormStore): string {
  const { fields, savedValues, worksheet } = form
  const { relationComponentId, writeRelationComponentId } = action
  const field = fields.find(({ id }) => id === (relationComponentId || writeRelationComponentId))
  if (!field || (relationComponentId && writeRelationComponentId)) return ''
  const name = `“${field.name}”`
  const isLinked = linksOf(savedValues[field.id]).length > 0
  if (relationComponentId) {
    if (isLinked) return ''
    // A link that is kept back from the user looks empty, too.
    const isKeptBack = findLimits(worksheet.worksheetPermission, form).get(field.id)?.readFlag === false
    return isKeptBack ? t('codeMessage.accessDenied') : phrase(name, t('uniApp.specifiedContent.checkTip1'))
  }
  const isFull = isLinked && field.referenceRecordType !== 'MULTIPLE'
  return isFull ? phrase(name, t('uniApp.specifiedContent.checkTip2')) : ''
}

/** "Send quote，Operation Success！" */
export function describeOutcome(action: WorksheetAction, outcome: string): string {
  return isProcessOff(action)
    ? t('e.customAction.specifiedContent.processIsNotEnabled')
    : `${action.name}，${outcome}！`
}
