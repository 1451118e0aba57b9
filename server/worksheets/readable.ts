import { pick } from 'es-toolkit'
import type { Component } from '../../src/core/fields/types.ts'

/**
 * Fields without those that the reader may not see, also among the columns of what they link to. `withTitles`: says of links
 * whether the names of their records are kept back, or somebody would take these for unnamed.
 */
export function onlyReadable(components: readonly Component[], { withTitles = false } = {}): Component[] {
  const describe = (field: Component): Component => {
    const { referenceWorksheetComponents: columns, referenceComponent: shown } = field
    return {
      ...field,
      ...(columns && { referenceWorksheetComponents: columns.flatMap(describeColumn) }),
      ...(shown && { referenceComponent: describe(shown) }),
    }
  }
  const describeColumn = (column: Component) => {
    if (column.readable) return describe(column)
    return withTitles && column.titleFlag
      ? pick(column, ['id', 'type', 'extra', 'titleFlag', 'readable'])
      : []
  }
  return components.filter(({ readable }) => readable).map(describe)
}
