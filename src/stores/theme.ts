import { defineStore } from 'pinia'

export const useThemeStore = defineStore('theme', {
  state: () => ({
    /** The active palette: colours by name. */
    style: {} as Record<string, string>,
  }),
  actions: {
    setStyle(palette: Record<string, string>) {
      this.style = palette
    },
  },
})
