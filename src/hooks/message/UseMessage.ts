import { shallowRef, watch } from 'vue'
import { ApprovalApi } from '@/api/ApprovalApi'
import { quietly } from '@/api/client/requestFailure'
import { OrganizationApi } from '@/api/OrganizationApi'
import type { MessageCategory } from '@/api/types/messages'
import type { MemberInvitation } from '@/api/types/organizations'
import { UserApi } from '@/api/UserApi'
import { t } from '@/locales'
import { markPlace, showModal, toast, usePage } from '@/platform'
import { useMessageStore, type MessageFilter } from '@/stores/message'
import { useTenantStore } from '@/stores/tenant'
import { oneAtATime } from '@/utils/oneAtATime'
import { openTask } from '../approval/openTask'
import { showWork } from '../common/showWork'
import type { MessageContent } from './messageContent'
import { useMessageList } from './useMessageList'

/** The message centre: what is listed, what was read, and where a message leads. */
export function UseMessage() {
  const api = OrganizationApi.getInstance()
  const store = useMessageStore()
  const { reload, remove, addNew, showAsRead, ...list } = useMessageList()
  /** The invitation that the user has opened from a message. */
  const invitation = shallowRef<MemberInvitation>()

  const initStatistic = () => quietly(store.getMessagesStatistic())

  async function onRefreshMs() {
    await Promise.all([initStatistic(), reload()])
  }
  void onRefreshMs()
  watch(() => useTenantStore().tenantId, onRefreshMs)

  // Meanwhile some may have been read elsewhere, or have come.
  usePage().onShow(() => {
    void initStatistic()
    void quietly(addNew())
  })

  function onChangeTab(tab: MessageCategory) {
    store.actTab = tab
    return reload()
  }

  function onChangeMsType(filter: MessageFilter) {
    store.msType = filter
    return reload()
  }

  const markAsRead = (id: string) => quietly(api.updateMessagesRead({ ids: [id] }))

  async function onHandleRead(id: string) {
    if (!(await markAsRead(id))) return
    remove(id)
    await initStatistic()
    toast(t('e.dashboard.readSuccessful'), { icon: 'success' })
  }

  async function onAllRead() {
    if (!(await showModal({ title: t('uniApp.allReadTip') }))) return
    // The number on the tab may be older than the messages below it.
    if (!(await showWork(store.getMessagesStatistic().then(() => true)))) return
    if (store.unReadCount <= 0) {
      // What still looks unread was read elsewhere, or only the answer was lost.
      if (list.items.value.some(({ readFlag }) => !readFlag)) void reload()
      return toast(t('e.dashboard.noneReadTip'), { icon: 'success' })
    }
    if (!(await showWork(api.getMessageAllRead()))) return
    void onRefreshMs()
    toast(t('e.dashboard.allReadSuccessful'), { icon: 'success' })
  }

  const onOperation = oneAtATime((content: MessageContent, id: string) => showWork(follow(content, id)))

  /** Goes where the message leads, unless the user has gone elsewhere by then. */
  async function follow(content: MessageContent, id: string) {
    const isHere = markPlace()
    if (!(await markAsRead(id))) return
    showAsRead(id)
    void initStatistic()
    if (content.messageType === 'MEMBER_INVITE') {
      const answer = await quietly(UserApi.getInstance().findJoinOrgan(content.memberInvitationId))
      if (isHere()) invitation.value = answer?.data
    } else if (content.messageType === 'MEMBER_APPLY_JOIN') {
      toast(t('uniApp.goToWebApprovalProcesses'), { duration: 2000 })
    } else if ('processTodoId' in content) {
      const task = await quietly(ApprovalApi.getInstance().findProcessTodoDetailById(content.processTodoId))
      if (task && isHere() && !(await openTask(task.data))) void onRefreshMs()
    }
  }

  return {
    ...list,
    store,
    invitation,
    onRefreshMs,
    onChangeTab,
    onChangeMsType,
    onHandleRead,
    onAllRead,
    onOperation,
  }
}
