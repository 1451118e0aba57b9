import { computed } from 'vue'
import { ApprovalApi } from '@/api/ApprovalApi'
import type { ApprovalActionType, ApprovalTaskDetail } from '@/api/types/approvals'
import type { FieldValues, MemberValue } from '@/core/fields'
import { t, type TextKey } from '@/locales'
import { markPlace, openPage, pageAddress, showActionSheet, toast } from '@/platform'
import { useUserStore } from '@/stores/user'
import { oneAtATime } from '@/utils/oneAtATime'
import { showWork } from '../common/showWork'
import type { FormStore } from '../form/formStore'
import { askToLeave } from '../record/askToLeave'
import { isReady } from '../record/useSubmitForm'
import { useSaveChanges } from '../record/useSaveChanges'
import { isWaiting } from './approvalStates'
import { showOpenTasks } from './showOpenTasks'

interface Situation {
  appId: string
  approvalId: string
  task(): ApprovalTaskDetail | undefined
  form(): FormStore | undefined
  /** Loads the task anew. True when it is closed by now: the user has been told. */
  reload(): Promise<boolean>
  /** What is still being loaded doesn't know of a save. */
  outdate(): void
  /** Shows the record as it was saved. Only the server may know what follows from a change. */
  renew(): unknown
}

/** What a handler can do with a task in front of its record. */
export function useTaskActions({ appId, approvalId, task, form, reload, outdate, renew }: Situation) {
  const saveChanges = useSaveChanges()
  const settings = computed(() => task()?.processNode?.extra ?? {})

  /** What the menu offers beside the buttons. */
  const moreActions = computed((): { type: ApprovalActionType; label: TextKey }[] => {
    const { operationTypes = [], transferFlag } = settings.value
    if (task()?.status === 'FILLING') {
      return transferFlag ? [{ type: 'forwarded', label: 'e.dashboard.FORWARDED' }] : []
    }
    return [
      {
        type: 'transferFlag',
        label: 'e.myProcess.rightContent.transferFlag',
        operation: 'TRANSFER',
      } as const,
      {
        type: 'addAuditFlag',
        label: 'e.myProcess.rightContent.addAuditFlag',
        operation: 'ADD_APPROVER',
      } as const,
    ].filter(({ operation }) => operationTypes.includes(operation))
  })

  /**
   * The form whose changes were sent last. When the server saved them is known only once the record is loaded anew, and that
   * gives it a new form.
   */
  let sender: FormStore | undefined

  function fill(open: FormStore): Promise<boolean> {
    const api = ApprovalApi.getInstance()
    return saveChanges(open, {
      findFields: async () => (await api.findShowRecord(approvalId)).data.taskRecord.fields,
      save(fields) {
        sender = open
        return api.fillingSave(approvalId, { fields, worksheetId: open.worksheetId })
      },
    })
  }

  /** Sends what was changed. Without it nothing is decided. */
  const save = oneAtATime(async (): Promise<boolean> => {
    const open = form()
    if (!open) return false
    outdate()
    if (!(await isReady(open))) return false
    // What is typed meanwhile would be lost with the decision.
    const isSaved = await showWork(fill(open))
    if (isSaved === undefined) await reload()
    return isSaved === true
  })

  /**
   * Somebody may have changed the record since it was loaded, and nobody decides about what they haven't seen. True when it has
   * changed: the user has been told, and finds it as it is now.
   */
  async function showNews(): Promise<boolean> {
    const isHere = markPlace()
    const latest = await showWork(ApprovalApi.getInstance().findShowRecord(approvalId))
    if (!latest || isKnown(latest.data.taskRecord.fields)) return false
    // The task may be decided by now, too.
    if (await reload()) return true
    await renew()
    if (isHere()) toast(t('uniApp.recordChanged'))
    return true
  }

  /** The form shows the latest change already, or made it. */
  function isKnown({ lastModifiedAt, lastModifiedBy }: FieldValues): boolean {
    const open = form()
    const [author] = (lastModifiedBy ?? []) as MemberValue[]
    const isOwn = author?.id === useUserStore().userInfo.id
    return lastModifiedAt === open?.savedValues.lastModifiedAt || (isOwn && open === sender)
  }

  const act = oneAtATime(async (type: ApprovalActionType) => {
    const isHere = markPlace()
    if ((type === 'pass' || type === 'refuse') && (await showNews())) return
    // What was typed is saved before a decision, but not handed on with a form.
    const mayGo = type === 'forwarded' ? !form()?.isEdited || (await askToLeave()) : await save()
    if (!mayGo || !isHere()) return
    const { worksheetId } = form()!
    openPage(
      pageAddress('/pages/approval-processes/approval', { appId, worksheetId, approvalId, type }),
    ).emit('acceptDataFromOpenerPage', { showNews })
    if (type !== 'forwarded') void renew()
  })

  async function submit() {
    const isHere = markPlace()
    // Only the answer may have been lost.
    const isFilled = (await save()) || task()?.status === 'FILLED'
    if (isFilled && isHere()) showOpenTasks()
  }

  async function chooseAction() {
    const actions = moreActions.value
    const chosen = await showActionSheet({ items: actions.map(({ label }) => ({ text: t(label) })) })
    if (actions[chosen]) await act(actions[chosen].type)
  }

  return {
    saving: computed(() => act.isBusy.value || save.isBusy.value),
    settings,
    isOpen: computed(() => isWaiting(task()?.status ?? 'READ')),
    hasMore: computed(() => moreActions.value.length > 0),
    save,
    act,
    submit,
    chooseAction,
  }
}
