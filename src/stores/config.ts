import { defineStore } from 'pinia'
import type { TokenRecord } from '@/api/client/session'

export const useConfigStore = defineStore('config', {
  state: () => ({
    /** The record, or its JSON text. */
    tokenRes: null as TokenRecord | string | null,
    /** The text of the token by which a host app has let this user in; empty in a browser. */
    hostToken: '',
    clientConfig: null as unknown,
  }),
  actions: {
    setToken(token: TokenRecord | null) {
      this.tokenRes = token
    },
    setClientConfig(value: unknown) {
      this.clientConfig = value
    },
  },
})
