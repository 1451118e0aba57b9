import type { Attachment } from '@/core/fields'
import { storage } from '@/platform'

const key = 'download_file'

/** Hands the files of a printed record to the page that saves them. Their names come without the extension. */
export function keepPrintedFiles(files: readonly Attachment[]) {
  storage.set(key, JSON.stringify(files))
}

export function readPrintedFiles(): Attachment[] {
  return JSON.parse(storage.get(key) || '[]')
}
