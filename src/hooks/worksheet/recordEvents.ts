import { onScopeDispose } from 'vue'
import type { WorksheetRecord } from '@/api/types/worksheets'
import { appEvents } from '@/platform'

interface RecordEvent {
  worksheetId: string
  recordId: string
}

/** Sent once a record was changed on the server or read anew. Lists that show it follow. */
interface RecordEvents {
  recordCreated: { worksheetId: string }
  recordSaved: RecordEvent
  /** With the record as it is now. Its user has changed it, or others have, or something that it links to. */
  recordRead: RecordEvent & { record: WorksheetRecord }
  recordDeleted: RecordEvent
  /** Its links to another worksheet were changed, apart from its form. The records at their other end have changed with it. */
  recordLinked: { recordId: string; linkedWorksheetId: string }
}

declare module '@/platform/device/events' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface AppEvents extends RecordEvents {}
}

/** Listens for as long as the calling component lives. */
export function onRecordEvent<Name extends keyof RecordEvents>(
  name: Name,
  listener: (event: RecordEvents[Name]) => void,
) {
  onScopeDispose(appEvents.on(name, listener))
}

/** Listens for whatever becomes of records that were there before. */
export function onRecordChange(listener: (event: RecordEvent) => void) {
  onRecordEvent('recordSaved', listener)
  onRecordEvent('recordDeleted', listener)
}

/** Listens for new records, too: what is drawn from many has to be drawn anew. */
export function onAnyChange(listener: () => void) {
  onRecordChange(listener)
  onRecordEvent('recordCreated', listener)
  onRecordEvent('recordLinked', listener)
}
