import { prepareZXingModule, purgeZXingModule, readBarcodes } from 'zxing-wasm/reader'
import program from 'zxing-wasm/reader/zxing_reader.wasm?url'
import { fetchScript, takePixels } from '@/platform'
import { fetchPart } from '@/utils/latePart'

// Left alone, the reader would fetch its program from the internet.
const comesFromUs = { overrides: { locateFile: () => program } }
prepareZXingModule(comesFromUs)

/** What our own codes and those on goods are made of. Each further kind costs time, and finds codes where none are. */
const formats = ['QRCode', 'Code128', 'EANUPC', 'Code39', 'DataMatrix'] as const

/** The text of the code in a picture; "" when there is none. A camera's next picture comes soon, so it is read in haste. */
export async function readCode(source: HTMLVideoElement | ImageBitmap): Promise<string> {
  const isPicture = source instanceof ImageBitmap
  const pixels = takePixels(source, isPicture ? 2000 : 1000)
  if (!pixels) return ''
  await fetchPart(() => fetchScript(program))
  try {
    const found = await readBarcodes(pixels, {
      formats: [...formats],
      tryHarder: isPicture,
      maxNumberOfSymbols: 1,
    })
    return found[0]?.text ?? ''
  } catch (error) {
    // The program got lost on its way; the next try asks for it again.
    purgeZXingModule()
    prepareZXingModule(comesFromUs)
    throw error
  }
}
