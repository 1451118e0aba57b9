import { onThread } from '../base/threads.ts'

/** A record of a hundred pages takes seconds. */
const limits = { milliseconds: 60_000, megabytes: 512, atOnce: 2 }

export const writePdf = onThread<typeof import('./pdf.ts').writePdf>(
  new URL('./pdf.ts', import.meta.url),
  'writePdf',
  limits,
)

export const writeWord = onThread<typeof import('./word.ts').writeWord>(
  new URL('./word.ts', import.meta.url),
  'writeWord',
  limits,
)

export const writeSpreadsheet = onThread<typeof import('./spreadsheet.ts').writeSpreadsheet>(
  new URL('./spreadsheet.ts', import.meta.url),
  'writeSpreadsheet',
  limits,
)
