import { sumBy } from 'es-toolkit'
import { LineBreaker } from 'linebreak'
import type { Sign } from './typeface.ts'

/** Breaks a text into lines that are at most `room` wide, and a word only where it is wider than that by itself. */
export function breakLines(text: string, room: number, setSigns: (text: string) => Sign[]): Sign[][] {
  return text.split('\n').flatMap((paragraph) => {
    let line: Sign[] = []
    let free = room
    const lines = [line]

    function beginLine() {
      line = []
      free = room
      lines.push(line)
    }

    for (const { substring: word } of new LineBreaker(paragraph)) {
      if (line.length && widthOf(setSigns(word.trimEnd())) > free) beginLine()
      for (const sign of setSigns(word)) {
        const isBlank = !sign.text.trim()
        if (line.length && sign.width > free && !isBlank) beginLine()
        line.push(sign)
        free -= sign.width
      }
    }
    return lines
  })
}

const widthOf = (signs: Sign[]) => sumBy(signs, ({ width }) => width)
