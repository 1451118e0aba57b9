import { Editor, Extension, Mark, Node } from '@tiptap/core'
import Image from '@tiptap/extension-image'
import { TableKit } from '@tiptap/extension-table'
import StarterKit from '@tiptap/starter-kit'
import { ref } from 'vue'
import { quietly } from '@/api/client/requestFailure'
import { cleanHtml } from '@/components/basic/signs/cleanHtml'

const styled = [
  'paragraph',
  'heading',
  'listItem',
  'blockquote',
  'tableCell',
  'tableHeader',
  'table',
  'image',
  'bold',
  'italic',
  'underline',
  'strike',
  'link',
]

/** What was aligned or coloured on a computer stays so, though nothing here does that. */
const KeepsStyles = Extension.create({
  name: 'styles',
  addGlobalAttributes: () => [{ types: styled, attributes: { style: { default: null } } }],
})

/** There is always a line to go on in. */
const emptyEnd = /(<p><\/p>)+$/

/** Tags around words that nothing here sets, each as it came. One may stand in another. */
const keepTags = (name: string, tag: string, inclusive: boolean) =>
  Mark.create({
    name,
    inclusive,
    excludes: '',
    addAttributes: () => ({
      tag: { parseHTML: (element) => element.localName },
      attributes: {
        parseHTML: ({ attributes }) =>
          Object.fromEntries([...attributes].map(({ name, value }) => [name, value])),
      },
    }),
    parseHTML: () => [{ tag }],
    renderHTML: ({ mark }) => [mark.attrs.tag, mark.attrs.attributes, 0],
  })

const KeepsTextStyles = keepTags('textStyle', 'span[style], font', true)
/** Whoever goes on after "m²" writes on the line again. */
const KeepsShortTags = keepTags('shortTag', 'sub, sup, mark, small, kbd, q', false)

/** Of a part of a page, only how it is aligned: what else is pasted with it has no place in a field. */
const KeepsAlignedParts = Node.create({
  name: 'alignedPart',
  group: 'block',
  content: 'block+',
  addAttributes: () => ({
    align: {
      parseHTML: ({ style }) => style.textAlign,
      renderHTML: ({ align }) => ({ style: `text-align: ${align}` }),
    },
  }),
  parseHTML: () => [
    {
      tag: 'div',
      // A list's line begins with words. What is pasted comes into a paragraph.
      context: 'doc/|blockquote/|tableCell/|tableHeader/|paragraph/',
      getAttrs: ({ style }) => /center|right|justify/.test(style.textAlign) && null,
    },
  ],
  renderHTML: ({ HTMLAttributes }) => ['div', HTMLAttributes, 0],
})

/** Films and recordings are moved and deleted as a whole. */
const KeepsMedia = Node.create({
  name: 'media',
  group: 'inline',
  inline: true,
  atom: true,
  addAttributes: () => ({ html: { parseHTML: (element) => element.outerHTML } }),
  parseHTML: () => [{ tag: 'video, audio' }],
  renderHTML: ({ node }) =>
    new DOMParser().parseFromString(node.attrs.html, 'text/html').body.firstElementChild!,
})

/** What the page that writes a text is told. */
export interface OpenedText {
  html: string
  isLocked: boolean
  /** Gives the address of a picture that was pasted. */
  storePicture: (picture: File) => Promise<string>
}

export type Writer = ReturnType<typeof createWriter>

/** A rich text in an element, ready to be written in. `changed` comes whenever the text or what is selected has changed. */
export function createWriter(
  element: HTMLElement,
  { html, storePicture }: OpenedText,
  { label, changed }: { label: string; changed: () => void },
) {
  let isTouched = false
  /** Pictures on their way to the platform. */
  const arriving = ref(0)
  const editor = new Editor({
    element,
    content: cleanHtml(html),
    extensions: [
      StarterKit.configure({ link: { openOnClick: false } }),
      Image.configure({ inline: true, allowBase64: true }),
      TableKit,
      KeepsStyles,
      KeepsTextStyles,
      KeepsShortTags,
      KeepsAlignedParts,
      KeepsMedia,
    ],
    editorProps: {
      attributes: { role: 'textbox', 'aria-multiline': 'true', 'aria-label': label },
      handlePaste: (_, { clipboardData }) => pastePictures(clipboardData),
      transformPastedHTML: cleanHtml,
    },
    onUpdate: () => (isTouched = true),
    onTransaction: changed,
  })

  /** Left alone, a browser names them by an address that ends with the page. True when there was nothing else. */
  function pastePictures(pasted: DataTransfer | null): boolean {
    const pictures = [...(pasted?.files ?? [])].filter(({ type }) => type.startsWith('image/'))
    if (!pictures.length || pasted?.getData('text/html')) return false
    for (const picture of pictures) void addPicture(picture)
    return true
  }

  async function addPicture(picture: File) {
    isTouched = true
    arriving.value++
    const src = await quietly(storePicture(picture))
    arriving.value--
    if (src && !editor.isDestroyed) editor.commands.setImage({ src })
  }

  return {
    editor,
    /** As it came, unless somebody has written something. */
    read() {
      if (!isTouched) return html
      return editor.isEmpty ? '' : cleanHtml(editor.getHTML()).replace(emptyEnd, '')
    },
    isTouched: () => isTouched,
    isBusy: () => arriving.value > 0,
    close: () => editor.destroy(),
  }
}
