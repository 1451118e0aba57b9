import { computed, ref } from 'vue'
import { quietly } from '@/api/client/requestFailure'
import { useLoader } from '../useLoader'
import { useDefinitions } from './definitions'
import { computeFunctionSwitches } from './functionSwitches'
import { listedViews } from './views'

/** The worksheet on a page, the view of it that is shown, and what the user may do there. */
export function useShownWorksheet(appId: string) {
  const definitions = useDefinitions()
  const shownId = ref('')
  const data = computed(() => definitions.latest(appId, shownId.value))
  const { failure, load } = useLoader((worksheetId: string) => definitions.find(appId, worksheetId))

  /** The view that was asked for. The first one stands in when the worksheet has no such view. */
  const viewId = ref('')

  const worksheet = computed(() => data.value?.worksheet)
  const views = computed(() => listedViews(worksheet.value))
  const view = computed(() => views.value.find(({ id }) => id === viewId.value) ?? views.value[0])
  const appColor = computed(() => data.value?.app?.iconColor ?? '#377BFF')
  const switches = computed(() =>
    computeFunctionSwitches(data.value?.settings, view.value?.id ?? '', data.value?.app),
  )
  const mayCreate = computed(
    () => worksheet.value?.worksheetPermission?.createFlag === true && switches.value.createFlag,
  )

  /** Another worksheet takes the place of the shown one. */
  function showWorksheet(worksheetId: string, wantedView = '') {
    shownId.value = worksheetId
    viewId.value = wantedView
    return load(worksheetId)
  }

  return {
    appColor,
    worksheet,
    views,
    view,
    viewId,
    switches,
    mayCreate,
    failure,
    showWorksheet,
    renewWorksheet: (worksheetId: string) => quietly(definitions.renew(appId, worksheetId)),
  }
}
