import { systemFields } from '@/core/fields/systemFields'
import type { ApiReply } from './types/replies'
import type { Worksheet } from './types/worksheets'

/** The worksheet without the columns that the server keeps itself, neither among its fields nor in its views. */
export function withoutSystemColumns(reply: ApiReply<Worksheet>): ApiReply<Worksheet> {
  const { components, views } = reply.data
  return {
    ...reply,
    data: {
      ...reply.data,
      components: (components ?? []).filter(({ systemFlag }) => systemFlag !== true),
      views: views?.map((view) => ({
        ...view,
        components: view.components?.filter(({ componentId }) => !systemFields.has(componentId)),
      })),
    },
  }
}
