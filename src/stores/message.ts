import { defineStore } from 'pinia'
import { OrganizationApi } from '@/api/OrganizationApi'
import type { MessageCategory } from '@/api/types/messages'
import { tabBar } from '@/platform'

/** Which messages of a tab are listed. */
export type MessageFilter = 'allMessage' | 'unread' | 'read'

/** What the message centre remembers. The messages themselves belong to one user in one organization and stay out of it. */
export const useMessageStore = defineStore('message', {
  state: () => ({
    unReadCount: 0,
    unReadNotifyCount: 0,
    unReadWorkflowCount: 0,
    msType: 'allMessage' as MessageFilter,
    actTab: 'NOTIFY' as MessageCategory,
  }),
  actions: {
    /** On the Message tab; after a reload the number is the one that was known before. */
    showUnread() {
      tabBar.setBadge(0, this.unReadCount ? String(this.unReadCount) : '')
    },

    async getMessagesStatistic() {
      const { data } = await OrganizationApi.getInstance().getMessagesStatistic()
      this.unReadCount = data.unReadCount
      this.unReadNotifyCount = data.unReadNotifyCount
      this.unReadWorkflowCount = data.unReadWorkflowCount
      this.showUnread()
    },
  },
})
