import drawBars from 'jsbarcode'
import { create as createQrCode } from 'qrcode'
import { codeContent, invalidData, leadsToRecord } from '../../src/core/fields/codes.ts'
import { chosenWords, isSelect } from '../../src/core/fields/options.ts'
import type { Component, FieldValue } from '../../src/core/fields/types.ts'
import { formatValueText } from '../../src/core/fields/valueText.ts'

/** A code that scanners read from paper. */
export interface PrintedCode {
  /** What it says, for people. Nobody types the address of a record. */
  text?: string
  /** An SVG file. */
  drawing: Uint8Array
  /** On paper, in points. */
  height: number
}

/** The record that a code stands on. */
export interface CodedRecord {
  id: string
  worksheetId: string
}

/** What a code says, as on the phone; "" when it has nothing to say. `site` is where people reach the record. */
export function readCode(
  field: Component<'DATA_BARCODE'>,
  value: FieldValue,
  coded: Component | undefined,
  { id, worksheetId }: CodedRecord,
  site: string,
): string {
  if (leadsToRecord(field)) {
    const query = new URLSearchParams({ recordId: id, componentId: field.id ?? '', worksheetId })
    return `${site}/m/pages/scan-code/redirect?${query}`
  }
  return coded ? codeContent(field, value, coded, describeContent) : ''
}

const describeContent = (content: FieldValue, shown: Component) =>
  isSelect(shown) ? chosenWords(shown, content).join('、') : formatValueText(shown, content)

/** Undefined when it has nothing to say. */
export function drawCode(field: Component<'DATA_BARCODE'>, text: string): PrintedCode | undefined {
  if (!text) return undefined
  const draw = field.extra?.type === 'BARCODE' ? drawBarcode : drawQrCode
  try {
    return { ...draw(text), text: leadsToRecord(field) ? undefined : text }
  } catch {
    // A long text has no room in a code.
    return { ...draw(invalidData), text: invalidData }
  }
}

/** In modules. Scanners need white around a code. The paper adds to it. */
const [besideBars, aroundSquares] = [10, 2]

function drawBarcode(text: string): PrintedCode {
  const drawn: { encodings?: { data: string }[] } = {}
  drawBars(drawn, text, { format: 'CODE128' })
  const bars = (drawn.encodings ?? []).map(({ data }) => data).join('')
  const width = bars.length + 2 * besideBars
  const height = Math.max(50, Math.round(width / 8))
  const path = Array.from(bars.matchAll(/1+/g), ({ index, 0: { length } }) =>
    drawBox(besideBars + index, 0, length, height),
  )
  return { drawing: writeSvg(width, height, path), height: 50 }
}

function drawQrCode(text: string): PrintedCode {
  const { size, data } = createQrCode(text, { errorCorrectionLevel: 'M' }).modules
  const path = Array.from(data, (isDark, index) =>
    isDark ? drawBox(aroundSquares + (index % size), aroundSquares + Math.floor(index / size), 1, 1) : '',
  )
  const width = size + 2 * aroundSquares
  return { drawing: writeSvg(width, width, path), height: 100 }
}

const drawBox = (x: number, y: number, width: number, height: number) =>
  `M${x} ${y}h${width}v${height}h${-width}z`

/** One unit for each module, so that their edges stay sharp. */
function writeSvg(width: number, height: number, path: string[]): Uint8Array {
  return new TextEncoder().encode(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" shape-rendering="crispEdges">
      <path fill="#fff" d="${drawBox(0, 0, width, height)}" /><path d="${path.join('')}" />
    </svg>`,
  )
}
