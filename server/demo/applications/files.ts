/*
 * Creates the demo's attachments in code, as SVG, plain text and a small PDF, and stores them
 * under fixed ids. Those ids are exported so that records can name the files. seedFiles turns each
 * text into bytes just before inserting it.
 */
import type { Platform } from '../../platform.ts'

/**
 * Each colour yields one picture, from parcel-1 to parcel-6, so the list sets their number too.
 */
const colours = ['#FFA238', '#04B378', '#4987F2', '#FA5759', '#7378FF', '#01A4F5']

/** Pictures of parcels, each in another colour. */
export const parcelPictures = colours.map((_, index) => `parcel-${index + 1}`)
export const deliveryNote = 'delivery-note'
export const contract = 'contract'
export const signature = 'signature-1'

/**
 * The two digits added to the colour are its opacity: 22 in hexadecimal is about 13 percent.
 * Colours must therefore have six digits.
 */
const parcel = (colour: string) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 300">
  <rect width="400" height="300" fill="${colour}22"/>
  <path d="M80 110l120-50 120 50v120l-120 50-120-50z" fill="${colour}"/>
  <path d="M80 110l120 50 120-50M200 160v120" fill="none" stroke="#fff" stroke-width="8" stroke-linejoin="round"/>
  <path d="M140 85l120 50v45" fill="none" stroke="#fff" stroke-width="14" opacity=".6"/>
</svg>`

const signed = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 160">
  <path d="M30 110c40-90 70-90 60-20s30 20 50-20 30 50 50 10 40-40 50 0 60 0 120-30" fill="none"
    stroke="#202D40" stroke-width="5" stroke-linecap="round"/>
</svg>`

const note = `Harbour Trading Ltd.
Delivery note

The goods were handed over complete and undamaged.
商品已完整交付。
Barang diterima lengkap.
`

export function seedFiles({ db }: Platform): void {
  const files = [
    ...parcelPictures.map((id, index) => ({
      id,
      name: `${id}.svg`,
      type: 'image/svg+xml',
      text: parcel(colours[index]!),
    })),
    { id: signature, name: 'signature.svg', type: 'image/svg+xml', text: signed },
    { id: deliveryNote, name: 'Delivery note 交货单.txt', type: 'text/plain; charset=utf-8', text: note },
    { id: contract, name: 'Contract 2024.pdf', type: 'application/pdf', text: createPdf('Supply contract') },
  ]
  db.insertAll(
    'attachments',
    files.map(({ text, ...file }) => ({
      ...file,
      functionName: 'WORKSHEET',
      content: new TextEncoder().encode(text),
    })),
  )
}

/** The smallest document of one page with one line. */
function createPdf(line: string): string {
  // The line goes in unescaped, so it must be plain ASCII without brackets or backslashes.
  const text = `BT /F1 28 Tf 72 740 Td (${line}) Tj ET`
  // Objects refer to each other by their position here, counted from 1.
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>',
    `<< /Length ${text.length} >>\nstream\n${text}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
  ]
  let document = '%PDF-1.4\n'
  // The offset is taken before the object is appended; the first one starts at 9, right after the
  // header.
  const places = objects.map((object, index) => {
    const place = String(document.length).padStart(10, '0')
    document += `${index + 1} 0 obj\n${object}\nendobj\n`
    return `${place} 00000 n \n`
  })
  const start = document.length
  // One more than the objects, for the free entry numbered 0 that opens the table.
  const size = objects.length + 1
  return `${document}xref\n0 ${size}\n0000000000 65535 f \n${places.join('')}trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${start}\n%%EOF\n`
}
