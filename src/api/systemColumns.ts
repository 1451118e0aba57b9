import { systemFields } from '@/core/fields/systemFields'
import type { Worksheet } from './types/worksheets'

/** The worksheet without the columns that the server keeps itself, neither among its fields nor in its views. */
export function withoutSystemColumns(worksheet: Worksheet): Worksheet {
  return {
    ...worksheet,
    components: (worksheet.components ?? []).filter(({ systemFlag }) => systemFlag !== true),
    views: (worksheet.views ?? []).map((view) => ({
      ...view,
      components: view.components?.filter(({ componentId }) => !systemFields.has(componentId)),
    })),
  }
}
