import writeExcelFile from 'write-excel-file/node'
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
      return typeof value === 'number'
        ? { value, type: Number }
        : { value: read(field, values), type: String, wrap: true }
    })
  })
  const header = fields.map(({ name }) => ({ value: name, type: String, fontWeight: 'bold' as const }))
  const columns = fields.map(() => ({ width: 20 }))
  const file = writeExcelFile([header, ...rows], { columns, stickyRowsCount: 1 })
  return new Uint8Array(await file.toBuffer())
}
