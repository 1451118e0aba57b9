import type { Component, ComponentType, ValueOf } from '@/core/fields'

/** "cellEditor": the compact form of cards and table cells. "cellRender": the full form of a record's page. */
export type RendererModel = 'cellEditor' | 'cellRender'

/** What the renderer of a type is given, such as `RendererProps<'DIGIT'>`. `element` may be a field's definition or its model. */
export interface RendererProps<Type extends ComponentType = ComponentType> {
  element: Component<Type>
  value?: ValueOf<Type>
  model?: RendererModel
}
