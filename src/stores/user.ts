import { defineStore } from 'pinia'
import type { UserProfile } from '@/api/types/users'
import { UserApi } from '@/api/UserApi'
import { setAppLocale } from '@/locales'
import { storage } from '@/platform'

export const useUserStore = defineStore('user', {
  state: () => ({
    /** The signed-in user; empty until loaded. */
    userInfo: {} as Partial<UserProfile>,
  }),
  actions: {
    /** The language that the user chose for their account becomes the app's. */
    async getMe() {
      const { data } = await UserApi.getInstance().get()
      this.userInfo = data
      const language = data.languageType?.toLowerCase()
      if (language && language !== storage.get('locale')) await setAppLocale(language)
      return data
    },
  },
})
