import { difference } from 'es-toolkit'
import type { Component, ComponentType, FieldValue } from '../../../src/core/fields/types.ts'
import { findMembership } from '../../access/memberships.ts'
import { Refusal } from '../../base/refusal.ts'
import type { RecordDesk } from '../desk.ts'
import { openTable } from '../table.ts'

type IsThere = (desk: RecordDesk, id: string, field: Component) => boolean

const isFileThere: IsThere = ({ db }, id) => db.count('SELECT id FROM attachments WHERE id = ?', [id]) > 0

const isThereByType: Partial<Record<ComponentType, IsThere>> = {
  MEMBER: ({ db, organizationId }, id) => findMembership(db, id, organizationId) !== undefined,
  DEPARTMENT: ({ presenter }, id) => presenter.directory.findDepartment(id) !== undefined,
  IMAGE: isFileThere,
  FILE: isFileThere,
  SIGNATURE: isFileThere,
  REFERENCE_RECORD: ({ db }, rowId, { referenceWorksheetId = '' }) =>
    openTable(db, referenceWorksheetId).byRowId.has(rowId),
}

/** Refuses what has gone since somebody chose it, or never was there. What the record has named before may stay. */
export function demandPresence(
  desk: RecordDesk,
  field: Component,
  value: FieldValue,
  before: FieldValue,
): void {
  const isThere = isThereByType[field.type]
  if (!isThere) return
  const chosen = difference((value ?? []) as string[], (before ?? []) as string[])
  if (chosen.every((id) => isThere(desk, id, field) || isDefault(field, id))) return
  throw new Refusal(400, 'notThere', { field: field.id, fieldName: field.name })
}

/** What a form fills in by itself was chosen earlier, and its user may not even see it. */
function isDefault({ defaultValue }: Component, id: string): boolean {
  const { type, value } = defaultValue ?? {}
  return type === 'DYNAMIC' || (value ?? []).some(({ fields }) => fields?.targetId === id)
}
