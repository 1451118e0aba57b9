import { WorksheetApi } from '@/api/WorksheetApi'
import { useUserStore } from '@/stores/user'
import { useWorkbenchStore } from '@/stores/workbench'

/** A worksheet as its forms need it, with the application that it belongs to. */
export async function loadFormWorksheet(appId: string, worksheetId: string) {
  const user = useUserStore()
  const [app, { data: worksheet }] = await Promise.all([
    useWorkbenchStore().getAppInfo(appId),
    WorksheetApi.getInstance().find(appId, worksheetId),
    // Default values and rules may name the signed-in user.
    user.userInfo.id ? undefined : user.getMe(),
  ])
  return { app, worksheet, role: app?.applicationPermission?.roleType }
}

export type FormWorksheet = Awaited<ReturnType<typeof loadFormWorksheet>>
