import program from 'zxing-wasm/reader/zxing_reader.wasm?url'
import { fetchScript, takePixels } from '@/platform'
import { createWorker } from '@/platform/worker'
import { fetchPart } from '@/utils/latePart'
import script from './codeWorker.ts?worker&url'

export interface CodePicture {
  pixels: ImageData
  tryHarder: boolean
}

/** In milliseconds, for a large picture on an old phone. */
const timeLimit = 20_000

// Pages on iPhones of before iOS 16 may run no WebAssembly, but workers may.
const read = createWorker<CodePicture, string>(script, timeLimit)

/** The text of the code in a picture; "" when there is none. A camera's next picture comes soon, so it is read in haste. */
export async function readCode(source: HTMLVideoElement | ImageBitmap): Promise<string> {
  const isPicture = source instanceof ImageBitmap
  const pixels = takePixels(source, isPicture ? 2000 : 1000)
  if (!pixels) return ''
  await fetchPart(() => Promise.all([script, program].map(fetchScript)))
  return read({ pixels, tryHarder: isPicture })
}
