import { defineStore } from 'pinia'

export const useWorksheetsStore = defineStore('worksheets', {
  state: () => ({
    /** What the open worksheet allows: flags by name. */
    worksheetPermission: null as Record<string, boolean> | null,
    // The app uses neither of these: each open form holds its own texts and rows.
    richText: null as unknown,
    subFormLengths: {} as Record<string, number>,
  }),
  actions: {
    SAVE_SUB_FORM_LENGTHS({ id, value }: { id: string; value: number }) {
      this.subFormLengths[id] = value
    },
    SET_RICH_TEXT(value: unknown) {
      this.richText = value
    },
  },
})
