import { Editor, Extension, Mark, Node, type Attribute } from '@tiptap/core'
import Image from '@tiptap/extension-image'
import { Table, TableKit } from '@tiptap/extension-table'
import StarterKit from '@tiptap/starter-kit'
import { ref } from 'vue'
import { quietly } from '@/api/client/requestFailure'
import { cleanHtml, cleanOwnText } from '@/components/basic/signs/cleanHtml'

const readAttributes = ({ attributes }: Element) =>
  Object.fromEntries([...attributes].map(({ name, value }) => [name, value]))

const looks: Attribute = {
  default: {},
  parseHTML: readAttributes,
  renderHTML: (attributes) => attributes.looks,
}

/** What was aligned, coloured, framed or ticked on a computer stays so, though nothing here does that. */
const KeepsLooks = Extension.create({
  name: 'looks',
  addGlobalAttributes: () => [
    // The line after a ticked one isn't ticked yet. What comes first counts.
    { types: ['listItem'], attributes: { looks: { ...looks, keepOnSplit: false } } },
    { types: '*', attributes: { looks } },
  ],
})

/** Columns stay as wide as they were made. */
const KeepsColumns = Table.extend({
  addAttributes: () => ({
    columns: {
      default: [],
      rendered: false,
      parseHTML: (table) => [...table.querySelectorAll(':scope > colgroup > col')].map(readAttributes),
    },
  }),
  renderHTML: ({ node, HTMLAttributes }) => [
    'table',
    HTMLAttributes,
    ['colgroup', ...node.attrs.columns.map((column: object) => ['col', column])],
    ['tbody', 0],
  ],
  addNodeView: () => null,
})

/** There is always a line to go on in. */
const emptyEnd = /(<p><\/p>)+$/

/** Tags around words that nothing here sets, each as it came. One may stand in another. */
const keepTags = (name: string, tag: string, inclusive: boolean) =>
  Mark.create({
    name,
    inclusive,
    excludes: '',
    addAttributes: () => ({ tag: { parseHTML: (element) => element.localName } }),
    parseHTML: () => [{ tag }],
    renderHTML: ({ mark }) => [mark.attrs.tag, mark.attrs.looks, 0],
  })

const KeepsTextStyles = keepTags('textStyle', 'span[style], span[class], font', true)
/** What is typed after "m²" stands on the line again. */
const KeepsShortTags = keepTags('shortTag', 'sub, sup, mark, small, kbd, q', false)

/** Of a part of a page, only how it is aligned: what else is pasted with it has no place in a field. */
const KeepsAlignedParts = Node.create({
  name: 'alignedPart',
  group: 'block',
  content: 'block+',
  addAttributes: () => ({
    align: { parseHTML: ({ style }) => style.textAlign },
  }),
  parseHTML: () => [
    {
      tag: 'div',
      // A list's line begins with words. What is pasted comes into a paragraph.
      context: 'doc/|blockquote/|tableCell/|tableHeader/|paragraph/',
      getAttrs: ({ style }) => /center|right|justify/.test(style.textAlign) && null,
    },
  ],
  renderHTML: ({ node }) => ['div', { style: `text-align: ${node.attrs.align}` }, 0],
})

const drawMedia = (html: string) =>
  new DOMParser().parseFromString(html, 'text/html').body.firstElementChild as HTMLElement

/** Films, recordings and pages from elsewhere are moved and deleted as a whole. */
const KeepsMedia = Node.create({
  name: 'media',
  group: 'inline',
  inline: true,
  atom: true,
  addAttributes: () => ({ html: { parseHTML: (element) => element.outerHTML } }),
  parseHTML: () => [{ tag: 'video, audio, iframe' }],
  renderHTML: ({ node }) => drawMedia(node.attrs.html),
  /** No page from elsewhere runs beside what is being written: in its place stands what it is called. */
  addNodeView:
    () =>
    ({ node }) => {
      const media = drawMedia(node.attrs.html)
      if (!(media instanceof HTMLIFrameElement)) return { dom: media }
      const dom = media.ownerDocument.createElement('span')
      dom.className = 'elsewhere'
      dom.textContent = media.title || media.src
      return { dom }
    },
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
    content: cleanOwnText(html),
    extensions: [
      StarterKit.configure({ link: { openOnClick: false } }),
      Image.configure({ inline: true, allowBase64: true }),
      TableKit.configure({ table: false }),
      KeepsColumns,
      KeepsLooks,
      KeepsTextStyles,
      KeepsShortTags,
      KeepsAlignedParts,
      KeepsMedia,
    ],
    editorProps: {
      attributes: { role: 'textbox', 'aria-multiline': 'true', 'aria-label': label },
      handlePaste: (_, { clipboardData }) => pastePictures(clipboardData),
      // What was cut out here comes back whole.
      transformPastedHTML: (pasted) =>
        pasted.includes('data-pm-slice') ? cleanOwnText(pasted) : cleanHtml(pasted),
    },
    // A line after a table is added by itself.
    onUpdate: ({ transaction }) => (isTouched ||= transaction.docChanged),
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
      return editor.isEmpty ? '' : cleanOwnText(editor.getHTML()).replace(emptyEnd, '')
    },
    isTouched: () => isTouched,
    isBusy: () => arriving.value > 0,
    close: () => editor.destroy(),
  }
}
