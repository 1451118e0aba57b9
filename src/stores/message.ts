import { defineStore } from 'pinia'
import { OrganizationApi } from '@/api/OrganizationApi'
import type { MessageCategory } from '@/api/types/messages'
import { tabBar } from '@/platform'
import { createLatest } from '@/utils/latest'

/** Which messages of a tab are listed. */
export type MessageFilter = 'allMessage' | 'unread' | 'read'

const noneUnread = { unReadCount: 0, unReadNotifyCount: 0, unReadWorkflowCount: 0 }

const statistics = createLatest()

/** What the message centre remembers. The messages themselves belong to one user in one organization and stay out of it. */
export const useMessageStore = defineStore('message', {
  state: () => ({
    ...noneUnread,
    msType: 'allMessage' as MessageFilter,
    actTab: 'NOTIFY' as MessageCategory,
  }),
  actions: {
    /** On the Message tab; after a reload the number is the one that was known before. */
    showUnread() {
      tabBar.setBadge(0, this.unReadCount ? String(this.unReadCount) : '')
    },

    forgetUnread() {
      statistics.outdate()
      Object.assign(this, noneUnread)
      this.showUnread()
    },

    async getMessagesStatistic() {
      const reply = await statistics.ask(OrganizationApi.getInstance().getMessagesStatistic())
      if (!reply) return
      const { data } = reply
      this.unReadCount = data.unReadCount
      this.unReadNotifyCount = data.unReadNotifyCount
      this.unReadWorkflowCount = data.unReadWorkflowCount
      this.showUnread()
    },
  },
})
