import { kitColorTable } from '@/theme/theme'

/** Grounds on which white letters are easy to read. */
const grounds = ['#2C6BED', '#0B7F6B', '#8A4FD3', '#C2410C', '#B4308B', '#0E7490', '#4D7C0F', '#5B5BD6']

/** Each name always has the same colour. */
export function colorOfName(name: string): string {
  let sum = 0
  for (const character of name) sum = (sum * 31 + character.codePointAt(0)!) >>> 0
  return grounds[sum % grounds.length]!
}

/** Black or white, whichever is easier to read on a colour given as "#rrggbb", "#rgb" or by name. */
export function textOn(color: string): '#000000' | '#ffffff' {
  return luminance(channels(color)) > 0.18 ? '#000000' : '#ffffff'
}

/** The colour, darkened as far as white text on it needs. */
export function groundForWhite(color: string): string {
  const parts = channels(color)
  const brightest = 1.05 / 4.5 - 0.05
  const share = Math.min(1, brightest / luminance(parts)) ** (1 / 2.2)
  return `rgb(${parts.map((part) => Math.floor(part * share * 255)).join(' ')})`
}

/** Red, green and blue, from 0 to 1. */
function channels(color: string): number[] {
  const hex = (kitColorTable[color] ?? color).replace(/^#(.)(.)(.)$/, '#$1$1$2$2$3$3')
  return [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16) / 255 || 0)
}

function luminance(parts: number[]): number {
  const [red = 0, green = 0, blue = 0] = parts.map((part) =>
    part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4,
  )
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}
