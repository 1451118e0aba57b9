import { computed, ref, shallowRef } from 'vue'
import type { Application } from '@/api/types/applications'
import type { Worksheet } from '@/api/types/worksheets'
import { WorksheetApi } from '@/api/WorksheetApi'
import { useWorkbenchStore } from '@/stores/workbench'
import { computeFunctionSwitches, type FunctionSettings } from './functionSwitches'
import { listedViews } from './views'

/** The worksheet on a page, the view of it that is shown, and what the user may do there. */
export function useShownWorksheet() {
  const api = WorksheetApi.getInstance()

  const app = shallowRef<Application>()
  const worksheet = shallowRef<Worksheet>()
  const settings = shallowRef<FunctionSettings>()
  /** The view that was asked for. The first one stands in when the worksheet has no such view. */
  const viewId = ref('')

  const views = computed(() => listedViews(worksheet.value))
  const view = computed(() => views.value.find(({ id }) => id === viewId.value) ?? views.value[0])
  const appColor = computed(() => app.value?.iconColor ?? '#377BFF')
  const switches = computed(() => computeFunctionSwitches(settings.value, view.value?.id ?? '', app.value))
  const mayCreate = computed(
    () => worksheet.value?.worksheetPermission?.createFlag === true && switches.value.createFlag,
  )

  let latestId = ''

  /** False when another worksheet was asked for meanwhile. */
  async function loadWorksheet(appId: string, worksheetId: string): Promise<boolean> {
    latestId = worksheetId
    const [appInfo, { data }] = await Promise.all([
      useWorkbenchStore().getAppInfo(appId),
      api.find(appId, worksheetId, { applicationId: appId }, true),
    ])
    const switchSettings = data.functionSettings?.worksheetSwitchConfigs
      ? data.functionSettings
      : (await api.worksheetsSwitchs(worksheetId)).data.records[0]
    if (latestId !== worksheetId) return false
    app.value = appInfo
    settings.value = switchSettings
    worksheet.value = data
    return true
  }

  return { app, appColor, worksheet, views, view, viewId, switches, mayCreate, loadWorksheet }
}
