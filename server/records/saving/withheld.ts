import { findSources } from '../../../src/core/fields/dependencies.ts'
import { mayWriteField } from '../../worksheets/rights.ts'
import type { StoredWorksheet } from '../../worksheets/stored.ts'
import type { RecordDesk } from '../desk.ts'
import { mayLinkBack } from './links.ts'
import { neverSent } from './submitted.ts'

/**
 * The fields of a new record that its author may not fill in. The form has filled them in for them, and so does the platform:
 * what was sent of them isn't read. Where nothing was sent, what is hidden from everybody is among them, and what follows from
 * other fields or is looked up: a form leaves that out when it isn't given all of it.
 */
export function findWithheld(
  desk: RecordDesk,
  worksheet: StoredWorksheet,
  submitted: Record<string, unknown>,
): string[] {
  const rights = desk.catalogue.rightsIn(worksheet)
  return worksheet.components.flatMap((field) => {
    const { id = '', type, readable, defaultValue } = field
    const isWorkedOut = defaultValue?.type === 'DYNAMIC' || findSources(field).length > 0
    const isSent = Object.hasOwn(submitted, id)
    const isOpen = mayWriteField(rights, id, 'create')
      ? isSent || (readable !== false && !isWorkedOut)
      : isSent && mayLinkBack(desk, worksheet.id, field, submitted[id])
    return isOpen || neverSent.includes(type) ? [] : id
  })
}
