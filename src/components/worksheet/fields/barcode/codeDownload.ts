import { windowStorage } from '@/platform'
import type { CodeKind } from './CodePicture.vue'

/** A code on its way to the page that shows it in full. */
export interface CodeDownload {
  /** Also the name of the saved picture. */
  title: string
  barType: CodeKind
  text: string
}

const key = 'qrcodeDownload'

export function keepCode(code: CodeDownload) {
  windowStorage.set(key, JSON.stringify(code))
}

/** The code that was tapped last in this window, if there is any. */
export function readCode(): CodeDownload | null {
  return JSON.parse(windowStorage.get(key) || 'null')
}
