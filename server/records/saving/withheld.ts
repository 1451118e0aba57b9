import { mayWriteField } from '../../worksheets/rights.ts'
import type { StoredWorksheet } from '../../worksheets/stored.ts'
import type { RecordDesk } from '../desk.ts'
import { mayLinkBack } from './links.ts'
import { neverSent } from './submitted.ts'

/**
 * The fields of a new record that the platform fills in, as its form has done or would have done: those that its author may not
 * fill in, whatever was sent of them, and those of which nothing was sent, since the form wasn't given all that they follow from.
 */
export function findWithheld(
  desk: RecordDesk,
  worksheet: StoredWorksheet,
  submitted: Record<string, unknown>,
): string[] {
  const rights = desk.catalogue.rightsIn(worksheet)
  return worksheet.components.flatMap((field) => {
    const { id = '', type } = field
    const isTaken =
      Object.hasOwn(submitted, id) &&
      (mayWriteField(rights, id, 'create') || mayLinkBack(desk, worksheet.id, field, submitted[id]))
    return isTaken || neverSent.includes(type) ? [] : id
  })
}
