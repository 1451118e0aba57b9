import { onScopeDispose } from 'vue'
import { appEvents } from '@/platform'

interface ContentsEvents {
  /** The application's entries or a worksheet's views aren't what pages below know: they were changed here, or found deleted. */
  contentsChanged: { appId: string }
}

declare module '@/platform/device/events' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface AppEvents extends ContentsEvents {}
}

export const tellContentsChanged = (appId: string) => appEvents.emit('contentsChanged', { appId })

/** Listens for as long as the calling component lives. */
export function onContentsChanged(appId: string, listener: () => void) {
  onScopeDispose(appEvents.on('contentsChanged', (event) => event.appId === appId && listener()))
}
