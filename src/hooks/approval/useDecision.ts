/*
 * Collects what one decision about an approval task needs, checks it against what the process step
 * demands, and sends it. The task is loaded at once, because its step settings tell whether a
 * signature or a remark is required. `submit` runs the stages in a fixed order: missing input,
 * news about the record, signature, request. A stage that fails ends the run with the form still
 * filled in, so the user can try again. Decisions that have a `handler` name other people and go
 * without signature or news check.
 */
import { computed, reactive } from 'vue'
import { ApprovalApi } from '@/api/ApprovalApi'
import { quietly } from '@/api/client/requestFailure'
import type { ApprovalActionType, EndorsementType } from '@/api/types/approvals'
import { UploadApi } from '@/api/UploadApi'
import type { Attachment, MemberValue } from '@/core/fields'
import { t, type TextKey } from '@/locales'
import { markPlace, toast, usePage } from '@/platform'
import { oneAtATime } from '@/utils/oneAtATime'
import { phrase } from '@/utils/phrase'
import { keepWhileUnseen } from '../form/keptTyping'
import { useLoader } from '../useLoader'
import { isWaiting } from './approvalStates'
import { decisions } from './decisions'
import { tellOutcome } from './openTask'
import { showOpenTasks } from './showOpenTasks'

interface Subject {
  worksheetId: string
  approvalId: string
  type: ApprovalActionType
}

/** One decision about a task, from what it demands to the request that makes it. */
export function useDecision({ worksheetId, approvalId, type }: Subject, sign: () => Promise<File | false>) {
  const api = ApprovalApi.getInstance()
  const { handler, demand } = decisions[type]
  const {
    data: task,
    failure,
    load,
  } = useLoader(async () => (await api.findProcessTodoDetailById(approvalId)).data)
  void load()

  /** Writing it down takes its time, and somebody may change the record meanwhile. */
  const opener = usePage<'/pages/approval-processes/approval'>().received('acceptDataFromOpenerPage')

  const form = reactive({
    context: '',
    handlers: [] as MemberValue[],
    method: '' as EndorsementType | '',
  })
  Object.assign(form, keepWhileUnseen(() => ['', form]).take())

  const settings = computed(() => task.value?.processNode?.extra)
  // A handover is sent without a signature, so none is asked for when there is a `handler`,
  // whatever the step lists.
  const signRequired = computed(
    () => !handler && Boolean(settings.value?.signRequiredTypes?.includes(demand)),
  )
  const remarkRequired = computed(() => Boolean(settings.value?.remarkRequiredTypes?.includes(demand)))

  /** What is still to be filled in, in the order of the page. */
  function findMissing(): string | undefined {
    const isEmpty = (name: TextKey) => phrase(t(name), t('fm.setting.publicRelease.unEmpty'))
    const choose = (name: TextKey) => phrase(t('common.fillSelect'), t(name))
    const isAdding = type === 'addAuditFlag'
    // The first gap found is the only one reported, so this order decides which message the user
    // sees.
    if (handler && !form.handlers.length) return isAdding ? choose(handler.label) : isEmpty(handler.label)
    if (isAdding && !form.method) return choose('e.myProcess.rightContent.signingMethod')
    if (remarkRequired.value && !form.context.trim()) {
      return isEmpty(handler ? 'e.worksheetApi.fields.remark' : 'e.approval.ApprovalComments')
    }
    return undefined
  }

  /** Null when none is demanded, undefined when a demanded one isn't there. */
  async function takeSignature(): Promise<Attachment | null | undefined> {
    // Null and undefined must stay apart here: `submit` goes on with null and stops at undefined.
    if (!signRequired.value) return null
    const picture = await sign()
    if (picture) {
      // A failed upload ends as undefined too, so a decision never goes out without the signature
      // it demands.
      return (await quietly(UploadApi.getInstance().upload(picture, 'DIGITAL_SIGNATURE')))?.data
    }
    toast(phrase(t('fm.components.fields.SIGNATURE'), t('fm.setting.publicRelease.unEmpty')))
    return undefined
  }

  const readDecision = (signature: Attachment | null) => {
    return { context: form.context.trim(), fields: {}, signature, worksheetId, approvalId }
  }
  const readHandover = () => {
    // Several people travel as one string: the ids 7 and 9 become "7,9".
    return { context: form.context.trim(), approvalBy: form.handlers.map(({ id }) => id).join(',') }
  }
  const handOn = () => api.processTodoTransfer(approvalId, readHandover())

  // Every type needs an entry, and `submit` passes the signature to each; the three handovers
  // ignore it.
  const send: Record<ApprovalActionType, (signature: Attachment | null) => Promise<unknown>> = {
    pass: (signature) => api.processTodoPass(approvalId, readDecision(signature)),
    refuse: (signature) => api.processTodoRefuse(approvalId, readDecision(signature)),
    transferFlag: handOn,
    forwarded: handOn,
    addAuditFlag: () =>
      api.processTodoEndorsement(approvalId, { ...readHandover(), type: form.method as EndorsementType }),
  }

  /** Nothing goes out before it is known what the step demands. */
  const submit = oneAtATime(async () => {
    if (!task.value) return
    const missing = findMissing()
    if (missing) return toast(missing)
    // Taken before the first wait, so that `toList` can tell later whether the user is still on
    // this page and leaves them alone if not.
    const isHere = markPlace()
    const toList = () => isHere() && showOpenTasks()
    if (!handler && (await opener?.showNews())) {
      // The record has changed, so this decision isn't sent. The user stays to look at it again,
      // unless the task loaded anew isn't waiting any more.
      if ((await load()) && !isWaiting(task.value.status)) toList()
      return
    }
    const signature = await takeSignature()
    if (signature === undefined) return
    // A request without an answer may still have reached the server. The task is loaded again, and
    // the list opens only if `tellOutcome` finds that the matter is settled.
    if (!(await quietly(send[type](signature)))) {
      if (!(await load()) || !tellOutcome(task.value)) return
    }
    toList()
  })

  return { form, task, failure, load, signRequired, remarkRequired, sending: submit.isBusy, submit }
}
