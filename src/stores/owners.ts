import { defineStore } from 'pinia'
import { ApplicationApi } from '@/api/ApplicationApi'
import { quietly } from '@/api/client/requestFailure'
import type { Application } from '@/api/types/applications'

/** Which organization owns an application, as far as it has been seen here. */
export const useOwnersStore = defineStore('owners', {
  state: () => ({ teamIds: {} as Record<string, string> }),
  actions: {
    remember(applications: readonly Pick<Application, 'id' | 'teamId'>[]) {
      for (const { id, teamId } of applications) this.teamIds[id] = teamId
    },

    /** For pages that ask for nothing else of the application. */
    async find(appId: string) {
      if (this.teamIds[appId]) return
      const reply = await quietly(ApplicationApi.getInstance().find(appId, { ownWords: true }))
      if (reply) this.remember([reply.data])
    },
  },
})
