import writeExcelFile from 'write-excel-file/node'
import type { FieldValue, LinkedRecord } from '../../src/core/fields/types.ts'
import type { RecordDesk } from '../records/desk.ts'
import type { StoredRecord } from '../records/table.ts'
import { createDescriber } from './describe.ts'

/** Records as rows under the names of their fields. Numbers stay numbers, so that one can go on calculating. */
export async function writeSpreadsheet(
  desk: RecordDesk,
  records: readonly StoredRecord[],
): Promise<Uint8Array<ArrayBuffer>> {
  const { fields, read } = createDescriber(desk)
  const rows = records.map((record) => {
    const values = desk.presenter.showAllFields(desk.worksheet, record)
    return fields.map((field) => {
      const value = values[field.id]
      if (typeof value === 'number') return { value, type: Number }
      const text = field.type === 'SUBFORM' ? titlesOf(value) : read(field, values)
      return { value: text, type: String, wrap: true }
    })
  })
  const header = fields.map(({ name }) => ({ value: name, type: String, fontWeight: 'bold' as const }))
  const columns = fields.map(() => ({ width: 20 }))
  const file = writeExcelFile([header, ...rows], { columns, stickyRowsCount: 1 })
  return new Uint8Array(await file.toBuffer())
}

/** One line for each row of a sub-form. */
const titlesOf = (rows: FieldValue) =>
  Array.isArray(rows) ? rows.map((row: LinkedRecord) => row.title).join('\n') : ''
