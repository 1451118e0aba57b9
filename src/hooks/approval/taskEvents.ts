import { onScopeDispose } from 'vue'
import { appEvents } from '@/platform'

interface TaskEvents {
  /** A task that was opened turned out to be done, or to have gone to somebody else. */
  taskSettled: undefined
}

declare module '@/platform/device/events' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface AppEvents extends TaskEvents {}
}

export const tellTaskSettled = () => appEvents.emit('taskSettled', undefined)

/** Listens for as long as the calling component lives. */
export const onTaskSettled = (listener: () => void) => onScopeDispose(appEvents.on('taskSettled', listener))
