import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import program from 'zxing-wasm/reader/zxing_reader.wasm?url'
import type { CodePicture } from './readCode'

/** What our own codes and those on goods are made of. Each further kind costs time, and finds codes where none are. */
const formats = ['QRCode', 'Code128', 'EANUPC', 'Code39', 'DataMatrix'] as const

// Left alone, the reader would fetch its program from the internet.
await prepareZXingModule({ overrides: { locateFile: () => program }, fireImmediately: true })

onmessage = async ({ data: { pixels, tryHarder } }: MessageEvent<CodePicture>) => {
  try {
    const found = await readBarcodes(pixels, { formats: [...formats], tryHarder, maxNumberOfSymbols: 1 })
    postMessage({ result: found[0]?.text ?? '' })
  } catch (error) {
    postMessage({ error: String(error) })
  }
}

postMessage('ready')
