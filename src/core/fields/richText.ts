const longestInput = 1000
const lineWidth = 80

/** Comments, tags (the last one may be cut off) and the texts between them. */
const pieces = /<!--.*?(?:-->|$)|<(\/?)([a-z][\w-]*)(?:"[^"]*(?:"|$)|'[^']*(?:'|$)|[^>"'])*(?:>|$)|[^<]+|</gis
const unseen = /<(script|style)\b.*?(?:<\/\1>|$)/gis

const blocks =
  /^(?:address|article|aside|blockquote|div|dl|dd|dt|figure|footer|form|header|hr|li|main|nav|ol|p|pre|section|table|tr|ul)$/
const heading = /^h[1-6]$/
const entities = new Map(Object.entries({ amp: '&', lt: '<', gt: '>', quot: '"', apos: "'", nbsp: ' ' }))

/** The words of a rich text, without pictures and the targets of links. Only the beginning of a long text is read. */
export function htmlToText(html: string): string {
  const lines = ['']
  const lists: { numbered: boolean; items: number }[] = []
  let bullet = ''
  let capitals = 0

  function write(text: string) {
    const line = lines.pop()!
    const words = !line || line.endsWith(' ') ? text.trimStart() : text
    lines.push(line || !words ? line + words : bullet + words)
    if (words) bullet = ''
  }

  function startLine() {
    if (lines.at(-1)!.trim()) lines.push('')
  }

  function startItem() {
    const list = lists.at(-1)
    if (list) list.items++
    bullet = list?.numbered ? ` ${list.items}. ` : ' * '
  }

  for (const [piece, slash, name] of html.slice(0, longestInput).replace(unseen, '').matchAll(pieces)) {
    const tag = name?.toLowerCase()
    const opens = !slash
    if (!tag) {
      const text = piece.startsWith('<!--') ? '' : decodeEntities(piece.replace(/[ \t\r\n\f]+/g, ' '))
      write(capitals ? text.toUpperCase() : text)
      continue
    }
    if (blocks.test(tag) || heading.test(tag)) startLine()
    if (heading.test(tag) || tag === 'th') capitals = Math.max(0, capitals + (opens ? 1 : -1))
    if (tag === 'br') lines.push('')
    if (tag === 'td' || tag === 'th') write(' ')
    if (tag === 'li' && opens) startItem()
    if (tag === 'ul' || tag === 'ol') {
      if (opens) lists.push({ numbered: tag === 'ol', items: 0 })
      else lists.pop()
    }
  }
  return lines.flatMap(wrap).join('\n').trimEnd()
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
