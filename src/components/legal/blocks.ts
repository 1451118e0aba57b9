/** What a line is, by the mark that it begins with. Lines without one are paragraphs. */
const kinds = {
  '#': 'title',
  '##': 'heading',
  '!': 'notice',
  '-': 'item',
  '@': 'date',
  '': 'paragraph',
} as const

export interface Block {
  kind: (typeof kinds)[keyof typeof kinds]
  text: string
}

/** Takes a text apart into its lines, and fills places such as "{email}". */
export function readBlocks(text: string, values: Readonly<Record<string, string>>): Block[] {
  return text
    .trim()
    .split('\n')
    .map((line) => {
      const [, mark = '', words = ''] = /^(?:(##?|[!@-]) )?(.*)$/.exec(line)!
      return {
        kind: kinds[mark as keyof typeof kinds],
        text: words.replace(/\{(\w+)\}/g, (_, name: string) => values[name] ?? ''),
      }
    })
}
