import { existsSync, readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import { memoize } from 'es-toolkit'
import Pdf from 'pdfkit'
import type { PrintedRecord } from './describe.ts'

const fontFolder = dirname(createRequire(import.meta.url).resolve('@fontsource/noto-sans-sc/unicode.json'))
const fontFile = (part: string) => join(fontFolder, `files/noto-sans-sc-${part}-400-normal.woff`)

/** Latin and what most Chinese is written with. The others stand in many small files, found by their characters. */
const mainPart = 'chinese-simplified'

const readRanges = memoize(() => {
  const parts: Record<string, string> = JSON.parse(readFileSync(join(fontFolder, 'unicode.json'), 'utf8'))
  return Object.entries(parts).map(([part, ranges]) => ({
    part: part.replace(/[[\]]/g, ''),
    ranges: ranges.split(',').map((range) => {
      const [from = '', to = from] = range.replace('U+', '').split('-')
      return [Number.parseInt(from, 16), Number.parseInt(to, 16)] as const
    }),
  }))
})

const margin = 48
const [dark, grey, line] = ['#202D40', '#616773', '#DCE0E6']

/** A record on paper, in whatever script it is written. */
export function writePdf({ title, lines, tables }: PrintedRecord): Promise<Uint8Array<ArrayBuffer>> {
  const document = new Pdf({ size: 'A4', margin, info: { Title: title } })
  const width = document.page.width - 2 * margin
  const pieces: Uint8Array[] = []
  const written = new Promise<Uint8Array<ArrayBuffer>>((resolve) => {
    document.on('data', (piece: Uint8Array) => pieces.push(piece))
    document.on('end', () => resolve(new Uint8Array(Buffer.concat(pieces))))
  })

  /** The parts of a text that one font file can write. Signs that none has, such as emojis, are left out. */
  function runsOf(text: string): { part: string; text: string }[] {
    const runs: { part: string; text: string }[] = []
    for (const sign of text) {
      const part = partFor(sign)
      if (!part) continue
      if (runs.at(-1)?.part === part) runs.at(-1)!.text += sign
      else runs.push({ part, text: sign })
    }
    return runs
  }

  function partFor(sign: string): string | undefined {
    const code = sign.codePointAt(0)!
    const has = (part: string) => hasGlyph(document.font(fontFile(part)), code)
    if (has(mainPart)) return mainPart
    return readRanges().find(
      ({ part, ranges }) =>
        part !== mainPart &&
        ranges.some(([from, to]) => from <= code && code <= to) &&
        existsSync(fontFile(part)) &&
        has(part),
    )?.part
  }

  function write(text: string, size: number, color: string, x = margin, room = width) {
    document.fontSize(size).fillColor(color)
    // Chinese fonts give the curly apostrophe the width of a whole sign.
    for (const line of text.replace(/(?<=\p{Script=Latin})’/gu, "'").split('\n')) {
      const runs = runsOf(line || ' ')
      runs.forEach((run, index) => {
        const options = { width: room, continued: index < runs.length - 1 }
        document.font(fontFile(run.part))
        if (index) document.text(run.text, options)
        else document.text(run.text, x, document.y, options)
      })
    }
  }

  /** Cells side by side. A row that no longer fits begins a new page. */
  function writeRow(cells: string[], color: string, shares: number[]) {
    const gap = 10
    const widths = shares.map((share) => share * width - gap)
    const height = Math.max(
      ...cells.map((cell, index) =>
        document
          .font(fontFile(mainPart))
          .fontSize(10)
          .heightOfString(cell || ' ', { width: widths[index] }),
      ),
    )
    if (document.y + height > document.page.height - margin) document.addPage()
    const top = document.y
    let [x, bottom] = [margin, top]
    cells.forEach((cell, index) => {
      document.y = top
      write(cell, 10, index === 0 && cells.length === 2 ? grey : color, x, widths[index])
      x += widths[index]! + gap
      bottom = Math.max(bottom, document.y)
    })
    document.y = bottom + 5
    document
      .moveTo(margin, document.y)
      .lineTo(margin + width, document.y)
      .lineWidth(0.5)
      .stroke(line)
    document.y += 6
  }

  write(title, 18, dark)
  document.moveDown(0.8)
  for (const { name, text } of lines) writeRow([name, text], dark, [0.3, 0.7])
  for (const { name, columns, rows } of tables) {
    document.moveDown(1)
    write(name, 12, dark)
    document.moveDown(0.4)
    const shares = columns.map(() => 1 / columns.length)
    if (columns.length)
      for (const [index, row] of [columns, ...rows].entries()) writeRow(row, index ? dark : grey, shares)
  }
  document.end()
  return written
}

/** The library's types don't name the font that it has opened. */
function hasGlyph(document: PDFKit.PDFDocument, code: number): boolean {
  const opened = document as unknown as { _font: { font: { hasGlyphForCodePoint(code: number): boolean } } }
  return opened._font.font.hasGlyphForCodePoint(code)
}
