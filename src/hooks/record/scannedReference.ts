import { quietly, RequestFailure } from '@/api/client/requestFailure'
import type { ComponentModel, LinkedRecord } from '@/core/fields'
import { t } from '@/locales'
import { toast } from '@/platform'
import { getQueryParam, isUrl } from '@/utils/addresses'
import type { RecordAccess } from '../access/recordAccess'

interface ScanPlace {
  access: Pick<RecordAccess, 'findRecord' | 'findLinkedRecords'>
  /** The worksheet of the field. */
  worksheetId: string
  /** What the field links already. */
  current: readonly LinkedRecord[]
}

/**
 * What a reference field links after a code was scanned for it. Undefined when that changes nothing: the user has been told
 * why.
 */
export async function resolveScannedReference(
  field: ComponentModel,
  text: string,
  place: ScanPlace,
): Promise<LinkedRecord[] | undefined> {
  const found = await quietly(findScanned(field, text, place))
  if (!found) return undefined
  // Others may have been linked meanwhile.
  const { current } = place
  const added = found.find(({ id }) => current.every((record) => record.id !== id))
  if (added) return field.referenceRecordType === 'MULTIPLE' ? [...current, added] : [added]
  toast(t(found.length ? 'uniApp.worksheetForm.cannotBeRepeated' : 'uniApp.invalidURL'))
  return undefined
}

/** Our own codes name their record. Any other text is looked for where the field says. */
async function findScanned(
  field: ComponentModel,
  text: string,
  { access, worksheetId }: ScanPlace,
): Promise<LinkedRecord[]> {
  const { referenceWorksheetId = '', scanInputComponentIds } = field
  const searched = scanInputComponentIds?.[0]
  const recordId = readRecordCode(text) ?? (searched === 'rowId' ? text : undefined)
  const findCandidates = (conditions: object[]) =>
    access.findLinkedRecords(worksheetId, field.id, {
      page: 1,
      size: 1000,
      filters: JSON.stringify(conditions),
      relatedRecordFlag: false,
      permissionFlag: true,
    })
  if (recordId === '') return []
  if (recordId) {
    const named = await findNamed(access, referenceWorksheetId, recordId)
    if (named) return [named]
    // A task's form may let its handler link records that their role doesn't open.
    const { records } = await findCandidates([])
    return records.filter(({ id, rowId }) => [id, rowId].includes(recordId)) as LinkedRecord[]
  }
  if (!searched) return []

  const value = { type: 'STATIC', value: [{ text }] }
  const condition = { componentId: searched, filterType: 'CONTAIN', spliceType: 'AND', value }
  const { records } = await findCandidates([condition])
  // "HT-10" also stands in "HT-100", which is another one's code.
  const exact = records.filter(({ fields }) => String(fields?.[searched]) === text)
  return (exact.length ? exact : records) as LinkedRecord[]
}

/** What a platform says of a record that was deleted, or that somebody may not open. */
const hidden = [403, 404]

async function findNamed(access: ScanPlace['access'], worksheetId: string, recordId: string) {
  try {
    return (await access.findRecord(worksheetId, recordId, undefined, { ownWords: hidden })) as LinkedRecord
  } catch (error) {
    if (error instanceof RequestFailure && hidden.includes(error.status)) return undefined
    throw error
  }
}

/** The record that one of our codes names: "id-" and the id, or a link to it. Undefined for any other text. */
export function readRecordCode(text: string): string | undefined {
  if (text.includes('/scan-code/redirect')) return getQueryParam(text, 'recordId') ?? ''
  if (isUrl(text)) return getQueryParam(text, 'recordId') || undefined
  return /^id-(.+)$/.exec(text)?.[1]
}
