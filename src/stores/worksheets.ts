import { defineStore } from 'pinia'

export const useWorksheetsStore = defineStore('worksheets', {
  state: () => ({
    /** What the open worksheet allows: flags by name. */
    worksheetPermission: null as Record<string, boolean> | null,
    /** On its way between a record's form and the rich-text editor. */
    richText: null as unknown,
    /** The number of rows in each sub-form, by the field's id. */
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
