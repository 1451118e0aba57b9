import { quietly } from '@/api/client/requestFailure'
import type { Application } from '@/api/types/applications'
import type { Worksheet } from '@/api/types/worksheets'
import { WorksheetApi } from '@/api/WorksheetApi'
import { useWorkbenchStore } from '@/stores/workbench'
import { createShared } from '../useShared'
import type { FunctionSettings } from './functionSwitches'

/** All that defines a worksheet, with the application that it belongs to. */
export interface Definition {
  app?: Application
  worksheet: Worksheet
  settings?: FunctionSettings
}

const keyOf = (appId: string, worksheetId: string) => `${appId}/${worksheetId}`

const useSharedDefinitions = createShared(async (key): Promise<Definition> => {
  const [applicationId = '', worksheetId = ''] = key.split('/')
  const api = WorksheetApi.getInstance()
  const [app, { data: worksheet }] = await Promise.all([
    useWorkbenchStore().getAppInfo(applicationId),
    api.find(applicationId, worksheetId, { applicationId }, true),
  ])
  const isComplete = worksheet.functionSettings?.worksheetSwitchConfigs
  const settings = isComplete
    ? worksheet.functionSettings
    : // Without an answer, every function is on. The server refuses what isn't.
      (await quietly(api.worksheetsSwitchs(worksheetId, { ownWords: true })))?.data?.records?.[0]
  return { app, worksheet, settings }
})

/** The worksheets that a page is about. Pages above each other share them. */
export function useDefinitions() {
  const { find, latest, renew, renewAll } = useSharedDefinitions()
  return {
    find: (appId: string, worksheetId: string) => find(keyOf(appId, worksheetId)),
    latest: (appId: string, worksheetId: string) => latest(keyOf(appId, worksheetId)),
    renew: (appId: string, worksheetId: string) => renew(keyOf(appId, worksheetId)),
    renewAll,
  }
}
