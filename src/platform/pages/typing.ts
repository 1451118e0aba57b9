import { hasUnsaved } from '../device/unsaved'
import { openPages } from './stack'

/** Whether something was typed that closing the pages may lose. */
export const hasTyping = () => hasUnsaved() || openPages.some(({ state }) => state.typedInto)
