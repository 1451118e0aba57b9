import type { Component, FieldValue } from '@/core/fields'

/** "cellEditor": the compact form of cards and table cells. "cellRender": the full form of a record's page. */
export type RendererModel = 'cellEditor' | 'cellRender'

/** What every renderer is given. `element` may be a field's definition or its model. */
export interface RendererProps<Value = FieldValue> {
  element: Component
  value?: Value
  model?: RendererModel
}
