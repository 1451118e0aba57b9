import type { TextKey } from '@/locales'

/** What the drawer above the filter lets the user choose. */
export type FilterModule = 'users' | 'apps' | 'processes' | 'start' | 'end'

export const fieldNames: Record<FilterModule, TextKey> = {
  users: 'e.myProcess.fields.sponsor',
  apps: 'e.app.title',
  processes: 'e.workflow.process',
  start: 'e.operationLog.fields.beginTime',
  end: 'e.operationLog.fields.endTime',
}
