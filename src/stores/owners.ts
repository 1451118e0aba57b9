import { defineStore } from 'pinia'
import type { ApplicationOwner } from '@/api/types/applications'

/** Which organization owns an application, as far as it has been seen here. */
export const useOwnersStore = defineStore('owners', {
  state: () => ({ teamIds: {} as Record<string, string> }),
  actions: {
    remember(applications: readonly ApplicationOwner[]) {
      for (const { id, teamId } of applications) this.teamIds[id] = teamId
    },
  },
})
