import type { ActionWriteRule, WorksheetAction } from '../../src/core/actions/index.ts'
import type { RecordDesk } from '../records/desk.ts'
import { findLinked, type StoredRecord } from '../records/table.ts'
import { mayReadField, mayTouch, mayWriteField } from '../worksheets/rights.ts'

/**
 * Whether somebody may save what an action lets them fill in: all that it demands, and something of what it asks for. They
 * save it as themselves, so an action that they may not finish is not for them.
 */
export function canFillIn(desk: RecordDesk, action: WorksheetAction, record: StoredRecord): boolean {
  const { db, catalogue, worksheet, rights } = desk
  const asked = (action.writeComponents ?? []).filter(({ type }) => type !== 'READABLE')
  if (action.clickType !== 'INPUT' || !asked.length) return true

  const { relationComponentId: relationId, writeRelationComponentId: linkedBy } = action
  const behind = (fieldId: string, { components } = worksheet) =>
    catalogue.find(components.find(({ id }) => id === fieldId)?.referenceWorksheetId)
  const related = relationId ? behind(relationId) : worksheet
  const target = linkedBy ? behind(linkedBy, related) : related
  if (!target || !catalogue.opens(target.id)) return false

  const limits = catalogue.rightsIn(target)
  const open = target.components.filter(
    (field) =>
      mayWriteField(limits, field.id ?? '', linkedBy ? 'create' : 'edit') &&
      !catalogue.leadsOutOfSight(field),
  )
  const mayWrite = ({ componentId }: ActionWriteRule) => open.some(({ id }) => id === componentId)
  const isEnough = asked.some(mayWrite) && asked.every((rule) => rule.type !== 'REQUIRED' || mayWrite(rule))
  const mayChange = mayTouch(rights.edit, catalogue.userId, record)

  if (linkedBy) {
    const mayLink = relationId || (mayChange && mayWriteField(rights, linkedBy, 'edit'))
    return Boolean(mayLink) && catalogue.mayAddTo(target) && isEnough
  }
  if (!relationId) return mayChange && isEnough
  // Whoever can't see the link can't tell which record they would fill in.
  if (!mayReadField(rights, relationId)) return false
  const [linked] = findLinked(db, target.id, record.fields[relationId])
  // Where nothing is linked yet, the client says so.
  return isEnough && (linked ? mayTouch(limits.edit, catalogue.userId, linked) : limits.edit !== 'NONE')
}
