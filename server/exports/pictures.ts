import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { initWasm, Resvg } from '@resvg/resvg-wasm'
import Pdf from 'pdfkit'
import type { Picture } from './describe.ts'

/** A picture that can be printed: a JPEG or PNG file. */
export interface OpenedPicture {
  content: Uint8Array
  /** In pixels, as stored. */
  width: number
  height: number
  /** How the camera was held, from 1, upright, to 8. From 5 on, width and height are the other way round. */
  orientation?: number
}

/** Drawings become pictures of at least this many pixels on their longer side. */
const drawingSize = 1000

await initWasm(readFile(createRequire(import.meta.url).resolve('@resvg/resvg-wasm/index_bg.wasm')))

/** Undefined for a broken picture, and for one of another kind than JPEG, PNG and SVG. */
export function openPicture({ content }: Picture): OpenedPicture | undefined {
  try {
    const bitmap = isDrawing(content) ? draw(content) : content
    const document = new Pdf({ autoFirstPage: false }) as unknown as PictureReader
    const opened = document.openImage(bitmap)
    // Only now is it read as a whole.
    opened.embed(document)
    const { width, height, orientation } = opened
    return { content: bitmap, width, height, orientation }
  } catch {
    return undefined
  }
}

/** The library's types leave out how it opens pictures. */
interface PictureReader {
  openImage(content: Uint8Array): OpenedPicture & { embed(document: PictureReader): void }
}

const isDrawing = (content: Uint8Array) => /^\s*</.test(new TextDecoder().decode(content.subarray(0, 100)))

function draw(content: Uint8Array): Uint8Array {
  const { width, height } = new Resvg(content)
  const zoom = drawingSize / Math.max(width, height)
  // A whole number keeps the bars of a code apart.
  const fitTo = { mode: 'zoom', value: zoom > 1 ? Math.ceil(zoom) : zoom } as const
  return new Resvg(content, { fitTo }).render().asPng()
}

/** The size at which a picture fits, upright. A small one isn't enlarged. */
export function fitPicture({ width, height, orientation = 1 }: OpenedPicture, room: number, highest: number) {
  const [across, down] = orientation > 4 ? [height, width] : [width, height]
  const scale = Math.min(1, room / across, highest / down)
  return { width: across * scale, height: down * scale }
}
