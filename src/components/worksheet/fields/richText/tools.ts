/*
 * Describes the editor's buttons as plain data, in the order of the list. Each entry pairs a label
 * key and a picture with a step for a Tiptap command chain, and those that toggle a format also
 * name it in `active`.
 */
import type { ChainedCommands } from '@tiptap/core'
import type { TextKey } from '@/locales'

/** A button over the keyboard. */
export interface Tool {
  name: string
  label: TextKey
  /** The lines of its picture, on 24 by 24 units. */
  lines: string
  /**
   * Only adds a step and gives the chain back. Nothing happens to the text until the caller ends
   * the chain with its own `run()`.
   */
  run: (chain: ChainedCommands) => ChainedCommands
  /** Whether the text at the cursor has it already. */
  active?: [name: string, attributes?: object]
}

export const tools: Tool[] = [
  {
    name: 'bold',
    label: 'uniApp.richText.bold',
    lines: 'M7 5h6a3.5 3.5 0 0 1 0 7H7zm0 7h7a3.5 3.5 0 0 1 0 7H7z',
    run: (chain) => chain.toggleBold(),
    active: ['bold'],
  },
  {
    name: 'italic',
    label: 'uniApp.richText.italic',
    lines: 'M10 5h8M6 19h8M14 5l-4 14',
    run: (chain) => chain.toggleItalic(),
    active: ['italic'],
  },
  {
    name: 'underline',
    label: 'uniApp.richText.underline',
    lines: 'M7 4v7a5 5 0 0 0 10 0V4M5 20h14',
    run: (chain) => chain.toggleUnderline(),
    active: ['underline'],
  },
  {
    name: 'heading',
    label: 'uniApp.richText.heading',
    lines: 'M6 5v14M18 5v14M6 12h12',
    // A heading of another level becomes level 3 first; pressed on level 3, it turns back into a
    // paragraph.
    run: (chain) => chain.toggleHeading({ level: 3 }),
    active: ['heading'],
  },
  {
    name: 'bulletList',
    label: 'uniApp.richText.bulletList',
    lines: 'M9 6h11M9 12h11M9 18h11M4 6h.01M4 12h.01M4 18h.01',
    run: (chain) => chain.toggleBulletList(),
    active: ['bulletList'],
  },
  {
    name: 'orderedList',
    label: 'uniApp.richText.orderedList',
    lines: 'M10 6h10M10 12h10M10 18h10M4 4.5 5.5 4v5M4 15h2.5L4 19.5h2.7',
    // Inside a bullet list this changes the kind of list instead of nesting a new one.
    run: (chain) => chain.toggleOrderedList(),
    active: ['orderedList'],
  },
  {
    name: 'blockquote',
    label: 'uniApp.richText.quote',
    lines: 'M5 5v14M10 8h10M10 12h10M10 16h6',
    run: (chain) => chain.toggleBlockquote(),
    active: ['blockquote'],
  },
  {
    name: 'undo',
    label: 'uniApp.richText.undo',
    lines: 'M8 5 4 9l4 4M4 9h10a5 5 0 0 1 0 10h-4',
    // A step back is no state of the text, so there is no `active`.
    run: (chain) => chain.undo(),
  },
  {
    name: 'redo',
    label: 'uniApp.richText.redo',
    lines: 'm16 5 4 4-4 4M20 9H10a5 5 0 0 0 0 10h4',
    run: (chain) => chain.redo(),
  },
]
