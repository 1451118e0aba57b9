import { escape } from 'es-toolkit'
import { onThread } from '../base/threads.ts'

const limits = { milliseconds: 20_000, megabytes: 512, atOnce: 2 }
const module = new URL('./pdf.ts', import.meta.url)

const describePages = onThread<typeof import('./pdf.ts').describePages>(module, 'describePages', limits)
export const drawPage = onThread<typeof import('./pdf.ts').drawPage>(module, 'drawPage', limits)

/**
 * A page that shows a PDF file on any phone: their browsers draw only its first page inside another, or none. The pictures are
 * asked for when they are scrolled to, under the page's own address and their number.
 */
export async function pdfPreview(file: Uint8Array, title: string): Promise<string> {
  const pages = await describePages(file)
  const pictures = pages.map(
    ({ width, height, text }, number) =>
      `<img src="pdf/${number}" width="${width}" height="${height}" alt="${escape(text)}" loading="lazy">`,
  )
  return `<!doctype html>
<html>
  <head>
    <meta charset="utf-8">
    <meta name="viewport" content="width=device-width">
    <title>${escape(title)}</title>
    <style>
      body { margin: 0; background: #858d99 }
      img { display: block; width: 100%; height: auto; margin-bottom: 8px; background: #fff }
    </style>
  </head>
  <body>${pictures.join('')}</body>
</html>`
}
