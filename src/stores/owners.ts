import { defineStore } from 'pinia'
import { ApplicationApi } from '@/api/ApplicationApi'
import { quietly } from '@/api/client/requestFailure'
import type { ApplicationOwner } from '@/api/types/applications'

/** Which organization owns an application, as far as it has been seen here. */
export const useOwnersStore = defineStore('owners', {
  state: () => ({ teamIds: {} as Record<string, string> }),
  actions: {
    remember(applications: readonly ApplicationOwner[]) {
      for (const { id, teamId } of applications) this.teamIds[id] = teamId
    },

    /** For a task, which asks for nothing else of its application. */
    async find(appId: string, approvalId: string) {
      if (this.teamIds[appId]) return
      const reply = await quietly(ApplicationApi.getInstance().findOwner(appId, { approvalId }))
      if (reply) this.remember([reply.data])
    },
  },
})
