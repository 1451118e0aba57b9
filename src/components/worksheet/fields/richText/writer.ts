import { Editor, Extension, Mark } from '@tiptap/core'
import Image from '@tiptap/extension-image'
import { TableKit } from '@tiptap/extension-table'
import StarterKit from '@tiptap/starter-kit'
import { cleanHtml } from '@/components/basic/signs/cleanHtml'

const blocks = [
  'paragraph',
  'heading',
  'listItem',
  'blockquote',
  'tableCell',
  'tableHeader',
  'table',
  'image',
]

/** What was aligned or coloured on a computer stays so, though nothing here does that. */
const KeepsBlockStyles = Extension.create({
  name: 'blockStyles',
  addGlobalAttributes: () => [{ types: blocks, attributes: { style: { default: null } } }],
})

/** There is always a line to go on in. */
const emptyEnd = /(<p><\/p>)+$/

const KeepsTextStyles = Mark.create({
  name: 'textStyle',
  addAttributes: () => ({ style: { default: null } }),
  parseHTML: () => [{ tag: 'span[style]' }],
  renderHTML: ({ HTMLAttributes }) => ['span', HTMLAttributes, 0],
})

export type Writer = ReturnType<typeof createWriter>

/** A rich text in an element, ready to be written in. `changed` comes whenever the text or what is selected has changed. */
export function createWriter(
  element: HTMLElement,
  html: string,
  { label, changed }: { label: string; changed: () => void },
) {
  let isTouched = false
  const editor = new Editor({
    element,
    content: cleanHtml(html),
    extensions: [
      StarterKit.configure({ link: { openOnClick: false } }),
      Image.configure({ inline: true }),
      TableKit,
      KeepsBlockStyles,
      KeepsTextStyles,
    ],
    editorProps: { attributes: { role: 'textbox', 'aria-multiline': 'true', 'aria-label': label } },
    onUpdate: () => (isTouched = true),
    onTransaction: changed,
  })

  return {
    editor,
    /** As it came, unless somebody has written something. */
    read() {
      if (!isTouched) return html
      return editor.isEmpty ? '' : cleanHtml(editor.getHTML()).replace(emptyEnd, '')
    },
    isTouched: () => isTouched,
    close: () => editor.destroy(),
  }
}
