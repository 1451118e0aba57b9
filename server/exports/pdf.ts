/*
 * Lays a record out on A4 pages and resolves to the bytes of the finished PDF. The content of a
 * cell is first cut into strips, whose heights are known before anything is drawn; writeRow then
 * sets the strips of a row's cells side by side and turns pages between them. The nested functions
 * share the document and y, the height at which the next row begins, so rows have to be written in
 * reading order. The bytes come from the document's stream, which ends after document.end().
 */
import { chunk } from 'es-toolkit'
import Pdf from 'pdfkit'
import type { PrintedCode } from './codes.ts'
import type { Cell, Picture, PrintedRecord } from './describe.ts'
import { breakLines } from './lines.ts'
import { fitPicture, openPicture, type OpenedPicture } from './pictures.ts'
import { ascent, createTypeface, joinSigns, mainFont } from './typeface.ts'

/** A line of text or a row of pictures. Pages end between them. */
interface Strip {
  /**
   * In points, with the blank below a picture. The caller moves on by this much, whatever draw
   * does.
   */
  height: number
  draw(x: number, top: number): void
}

interface Style {
  size: number
  color: string
}

const margin = 48
const gap = 10
const space: Strip = { height: gap / 2, draw() {} }
const pictureSize = 110

const [dark, grey, rule] = ['#202D40', '#616773', '#DCE0E6']
const heading: Style = { size: 18, color: dark }
const subheading: Style = { size: 12, color: dark }
const label: Style = { size: 10, color: grey }
const body: Style = { size: 10, color: dark }

/** A record on paper, in whatever script it is written. */
export function writePdf({ title, lines, tables }: PrintedRecord): Promise<Uint8Array<ArrayBuffer>> {
  const document = new Pdf({ size: 'A4', margin, info: { Title: title } })
  const setSigns = createTypeface(document)
  const width = document.page.width - 2 * margin
  // A4 is about 595 by 842 points, so width is about 499 and end about 794.
  const end = document.page.height - margin
  let y = margin

  const pieces: Uint8Array[] = []
  // Joined into an array with a buffer of its own, as the type asks for: a Buffer can be a view of
  // a larger one.
  const written = new Promise<Uint8Array<ArrayBuffer>>((resolve) => {
    document.on('data', (piece: Uint8Array) => pieces.push(piece))
    document.on('end', () => resolve(new Uint8Array(Buffer.concat(pieces))))
  })

  writeRow([title], [heading], [1])
  y += 12
  for (const { name, cell } of lines) {
    writeRow([name, cell], [label, body], [0.3, 0.7])
    drawRule()
  }
  for (const { name, columns, rows } of tables) {
    // Without columns there is nothing to share the width, and the name is left out as well.
    if (!columns.length) continue
    // The name of a table never ends a page.
    if (y + 100 > end) turnPage()
    else y += 16
    writeRow([name], [subheading], [1])
    y += 6
    const shares = columns.map(() => 1 / columns.length)
    // The column names go first, as row 0 in the label style. They aren't repeated after a page
    // turn.
    for (const [index, row] of [columns, ...rows].entries()) {
      writeRow(
        row,
        columns.map(() => (index ? body : label)),
        shares,
      )
      drawRule()
    }
  }
  document.end()
  return written

  /** Cells side by side. A row that doesn't fit begins a new page, and one that fits on none goes on over several. */
  function writeRow(cells: Cell[], styles: Style[], shares: number[]) {
    // The gap stays free at the right of each column: a share of 0.3 is about 150 points wide and
    // leaves 140 for content.
    const columns = cells.map((cell, index) => layOut(cell, styles[index]!, shares[index]! * width - gap))
    const height = Math.max(...columns.map((strips) => strips.reduce((sum, strip) => sum + strip.height, 0)))
    // With y at 700, a row of 120 points moves to a new page. One of 800 wouldn't fit there
    // either, so it begins right here.
    if (y + height > end && height < end - margin) turnPage()
    // Each round takes from every cell the strips that still fit on this page. It relies on no
    // strip being higher than an empty page, or it would not end.
    for (;;) {
      // Kept apart from y, which moves down while the cells are drawn: they all begin at the same
      // height.
      const top = y
      let x = margin
      for (const [index, strips] of columns.entries()) {
        let at = top
        while (strips[0] && at + strips[0].height <= end) {
          const strip = strips.shift()!
          strip.draw(x, at)
          at += strip.height
        }
        y = Math.max(y, at)
        x += shares[index]! * width
      }
      if (columns.every((strips) => !strips.length)) return
      turnPage()
    }
  }

  function turnPage() {
    document.addPage()
    y = margin
  }

  function drawRule() {
    y += 5
    document
      .moveTo(margin, y)
      .lineTo(margin + width, y)
      .lineWidth(0.5)
      .stroke(rule)
    y += 6
  }

  function layOut(cell: Cell, style: Style, room: number): Strip[] {
    if (typeof cell === 'string') return layOutText(cell, style, room)
    if ('parts' in cell) {
      // A picture among text may be as high as the room is wide, which puts exactly one in a row.
      return cell.parts.flatMap((part) =>
        typeof part === 'string'
          ? layOutText(part, style, room)
          : [space, ...layOutPictures([part], style, room, room)],
      )
    }
    return Array.isArray(cell) ? layOutPictures(cell, style, room) : layOutCode(cell, style, room)
  }

  function layOutText(text: string, { size, color }: Style, room: number): Strip[] {
    const height = document.font(mainFont, size).currentLineHeight(true)
    // Signs are measured in a font size of 1, so the room is divided by the size: 140 points at
    // size 10 become 14.
    return breakLines(text, room / size, setSigns).map((signs) => ({
      height,
      draw(x, top) {
        // Set again here, because other cells have been laid out since and have changed the
        // document's font and size.
        document.fontSize(size).fillColor(color)
        for (const run of joinSigns(signs)) {
          // Runs in different fonts share one baseline, 11.6 points below the top at size 10.
          const foot = top + ascent * size
          document.font(run.font).text(run.text, x, foot, { lineBreak: false, baseline: 'alphabetic' })
          // Measured in the font and size just set, so this has to follow the drawing of the run.
          x += document.widthOfString(run.text)
        }
      },
    }))
  }

  /** What can't be drawn is named. */
  function layOutPictures(pictures: Picture[], style: Style, room: number, highest = pictureSize): Strip[] {
    const opened = pictures.map((picture) => openPicture(picture) ?? picture.name)
    const named = opened.filter((picture) => typeof picture === 'string')
    const drawn = opened.filter((picture) => typeof picture !== 'string')
    // A room of 340 points takes three pictures of 110, each in a slot of about 113. A narrow
    // column still takes one.
    const inRow = Math.max(1, Math.floor(room / highest))
    const rows = chunk(drawn, inRow).map((row) => layOutRow(row, room / inRow, highest))
    return [...rows, ...named.flatMap((name) => layOutText(name, style, room))]
  }

  function layOutCode({ text, drawing, height }: PrintedCode, style: Style, room: number): Strip[] {
    // If the drawing can't be opened, the text stands alone.
    const code = openPicture({ name: '', content: drawing })
    return [
      ...(code ? [layOutRow([code], room, height)] : []),
      ...(text ? layOutText(text, style, room) : []),
    ]
  }

  function layOutRow(pictures: OpenedPicture[], room: number, highest: number): Strip {
    const sizes = pictures.map((picture) => fitPicture(picture, room - gap, highest))
    return {
      height: Math.max(...sizes.map(({ height }) => height)) + gap / 2,
      draw(x, top) {
        for (const [index, { content }] of pictures.entries()) {
          document.image(Buffer.from(content), x + index * room, top, sizes[index])
        }
      },
    }
  }
}
