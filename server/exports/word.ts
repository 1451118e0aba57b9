/*
 * Builds a Word document from a record: the title, a table of names and values, then a heading and
 * a table for each list that has columns. Cells pass through writeCell and writeContent, which
 * turn text, pictures and printed codes into paragraphs. Picture sizes are in pixels here, while
 * the height of a code comes in points and paragraph spacing is in twips.
 */
import {
  Document,
  HeadingLevel,
  ImageRun,
  Packer,
  Paragraph,
  Table,
  TableCell,
  TableRow,
  TextRun,
  WidthType,
} from 'docx'
import type { PrintedCode } from './codes.ts'
import type { Cell, Picture, PrintedRecord } from './describe.ts'
import { fitPicture, openPicture } from './pictures.ts'

const pictureSize = 180
const halfPage = 300
/**
 * There are 96 pixels and 72 points to an inch, so a code 72 points high becomes 96 pixels high.
 */
const pixelsPerPoint = 4 / 3
/** In a pixel. */
const twips = 15

const fullWidth = { size: 100, type: WidthType.PERCENTAGE }

/** In degrees, by how the camera was held. */
const turns: Record<number, number> = { 3: 180, 6: 90, 8: 270 }

/** Writes a printed record as a text document, in which people can go on writing. */
export async function writeWord({ title, lines, tables }: PrintedRecord): Promise<Uint8Array<ArrayBuffer>> {
  const children = [
    heading(title, HeadingLevel.HEADING_1),
    table(lines.map(({ name, cell }) => [writeCell(name, true), writeCell(cell)])),
    ...tables.flatMap(({ name, columns, rows }) =>
      columns.length
        ? [
            heading(name, HeadingLevel.HEADING_2),
            table([
              columns.map((column) => writeCell(column, true)),
              ...rows.map((row) => row.map((cell) => writeCell(cell))),
            ]),
          ]
        : [],
    ),
  ]
  const document = new Document({ title, sections: [{ children }] })
  return new Uint8Array(await Packer.toBuffer(document))
}

function heading(text: string, level: (typeof HeadingLevel)[keyof typeof HeadingLevel]) {
  return new Paragraph({ text, heading: level, spacing: { before: 240, after: 160 } })
}

function table(rows: TableCell[][]) {
  return new Table({ width: fullWidth, rows: rows.map((children) => new TableRow({ children })) })
}

function writeCell(cell: Cell, isBold = false) {
  const children = writeContent(cell, isBold)
  return new TableCell({ margins: { top: 80, bottom: 80, left: 120, right: 120 }, children })
}

function writeContent(cell: Cell, isBold: boolean): Paragraph[] {
  if (typeof cell === 'string') return writeText(cell, isBold)
  if (Array.isArray(cell)) return cell.map((picture) => writePicture(picture))
  // Asked after the check for strings, since "in" throws on a string.
  if (!('parts' in cell)) return writeCode(cell)
  const parts = cell.parts.flatMap((part) =>
    typeof part === 'string' ? writeText(part) : writePicture(part, halfPage, halfPage),
  )
  // A cell without a paragraph can't be opened.
  return parts.length ? parts : writeText('')
}

/**
 * A line break inside a run would not show, so each line gets a paragraph. An empty text still
 * gives one, which a cell needs.
 */
const writeText = (text: string, bold = false) =>
  text.split('\n').map((line) => new Paragraph({ children: [new TextRun({ text: line, bold })] }))

const writeCode = ({ text, drawing, height }: PrintedCode) => [
  writePicture({ name: '', content: drawing }, halfPage, height * pixelsPerPoint),
  ...(text ? writeText(text) : []),
]

/** Office programs don't turn a picture by themselves. The room for its turned corners is left around it. */
function writePicture(picture: Picture, widest = pictureSize, highest = pictureSize) {
  const opened = openPicture(picture)
  // What can't be opened is named instead.
  if (!opened) return new Paragraph(picture.name)
  // This is the size as the reader sees it, already upright.
  const { width, height } = fitPicture(opened, widest, highest)
  const rotation = turns[opened.orientation ?? 1]
  const isOnSide = rotation === 90 || rotation === 270
  // A photo stored as 4000 by 2000 with orientation 6 fits upright as 90 by 180. It is placed as
  // 180 by 90 and turned, so it sticks out by 45 pixels above and below, which makes 675 twips
  // each.
  const around = isOnSide ? (Math.max(0, height - width) / 2) * twips : 0
  // A JPEG file begins with the byte 0xff. Anything else that openPicture returns is a PNG, as
  // drawings have become one by then.
  const run = new ImageRun({
    type: opened.content[0] === 0xff ? 'jpg' : 'png',
    data: opened.content,
    transformation: { width: isOnSide ? height : width, height: isOnSide ? width : height, rotation },
  })
  return new Paragraph({ children: [run], spacing: { before: around, after: around } })
}
