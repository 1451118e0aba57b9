import { defineStore } from 'pinia'
import type { UserProfile } from '@/api/types/users'
import { UserApi } from '@/api/UserApi'
import { setAppLocale } from '@/locales'
import { storage } from '@/platform'

/** Several parts of a page ask for the user as it opens. They share one request. */
let request: ReturnType<UserApi['get']> | undefined

export const useUserStore = defineStore('user', {
  state: () => ({
    /** The signed-in user; empty until loaded. */
    userInfo: {} as Partial<UserProfile>,
  }),
  actions: {
    async getMe() {
      request ??= UserApi.getInstance()
        .get()
        .finally(() => (request = undefined))
      const { data } = await request
      await this.welcome(data)
      return data
    },
    /** The language that the user chose for their account becomes the app's. */
    async welcome(user: UserProfile) {
      this.userInfo = user
      const language = user.languageType?.toLowerCase()
      if (language && language !== storage.get('locale')) await setAppLocale(language)
    },
  },
})
