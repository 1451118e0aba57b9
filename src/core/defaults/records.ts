import { generateKey } from '../fields/keys.ts'
import type { LinkedRecord, SubFormRow } from '../fields/types.ts'
import type { DefaultValueSource } from './source.ts'

/** The most records that a default value takes over. */
export const mostRecords = 200

export async function findRecordsByRowIds(
  source: DefaultValueSource,
  worksheetId: string,
  ids: string[],
  keyComponentId: 'rowId' | '_id',
): Promise<LinkedRecord[]> {
  if (!ids.length) return []
  const value = { type: 'STATIC' as const, value: ids.map((text) => ({ text })) }
  const condition = { spliceType: 'AND', filterType: 'CONTAIN', componentType: 'REFERENCE_RECORD' } as const
  const conditions = [{ ...condition, componentId: keyComponentId, value }]
  return (await source.findRecords(worksheetId, conditions, mostRecords)) ?? []
}

/** A link that the record doesn't have yet. */
export function toNewLink(record: LinkedRecord): LinkedRecord {
  return { ...record, ...record.fields, operateType: 'CREATE' }
}

/** A row that the server doesn't know yet. */
export function toNewRow(values: object, key = generateKey()): SubFormRow {
  const id = `T_${key}`
  return { ...values, id, recordId: id, rowId: id, operateType: 'CREATE' }
}
