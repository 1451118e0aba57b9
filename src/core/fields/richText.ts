const longestInput = 1000
const lineWidth = 80

/** Comments, tags (the last one may be cut off) and the texts between them. */
const pieces = /<!--.*?(?:-->|$)|<(\/?)([a-z][\w-]*)(?:"[^"]*(?:"|$)|'[^']*(?:'|$)|[^>"'])*(?:>|$)|[^<]+|</gis
/** A picture that is part of the text is longer than all its words. */
const embedded = /"data:[^"]*/g
const unseen = /<(script|style)\b.*?(?:<\/\1>|$)/gis

const blocks =
  /^(?:address|article|aside|blockquote|div|dl|dd|dt|figure|footer|form|header|hr|li|main|nav|ol|p|pre|section|table|tr|ul)$/
const heading = /^h[1-6]$/
/** "10³" isn't 103. */
const raisedDigits = '⁰¹²³⁴⁵⁶⁷⁸⁹'
const entities = new Map(Object.entries({ amp: '&', lt: '<', gt: '>', quot: '"', apos: "'", nbsp: ' ' }))

/** A rich text on few lines, with its headings in capitals. Only the beginning of a long text is read. */
export const htmlToText = (html: string) =>
  readLines(html.replace(embedded, '"').slice(0, longestInput), (text) => text.toUpperCase())
    .flatMap(wrap)
    .join('\n')
    .trimEnd()

/** A picture, film or recording in a rich text. */
export interface RichTextFile {
  address: string
  /** What its writer says it shows. */
  name: string
}

/** All words of a rich text as they were written, with a line for each paragraph, and the files between them. */
export function readRichText(html: string): (string | RichTextFile)[] {
  const files: RichTextFile[] = []
  const mark = '\uFFFC'
  const lines = readLines(html.replaceAll(mark, ''), undefined, (tag) => {
    files.push({ address: readAttribute(tag, 'src'), name: readAttribute(tag, 'alt') })
    return mark
  })
  const texts = lines.map((line) => line.trimEnd()).join('\n')
  return texts
    .split(mark)
    .flatMap((text, index) => [files[index - 1] ?? [], text.replace(/^\n+|\n+$/g, '')].flat())
    .filter((part) => part !== '')
}

function readAttribute(tag: string, name: string): string {
  const [, quoted, single, bare] =
    new RegExp(`\\s${name}\\s*=\\s*(?:"([^"]*)|'([^']*)|([^\\s>]+))`, 'i').exec(tag) ?? []
  return decodeEntities(quoted ?? single ?? bare ?? '')
}

/** The words, without the targets of links. What is no text is left out, unless `writeFile` has a word for it. */
function readLines(
  html: string,
  writeHeading = (text: string) => text,
  writeFile?: (tag: string) => string,
): string[] {
  /** Each in pieces: a text of megabytes may be a single line. */
  const lines: string[][] = [[]]
  const lists: { numbered: boolean; items: number }[] = []
  let bullet = ''
  let headings = 0
  let isRaised = false

  function write(text: string) {
    const line = lines.at(-1)!
    const end = line.at(-1)
    const words = !end || end.endsWith(' ') ? text.trimStart() : text
    if (!words) return
    line.push(end ? words : bullet + words)
    bullet = ''
  }

  function startLine() {
    if (lines.at(-1)!.length) lines.push([])
  }

  function startItem() {
    const list = lists.at(-1)
    if (list) list.items++
    bullet = list?.numbered ? ` ${list.items}. ` : ' * '
  }

  for (const [piece, slash, name] of html.replace(unseen, '').matchAll(pieces)) {
    const tag = name?.toLowerCase()
    const opens = !slash
    if (!tag) {
      const text = piece.startsWith('<!--') ? '' : decodeEntities(piece.replace(/[ \t\r\n\f]+/g, ' '))
      const written = isRaised ? text.replace(/\d/g, (digit) => raisedDigits[Number(digit)]!) : text
      write(headings ? writeHeading(written) : written)
      continue
    }
    if (blocks.test(tag) || heading.test(tag)) startLine()
    if (heading.test(tag) || tag === 'th') headings = Math.max(0, headings + (opens ? 1 : -1))
    if (tag === 'sup') isRaised = opens
    if (tag === 'br') lines.push([])
    if (/^(img|video|audio)$/.test(tag) && opens && writeFile) lines.push([writeFile(piece)], [])
    if (tag === 'td' || tag === 'th') write(' ')
    if (tag === 'li' && opens) startItem()
    if (tag === 'ul' || tag === 'ol') {
      if (opens) lists.push({ numbered: tag === 'ol', items: 0 })
      else lists.pop()
    }
  }
  return lines.map((line) => line.join(''))
}

function decodeEntities(text: string) {
  return text.replace(/&(?:#(\d+)|#x([\da-f]+)|(\w+));/gi, (entity, decimal, hexadecimal, name) => {
    if (name) return entities.get(name) ?? entity
    const code = decimal ? Number(decimal) : parseInt(hexadecimal, 16)
    return code <= 0x10ffff ? String.fromCodePoint(code) : entity
  })
}

/** Breaks a line between words; a longer word keeps its line. */
function wrap(line: string) {
  const wrapped = ['']
  for (const word of line.trimEnd().replace(/(\S) /g, '$1\n').split('\n')) {
    const current = wrapped.at(-1)!
    if (current && current.length + 1 + word.length > lineWidth) wrapped.push(word)
    else wrapped[wrapped.length - 1] = current ? `${current} ${word}` : word
  }
  return wrapped
}
