import {
  Document,
  HeadingLevel,
  Packer,
  Paragraph,
  Table,
  TableCell,
  TableRow,
  TextRun,
  WidthType,
} from 'docx'
import type { PrintedRecord } from './describe.ts'

const fullWidth = { size: 100, type: WidthType.PERCENTAGE }

const cell = (text: string, isBold = false) =>
  new TableCell({
    margins: { top: 80, bottom: 80, left: 120, right: 120 },
    children: text
      .split('\n')
      .map((line) => new Paragraph({ children: [new TextRun({ text: line, bold: isBold })] })),
  })

const table = (rows: TableCell[][]) =>
  new Table({ width: fullWidth, rows: rows.map((children) => new TableRow({ children })) })

/** The same record, to go on writing in. */
export async function writeWord({ title, lines, tables }: PrintedRecord): Promise<Uint8Array<ArrayBuffer>> {
  const heading = (text: string, level: (typeof HeadingLevel)[keyof typeof HeadingLevel]) =>
    new Paragraph({ text, heading: level, spacing: { before: 240, after: 160 } })
  const children = [
    heading(title, HeadingLevel.HEADING_1),
    table(lines.map(({ name, text }) => [cell(name, true), cell(text)])),
    ...tables.flatMap(({ name, columns, rows }) =>
      columns.length
        ? [
            heading(name, HeadingLevel.HEADING_2),
            table([
              columns.map((column) => cell(column, true)),
              ...rows.map((row) => row.map((text) => cell(text))),
            ]),
          ]
        : [],
    ),
  ]
  const document = new Document({ title, sections: [{ children }] })
  return new Uint8Array(await Packer.toBuffer(document))
}
