/*
 * Checks exports and prints from the outside: the tests change demo records over the API, ask for
 * a file, fetch it by its address and look at what is inside. Office files are unzipped and
 * searched as XML, while a PDF is drawn as a picture and its codes are scanned. The address of a
 * print comes with the answer, that of a sheet from the link in the newest message. The last two
 * tests call the line breaker and the typeface directly, without a server.
 */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { inflateRawSync } from 'node:zlib'
import Pdf from 'pdfkit'
import { beforeEach, expect, it } from 'vitest'
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import { seedDemo } from '../demo/seed.ts'
import type { Platform } from '../platform.ts'
import { drawPage } from '../previews/pdf.ts'
import { writePng } from '../previews/png.ts'
import { startDemo } from '../testClient.ts'
import { breakLines } from './lines.ts'
import { createTypeface, joinSigns } from './typeface.ts'

const base = '/worksheet/api/v1/t/worksheets'

let demo: ReturnType<typeof startDemo>
let grace: Awaited<ReturnType<typeof demo.signIn>>
// Tests overwrite records and one even deletes a membership, so each begins with a demo and a
// sign-in of its own.
beforeEach(async () => {
  demo = startDemo()
  grace = await demo.signIn('grace', 'harbour')
})

/** The parts of an office file by their names. */
async function unpack(address: string): Promise<Record<string, string>> {
  const file = Buffer.from(await (await demo.app.request(address)).arrayBuffer())
  const parts: Record<string, string> = {}
  // A ZIP file ends with a directory of its parts, and each entry there begins with this
  // signature. Reading the directory is surer than walking the parts, since a part's own header
  // may leave out its size.
  let entry = file.indexOf('PK\u0001\u0002', 0, 'latin1')
  while (entry >= 0 && file.readUInt32LE(entry) === 0x02014b50) {
    // From the directory entry: the packed size, then the lengths of the name, the extra field and
    // the comment, which together tell where the next entry begins.
    const [size, nameLength, extraLength, noteLength] = [
      file.readUInt32LE(entry + 20),
      ...[28, 30, 32].map((place) => file.readUInt16LE(entry + place)),
    ] as [number, number, number, number]
    const name = file.toString('utf8', entry + 46, entry + 46 + nameLength)
    const start = file.readUInt32LE(entry + 42)
    // The part's own header has 30 fixed bytes and then a name and an extra field. Their lengths
    // are read again from that header, because its extra field may differ in length from the one
    // in the directory.
    const content = start + 30 + file.readUInt16LE(start + 26) + file.readUInt16LE(start + 28)
    const packed = file.subarray(content, content + size)
    // Method 0 means that the part is stored as it is. Anything else is taken for raw deflate, so
    // another packing method would fail here.
    parts[name] = (file.readUInt16LE(entry + 10) ? inflateRawSync(packed) : packed).toString()
    // An entry has 46 fixed bytes before its three parts of varying length. After the last one the
    // signature no longer matches and the loop ends.
    entry += 46 + nameLength + extraLength + noteLength
  }
  return parts
}

it('an exported order lists its goods, and keeps to what the format takes', async () => {
  // Holds a control character, which XML doesn't allow, and more signs than a cell of a sheet can
  // take.
  const address = `Pier\u0007 ${'7'.repeat(40_000)}`
  await grace(`PUT ${base}/orders/records/orders-1`, { fields: { 'orders-address': address } })
  // The answer is the workbook itself and not JSON, so what the client makes of it is ignored. The
  // file is fetched through the message instead.
  await grace(`POST ${base}/orders/records/export`, { recordIds: ['orders-1'] }).catch(() => {})
  const [message] = (await grace('GET /tenant/api/v1/t/messages')).body.data.records
  const parts = await unpack(/href="([^"]+)"/.exec(message.detail)![1]!)
  const texts = Object.values(parts).flatMap((xml) =>
    Array.from(xml.matchAll(/<t[^>]*>([^<]*)</g), ([, text]) => text!),
  )
  expect(texts.join()).toContain(
    'Product | Price | Quantity | Discount | Amount\nSun hat 🌞 | HK$ 75.00 | 1 | 5% | HK$ 71.25\n',
  )
  // The most signs that Excel takes in one cell. Finding the text by `Pier 777` also shows that
  // the control character is gone.
  expect(texts.find((text) => text.startsWith('Pier 777'))).toHaveLength(32_767)
  // Its total is a number that reads as on the phone.
  expect(parts['xl/worksheets/sheet1.xml']).toContain('<v>7445.81</v>')
  // The format has one part for positive and one for negative numbers. Its quotation marks are
  // escaped because it stands in an XML attribute.
  expect(parts['xl/styles.xml']).toContain('"&quot;HK$ &quot;#,##0.00;&quot;HK$ &quot;-#,##0.00"')
})

it('files from another organization are found without going over to it, by those who belong to it', async () => {
  let data: Platform['db']
  // Keeps hold of the database while the demo is filled, as the test has to take away a membership
  // behind the API's back.
  const seed = (platform: Platform) => {
    seedDemo(platform)
    data = platform.db
  }
  demo = startDemo({ seed })
  const [inHarbour, inBakery] = await Promise.all(
    ['harbour', 'bakery'].map((team) => demo.signIn('grace', team)),
  )
  // What the same person sees in the message centre while signed in to the other organization.
  const ownEvents = async () =>
    (await inBakery!('GET /tenant/api/v1/t/messages')).body.data.records.map(
      ({ event }: { event: string }) => event,
    )
  await inHarbour!(`POST ${base}/orders/records/export`, { recordIds: ['orders-1'] }).catch(() => {})
  expect(await ownEvents()).toContain('RECORD_EXPORT')
  data!.run(`DELETE FROM memberships WHERE userId = 'grace' AND organizationId = 'harbour'`)
  expect(await ownEvents()).not.toContain('RECORD_EXPORT')
})

it('a print shows pictures, signatures and all the user’s own words, and names what it can’t draw', async () => {
  // Says that it is a PNG but holds plain text, so it can't be drawn and has to appear by its
  // name.
  const broken = await demo.upload('grace', new File(['no picture'], 'broken.png', { type: 'image/png' }))
  const fields = {
    'visits-photos': ['parcel-1', broken],
    'visits-signature': 'signature-1',
    'visits-result': ['other:A long chat'],
    'visits-agreed': `<h2>Until May</h2><p>${'one more tin, '.repeat(100)}and that’s all</p>`,
    'visits-place': { title: 'Their stall', address: '', x: 114.1, y: 22.3 },
  }
  await grace(`PUT ${base}/visits/records/visits-1`, { fields: { ...fields, 'visits-report': 'bell\u0007' } })
  const options = { printType: ['WORD'] }
  const { body } = await grace(`POST ${base}/visits/records/visits-1/print`, { templateId: options })
  const parts = await unpack(body.data[0].url.original)
  // One for `parcel-1` and one for the signature. The broken upload must not leave a picture in
  // the file.
  expect(Object.keys(parts).filter((name) => /media\/.*png$/.test(name))).toHaveLength(2)
  // With the `s` flag the dots run across line breaks, so this checks the order of the values as
  // well as their presence.
  expect(parts['word/document.xml']).toMatch(
    />A long chat<.*>bell<.*>Until May<.*and that’s all<.*>Their stall<.*>broken\.png</s,
  )
})

it('a print shows the pictures in a rich text, and names those that lie elsewhere', async () => {
  const picture = `data:image/png;base64,${Buffer.from(writePng(1, 1, new Uint8Array(4))).toString('base64')}`
  // One picture of each origin: stored on the platform, embedded in the text, and lying on another
  // site. The first two must be drawn, and the third must stand there as its address.
  const agreed = `<p>Before<img src="/files/parcel-1">after<img src="${picture}"></p><img src="https://b.example/c.png">`
  await grace(`PUT ${base}/visits/records/visits-1`, { fields: { 'visits-agreed': agreed } })
  const options = { templateId: { printType: ['WORD'] } }
  const { body } = await grace(`POST ${base}/visits/records/visits-1/print`, options)
  const parts = await unpack(body.data[0].url.original)
  expect(parts['word/document.xml']).toMatch(
    />Before<.*<pic:pic .*>after<.*<pic:pic .*>https:\/\/b\.example\/c\.png</s,
  )
})

it('a collaborator’s print has no line for a link to a worksheet that they don’t see', async () => {
  const options = { templateId: { printType: ['WORD'] } }
  // Prints the same record for different people, so that only their rights can make the
  // difference.
  const print = async (person: string) => {
    const call = await demo.signIn(person, 'harbour')
    const { body } = await call(`POST ${base}/inquiries/records/inquiries-1/print`, options)
    return (await unpack(body.data[0].url.original))['word/document.xml']
  }
  expect(await print('grace')).toContain('>Customer<')
  expect(await print('oscar')).not.toContain('>Customer<')
})

it('what the rules hide in a record’s form stands neither on paper nor in a sheet', async () => {
  const read = async (delivery: string) => {
    // The address is sent along both times. With `pickUp` it is therefore the rules that keep it
    // out, not a missing value.
    const fields = { 'orders-delivery': [delivery], 'orders-address': 'Pier 7' }
    await grace(`PUT ${base}/orders/records/orders-1`, { fields })
    const options = { templateId: { printType: ['WORD'] } }
    const print = await grace(`POST ${base}/orders/records/orders-1/print`, options)
    await grace(`POST ${base}/orders/records/export`, { recordIds: ['orders-1'] }).catch(() => {})
    const [message] = (await grace('GET /tenant/api/v1/t/messages')).body.data.records
    const files = [print.body.data[0].url.original, /href="([^"]+)"/.exec(message.detail)![1]!]
    return Promise.all(files.map(async (file) => Object.values(await unpack(file)).join()))
  }
  for (const file of await read('delivery')) expect(file).toMatch(/>Delivery address<.*>Pier 7</s)
  const [paper, sheet] = await read('pickUp')
  // Paper drops the whole line. The sheet is only checked for the value, since a heading stays for
  // the sake of other records.
  expect(paper).not.toMatch(/Delivery address|Pier 7/)
  expect(sheet).not.toContain('Pier 7')
})

it('codes are read from paper as they are from the phone, and say the same in a sheet', async () => {
  // Hands the reader its WebAssembly file from the installed package, so that it needn't load it
  // over the network.
  const reader = createRequire(import.meta.url).resolve('zxing-wasm/reader/zxing_reader.wasm')
  prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(readFileSync(reader)).buffer } })
  const link =
    'http://localhost/m/pages/scan-code/redirect?recordId=stockCounts-1&componentId=stockCounts-record&worksheetId=stockCounts'

  // Without a print type, the print is a PDF.
  const { body } = await grace(`POST ${base}/stockCounts/records/stockCounts-1/print`, { templateId: {} })
  const file = await demo.app.request(body.data[0].url.original)
  // Safari shows nothing of a PDF in a sandbox.
  expect(file.headers.get('content-security-policy')).not.toContain('sandbox')
  const codes = await readBarcodes(await drawPage(new Uint8Array(await file.arrayBuffer()), 0))
  // The bar code says the value of a field, while the QR code leads to the record.
  expect(codes.map(({ format, text }) => [format, text])).toEqual([
    ['Code128', 'HT-1003'],
    ['QRCode', link],
  ])

  await grace(`POST ${base}/stockCounts/records/export`, { recordIds: ['stockCounts-1'] }).catch(() => {})
  const [message] = (await grace('GET /tenant/api/v1/t/messages')).body.data.records
  const parts = await unpack(/href="([^"]+)"/.exec(message.detail)![1]!)
  // In XML each `&` of the address is written as `&amp;`.
  expect(Object.values(parts).join()).toContain(`>${link.replaceAll('&', '&amp;')}<`)
})

it('breaks lines between words, cuts long ones, and shows a sign that the font lacks as a box', () => {
  const setSigns = createTypeface(new Pdf())
  const lines = (text: string, room: number) =>
    breakLines(text, room, setSigns).map((signs) => signs.map((sign) => sign.text).join(''))
  // A Chinese sign is about one unit wide, so five fill a room of 5. The blank after `tins` may
  // stick out, as it doesn't count when a word is fitted in.
  expect(lines('Two tins of tea\n陈年普洱茶饼。', 5)).toEqual(['Two tins ', 'of tea', '陈年普洱茶', '饼。'])
  expect(lines(`See ${'m'.repeat(12)}`, 5)).toEqual(['See ', 'mmmmm', 'mmmmm', 'mm'])
  // The telephone loses its invisible variation selector, `㎢` is spelled out as `km2`, and the
  // Korean sign becomes the box.
  expect(lines('👍🏽 ☎️ Nguyễn Łukasz Юрий 10⁵ H₂O ㎢ ☑ 한', 99)).toEqual([
    '👍🏽 ☎ Nguyễn Łukasz Юрий 10⁵ H₂O km2 ☑ □',
  ])
  // A single word of this length has to be cut sign by sign and still come through.
  expect(lines('x'.repeat(200_000), 50).length).toBeGreaterThan(1000)
})

it('writes the words of an Arabic phrase from right to left, and what stands around it as it was', () => {
  const setSigns = createTypeface(new Pdf())
  const written = (text: string) => joinSigns(setSigns(text)).map((run) => run.text)
  // The words change places while the letters within each keep their order. `(12)` and the Latin
  // words stay put, and the name after them is a phrase of its own.
  expect(written('Ask محمد عبد الله (12) or علي')).toEqual([
    'Ask ',
    'الله',
    ' ',
    'عبد',
    ' ',
    'محمد',
    ' (12) or ',
    'علي',
  ])
})
