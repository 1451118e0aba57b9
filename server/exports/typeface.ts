import { existsSync, readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import { memoize } from 'es-toolkit'

/** What the reader sees as one sign, with the font file that has it. */
export interface Sign {
  text: string
  font: string
  /** In a font size of 1. */
  width: number
}

const { resolve } = createRequire(import.meta.url)
const fontFolder = dirname(resolve('@fontsource/noto-sans-sc/unicode.json'))
const fontFile = (part: string) => join(fontFolder, `files/noto-sans-sc-${part}-400-normal.woff`)

/** Latin and what most Chinese is written with. The others stand in many small files, found by their characters. */
export const mainFont = fontFile('chinese-simplified')

/** From the top of its lines to where the letters stand, in a font size of 1. */
export const ascent = 1.16

const readRanges = memoize(() => {
  const parts: Record<string, string> = JSON.parse(readFileSync(join(fontFolder, 'unicode.json'), 'utf8'))
  return Object.entries(parts).map(([part, ranges]) => ({
    font: fontFile(part.replace(/[[\]]/g, '')),
    ranges: ranges.split(',').map((range) => {
      const [from = '', to = from] = range.replace('U+', '').split('-')
      return [Number.parseInt(from, 16), Number.parseInt(to, 16)] as const
    }),
  }))
})

/** For what isn't written in Chinese texts: the letters of other languages, "m⁵", "☑" and emojis. */
const otherFonts = [
  resolve('@fontsource/dejavu-sans/files/dejavu-sans-latin-400-normal.woff'),
  resolve('@fontsource/noto-emoji/files/noto-emoji-emoji-400-normal.woff'),
]

/** Stands for a sign that no font file has. */
const box = '□'

/** An accent belongs to its letter, a skin tone to its emoji. */
const wholeSigns = /.(?:\p{M}|\p{Emoji_Modifier}|\u200D.)*/gsu

/** Sets texts in whatever script they are written. */
export function createTypeface(document: PDFKit.PDFDocument) {
  const setSign = memoize((written: string): Sign => {
    const text = written.normalize('NFC').replace(/\p{Default_Ignorable_Code_Point}/gu, '')
    const font = findFont(text)
    if (!font) {
      // "㎢" can also be written "km2".
      const plain = text.normalize('NFKC')
      return setSign(plain === text ? box : plain)
    }
    return { text, font, width: document.font(font, 1).widthOfString(text) }
  })

  function findFont(text: string): string | undefined {
    const codes = Array.from(text, (letter) => letter.codePointAt(0)!)
    const has = (font: string) => codes.every((code) => hasGlyph(document.font(font), code))
    if (has(mainFont)) return mainFont
    const [first = 0] = codes
    const part = readRanges().find(
      ({ font, ranges }) =>
        ranges.some(([from, to]) => from <= first && first <= to) && existsSync(font) && has(font),
    )
    return part?.font ?? otherFonts.find(has)
  }

  return (text: string) => {
    // Chinese fonts give the curly apostrophe the width of a whole sign.
    const plain = text.replace(/(?<=\p{Script=Latin})’/gu, "'").replaceAll('\t', ' ')
    return (plain.match(wholeSigns) ?? []).map((sign) => setSign(sign))
  }
}

interface Run {
  text: string
  font: string
}

/** The parts of a line that one font file can write, as they stand from left to right. */
export function joinSigns(signs: Sign[]): Run[] {
  const runs: Run[] = []
  for (const { font, text } of signs) {
    if (runs.at(-1)?.font === font) runs.at(-1)!.text += text
    else runs.push({ font, text })
  }
  return turnRightToLeft(runs)
}

const rightToLeft = /\p{Script=Arabic}|\p{Script=Hebrew}/u
/** Blanks and numbers between such words go with them. */
const goesWithOthers = /^\P{L}*$/u

/** The letters of an Arabic word are turned by the font, the words of a phrase here: the first one stands on the right. */
function turnRightToLeft(runs: Run[]): Run[] {
  const start = runs.findIndex(({ text }) => rightToLeft.test(text))
  if (start < 0) return runs
  const next = runs.findIndex(
    ({ text }, at) => at > start && !rightToLeft.test(text) && !goesWithOthers.test(text),
  )
  const rest = next < 0 ? runs.length : next
  const end = runs.findLastIndex(({ text }, at) => at < rest && rightToLeft.test(text)) + 1
  return [...runs.slice(0, start), ...runs.slice(start, end).reverse(), ...turnRightToLeft(runs.slice(end))]
}

/** The library's types don't name the font that it has opened. */
function hasGlyph(document: PDFKit.PDFDocument, code: number): boolean {
  const opened = document as unknown as { _font: { font: { hasGlyphForCodePoint(code: number): boolean } } }
  return opened._font.font.hasGlyphForCodePoint(code)
}
