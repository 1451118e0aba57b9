import { omit } from 'es-toolkit'
import type { Component } from '../../src/core/fields/types.ts'

/** Fields without those that the reader may not see, also among the columns of what they link to. */
export const onlyReadable = (components: readonly Component[]): Component[] =>
  components
    .filter(({ readable }) => readable)
    .map((field) => {
      const { referenceWorksheetComponents: columns, referenceComponent: shown } = field
      return {
        ...field,
        ...(columns && { referenceWorksheetComponents: onlyReadable(columns) }),
        ...(shown && { referenceComponent: omit(shown, ['referenceWorksheetComponents']) }),
      }
    })
