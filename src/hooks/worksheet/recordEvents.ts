import { onScopeDispose } from 'vue'
import { appEvents } from '@/platform'

interface RecordEvent {
  worksheetId: string
  recordId: string
}

/** Sent by whoever has changed a record, once the server has it. Lists that show it follow. */
interface RecordEvents {
  recordCreated: RecordEvent
  recordSaved: RecordEvent
  recordDeleted: RecordEvent
}

declare module '@/platform/device/events' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface AppEvents extends RecordEvents {}
}

/** Listens for as long as the calling component lives. */
export function onRecordEvent(name: keyof RecordEvents, listener: (event: RecordEvent) => void) {
  onScopeDispose(appEvents.on(name, listener))
}
