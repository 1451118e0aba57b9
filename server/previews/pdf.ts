/*
 * Reads the size and text of PDF pages, and draws single pages as PNG pictures. Both exported
 * functions hand their work to one helper, which opens the document and closes it again. Their
 * results hold plain values and bytes, so nothing depends on the closed document.
 */
import { PDFiumLibrary, type PDFiumDocument } from '@hyzyla/pdfium'
import { writePng } from './png.ts'

export interface PdfPage {
  width: number
  height: number
  text: string
}

/**
 * One promise for the whole module, so calls share a single start of the library.
 */
const library = PDFiumLibrary.init()

/** In pixels. Sharp on a phone, where a page is as wide as the screen. */
const drawnWidth = 1240

export function describePages(file: Uint8Array): Promise<PdfPage[]> {
  return read(file, (document) =>
    Array.from(document.pages(), (page) => ({ ...sizeOf(page), text: page.getText() })),
  )
}

/** A page as a picture. They are counted from 0. */
export function drawPage(file: Uint8Array, number: number): Promise<Uint8Array> {
  return read(file, async (document) => {
    const page = document.getPage(number)
    const { width, height } = sizeOf(page)
    // The height keeps the page's proportions: 595 by 842 becomes 1240 by 1755.
    const picture = await page.render({
      width: drawnWidth,
      height: Math.round((drawnWidth * height) / width),
      renderFormFields: true,
    })
    return writePng(picture.width, picture.height, picture.data)
  })
}

function sizeOf(page: ReturnType<PDFiumDocument['getPage']>) {
  const { originalWidth: width, originalHeight: height } = page.getOriginalSize()
  return { width, height }
}

async function read<Result>(file: Uint8Array, use: (document: PDFiumDocument) => Result | Promise<Result>) {
  const document = await (await library).loadDocument(file)
  try {
    // Awaited here, because a bare return would destroy the document while a page is still being
    // drawn.
    return await use(document)
  } finally {
    document.destroy()
  }
}
