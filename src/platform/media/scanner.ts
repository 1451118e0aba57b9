import { shallowReactive } from 'vue'
import { open, type Open } from '../dialogs/dialogs'

/** The scans that wait for a code. The app draws them above its pages. */
export const openScans = shallowReactive<Open<undefined, string>[]>([])

/** Reads a code with the camera, or from a picture. Gives its text; an empty one when the user closed the scanner. */
export function scanCode(): Promise<string> {
  return open(openScans, undefined, '')
}
