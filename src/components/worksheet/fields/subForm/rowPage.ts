import type { SubFormRow } from '@/core/fields'
import type { RuleEffects } from '@/core/rules'
import type { RecordAccess } from '@/hooks/access/recordAccess'
import type { MainRecord } from '@/hooks/form/formSetup'
import { openPage, pageAddress } from '@/platform'
import type { FormSurroundings } from '../editor'

/** What the page of a row is told. It sends the row back by "someEvent", a deleted one with that `operateType`. */
export interface OpenedRow {
  updateRowData: SubFormRow
  /** The table doesn't have it yet. */
  isAdded: boolean
  mayEdit: boolean
  mayDelete: boolean
  /** The only fields to show; empty for all. */
  referenceShowComponentIds: readonly string[]
  /** What the rules of the main record say about the row's fields. */
  childPermission: Record<string, RuleEffects>
  main: MainRecord
  /** The record's own access, where it was opened by a link or a task. */
  access?: RecordAccess
}

/** Opens a row on a page of its own, above the record. */
export function openRowPage(
  worksheet: { id?: string; applicationId?: string },
  { worksheetId }: FormSurroundings,
  row: OpenedRow,
) {
  const { id, applicationId } = worksheet
  const place = { appId: applicationId, worksheetId: id, belongsToWorksheetId: worksheetId }
  const page = openPage(
    pageAddress('/pages/worksheets/worksheet-form/subForm', { ...place, type: 'SUBFORM' }),
  )
  page.emit('acceptDataFromOpenerPage', row)
  return page
}
