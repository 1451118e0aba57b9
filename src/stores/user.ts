import { defineStore } from 'pinia'
import type { UserProfile, UserProfileForm } from '@/api/types/users'
import { UserApi } from '@/api/UserApi'
import { getAppLocale, setAppLocale } from '@/locales'
import { storage } from '@/platform'
import { createLatest } from '@/utils/latest'
import { useTenantStore } from './tenant'

/** Several parts of a page ask for the user as it opens. They share one request. */
let request: Promise<Awaited<ReturnType<UserApi['get']>> | undefined> | undefined
const profile = createLatest()

/** Whom to ask while no organization is chosen. */
function anyTeam(): string | undefined {
  const { tenantId, tenants } = useTenantStore()
  return tenantId ? undefined : tenants[0]?.id
}

export const useUserStore = defineStore('user', {
  state: () => ({
    /** The signed-in user; empty until loaded. */
    userInfo: {} as Partial<UserProfile>,
  }),
  actions: {
    /** What is under way doesn't know of the change. */
    async changeMe(changes: UserProfileForm) {
      const reply = await UserApi.getInstance().changeUserInfo(changes, anyTeam())
      profile.outdate()
      return reply
    },
    async getMe(): Promise<UserProfile> {
      request ??= profile.ask(UserApi.getInstance().get(anyTeam())).finally(() => (request = undefined))
      const reply = await request
      if (!reply) return this.getMe()
      await this.welcome(reply.data)
      return reply.data
    },
    /** The language that the user chose for their account becomes the app's, also when they did so in another window. */
    async welcome(user: UserProfile) {
      this.userInfo = user
      const language = user.languageType?.toLowerCase()
      const isSpoken = language === storage.get('locale') && language === getAppLocale()
      if (language && !isSpoken) await setAppLocale(language)
    },
  },
})
