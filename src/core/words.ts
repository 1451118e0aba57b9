import { memoize } from 'es-toolkit'

/** A typed or pasted text, without wide signs and without the invisible ones that phones put around what is copied. */
export const plainSigns = (text: string): string =>
  text
    .normalize('NFKC')
    .replace(/\p{Cf}/gu, '')
    .trim()

/** An address, a code or the number of a document: there is no blank in it. */
export const plainWord = (text: string): string => plainSigns(text).replace(/\s/g, '')

/** Several blanks, or a new line, are shown as one blank. */
const joinBlanks = (text: string) => text.trim().replace(/\s{2,}|[^\S ]/g, ' ')

/**
 * The one comparison of words. Two texts are the same when only their blanks differ, of which phones leave too many behind,
 * or the way in which their accents were composed.
 */
export const sameText = (text: string): string => joinBlanks(text).normalize()

/** Most texts have none of these: neither English nor Chinese letters and signs. */
const specialSigns = /[^\0-\x7f\u3001-\u30ff\u4e00-\u9fff]/g

/** Accents, what Arabic writes above and below its letters, and the invisible signs around what was copied. */
const marks = /[\u0300-\u036f\u064b-\u0655\p{Cf}]/gu

/** A stroke through a letter is no accent of its own, as in "Đặng" and "Łukasz". */
const withoutStroke: Record<string, string> = { đ: 'd', ł: 'l', ø: 'o' }

const plainSign = memoize((sign: string) =>
  '‘’‛ʼ´＇'.includes(sign) ? "'" : (withoutStroke[sign] ?? sign.normalize('NFKD').replace(marks, '')),
)

/** For searches: capitals, accents, curly apostrophes and wide letters and digits don't matter. */
export function foldText(text: string): string {
  return joinBlanks(text)
    .toLowerCase()
    .replace(specialSigns, (sign) => plainSign(sign))
}

const bySound = new Intl.Collator('zh-u-co-pinyin', { numeric: true })

/** The first Chinese sign. Everything that is written in letters comes before it. */
const firstSign = '\u2e80'

/** The order of a list: names in letters first, then Chinese ones by their sound. */
export function compareTexts(one: string, other: string): number {
  const isChinese = one >= firstSign
  return isChinese === other >= firstSign ? bySound.compare(one, other) : isChinese ? 1 : -1
}
