import { computed, shallowRef, watch } from 'vue'
import { quietly } from '@/api/client/requestFailure'
import { WorksheetApi } from '@/api/WorksheetApi'
import { isEnabled, isProcessOff, type WorksheetAction } from '@/core/actions'
import { coreContext, t } from '@/locales'
import { showModal, toast } from '@/platform'
import { showWork } from '../common/showWork'
import type { FormStore } from '../form/formStore'
import { keepWhileUnseen } from '../form/keptTyping'
import { describeObstacle, describeOutcome } from './actionTarget'

/** What the worksheet offers to do with the record on the page. `changed`: the record isn't as it is shown any more. */
export function useRecordActions(form: () => FormStore, changed: () => void) {
  const api = WorksheetApi.getInstance()
  const offered = shallowRef<WorksheetAction[]>([])
  /** The action whose fields are being filled in. */
  const asking = shallowRef<WorksheetAction>()

  /** The phone may drop the window while somebody fills in a field, such as for its camera. */
  const placeOf = (recordId: string) => `asking ${recordId}`
  const { take: takeAsking } = keepWhileUnseen((): [string, string] | undefined =>
    asking.value ? [placeOf(form().recordId), asking.value.id] : undefined,
  )

  /** They follow the record on the page, and what it holds now. */
  const actions = computed(() => {
    const { fields, savedValues } = form()
    const nothing = Object.fromEntries(fields.map(({ id }) => [id, null]))
    const values = { ...nothing, ...savedValues }
    return offered.value.map((action) => ({ action, enabled: isEnabled(action, values, coreContext) }))
  })

  // Each load of the record brings a form of its own.
  watch(
    form,
    async ({ worksheetId, viewId, recordId }) => {
      const reply = await quietly(api.worksheetActions(worksheetId, { viewId, recordId }))
      if (!reply || recordId !== form().recordId) return
      offered.value = reply.data.records
      const leftId = takeAsking(placeOf(recordId))
      asking.value ??= offered.value.find(({ id }) => id === leftId)
    },
    { immediate: true },
  )

  async function trigger(action: WorksheetAction) {
    if (action.clickType === 'INPUT' && action.writeComponents?.length) {
      const obstacle = describeObstacle(action, form())
      if (obstacle) toast(obstacle)
      else asking.value = action
      return
    }
    const question = {
      title: t('uniApp.worksheetForm.customActionModalTitle'),
      confirmText: t('button.sure'),
    }
    if (action.clickType !== 'CONFIRM' || (await showModal(question))) await run(action)
  }

  /** What the user has filled in is saved by now, whatever comes of the rest. */
  async function run(action: WorksheetAction) {
    asking.value = undefined
    await start(action)
    changed()
  }

  async function start(action: WorksheetAction) {
    const outcome = describeOutcome(action, t('common.operationSuccess'))
    if (isProcessOff(action)) return toast(outcome)
    const { worksheetId, recordId } = form()
    const reply = await showWork(
      api.worksheetRecordsTrigger(worksheetId, action.id, { recordIds: [recordId] }),
    )
    if (reply) toast(outcome)
  }

  return { actions, asking, trigger, run }
}
