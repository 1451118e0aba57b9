import { onScopeDispose } from 'vue'
import { appEvents } from '@/platform'

interface ContentsEvents {
  /** A worksheet of this application was renamed, moved or hidden on a page of its own. */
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
