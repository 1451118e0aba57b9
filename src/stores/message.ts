import { defineStore } from 'pinia'
import { OrganizationApi } from '@/api/OrganizationApi'
import type { MessageCategory, MessageRecord } from '@/api/types/messages'
import type { MemberInvitation } from '@/api/types/organizations'
import { tabBar } from '@/platform'

export interface MessageTab {
  key: MessageCategory
  /** A key of the texts. */
  title: string
  dot: boolean
}

/** Which messages of a tab are listed. */
export type MessageFilter = 'allMessage' | 'unread' | 'read'

export const useMessageStore = defineStore('message', {
  state: () => ({
    unReadCount: 0,
    unReadNotifyCount: 0,
    unReadWorkflowCount: 0,
    lists: [] as MessageRecord[],
    loading: false,
    msTypeDrawer: false,
    showJoinOverlay: false,
    memberInvitation: {} as Partial<MemberInvitation>,
    msType: 'allMessage' as MessageFilter,
    actTab: 'NOTIFY' as MessageCategory,
    msTabs: [
      { key: 'NOTIFY', title: 'e.dashboard.system', dot: false },
      { key: 'WORKFLOW', title: 'e.dashboard.Workflow', dot: false },
    ] as MessageTab[],
  }),
  actions: {
    /** Counts the unread messages, and shows their number on the Message tab. */
    async getMessagesStatistic() {
      const { data } = await OrganizationApi.getInstance().getMessagesStatistic()
      this.unReadCount = data.unReadCount
      this.unReadNotifyCount = data.unReadNotifyCount
      this.unReadWorkflowCount = data.unReadWorkflowCount
      tabBar.setBadge(0, data.unReadCount ? String(data.unReadCount) : '')
    },
    setMessageList(list: MessageRecord[]) {
      this.lists = list
    },
    setLoading(loading: boolean) {
      this.loading = loading
    },
    setMsTypeDrawer(open: boolean) {
      this.msTypeDrawer = open
    },
    setMsType(type: MessageFilter) {
      this.msType = type
    },
    setMemberInvitation(invitation: Partial<MemberInvitation>) {
      this.memberInvitation = invitation
    },
    setShowJoinOverlay(show: boolean) {
      this.showJoinOverlay = show
    },
    setActTab(key: MessageCategory) {
      this.actTab = key
    },
    setTabsDot(index: number, tab: MessageTab) {
      this.msTabs[index] = tab
    },
  },
})
