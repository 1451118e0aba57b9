import type { Attachment } from '@/core/fields'
import { windowStorage } from '@/platform'

const key = 'download_file'

/** Hands the files of a printed record to the page that saves them. Their names come without the extension. */
export function keepPrintedFiles(files: readonly Attachment[]) {
  windowStorage.set(key, JSON.stringify(files))
}

export function readPrintedFiles(): Attachment[] {
  return JSON.parse(windowStorage.get(key) || '[]')
}
