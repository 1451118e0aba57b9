import writeExcelFile from 'write-excel-file/node'
import type { Row } from './describe.ts'

/** In characters. Office programs refuse a file with a longer one. */
const longestCell = 32_767

/** Records as rows under the names of their fields. */
export async function writeSpreadsheet(header: string[], records: Row[]): Promise<Uint8Array<ArrayBuffer>> {
  const rows = records.map((record) =>
    record.map((value) =>
      typeof value === 'number'
        ? { value, type: Number }
        : { value: shorten(value), type: String, wrap: true },
    ),
  )
  const names = header.map((value) => ({ value, type: String, fontWeight: 'bold' as const }))
  const columns = header.map(() => ({ width: 20 }))
  const file = writeExcelFile([names, ...rows], { columns, stickyRowsCount: 1 })
  return new Uint8Array(await file.toBuffer())
}

/** Never in the middle of a sign. */
function shorten(text: string): string {
  return text.length > longestCell
    ? `${text.slice(0, longestCell - 1).replace(/[\uD800-\uDBFF]$/, '')}…`
    : text
}
