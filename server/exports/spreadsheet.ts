import writeExcelFile from 'write-excel-file/node'
import type { Column, Row } from './describe.ts'

/** In characters. Office programs refuse a file with a longer one. */
const longestCell = 32_767

/** Records as rows under the names of their fields. */
export async function writeSpreadsheet(columns: Column[], records: Row[]): Promise<Uint8Array<ArrayBuffer>> {
  const rows = records.map((record) =>
    record.map((value, index) =>
      typeof value === 'number'
        ? { value, type: Number, format: columns[index]?.format }
        : { value: shorten(value), type: String, wrap: true },
    ),
  )
  const names = columns.map(({ name }) => ({ value: name, type: String, fontWeight: 'bold' as const }))
  const widths = columns.map(() => ({ width: 20 }))
  const file = writeExcelFile([names, ...rows], { columns: widths, stickyRowsCount: 1 })
  return new Uint8Array(await file.toBuffer())
}

/** Never in the middle of a sign. */
function shorten(text: string): string {
  return text.length > longestCell
    ? `${text.slice(0, longestCell - 1).replace(/[\uD800-\uDBFF]$/, '')}…`
    : text
}
