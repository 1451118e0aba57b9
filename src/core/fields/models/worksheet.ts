import type { CoreContext } from '../../context.ts'
import { createComponentModels } from './componentModels.ts'
import { hasValue } from '../emptiness.ts'
import type { ComponentModel, ComponentRegistry } from './model.ts'
import type { Component, FieldValues } from '../types.ts'

/** What a model needs of a worksheet; the server sends more. */
export interface WorksheetDefinition {
  id?: string
  name?: string
  components?: Component[] | null
}

/** A worksheet whose fields are models. One belongs to each opened form or page; it never changes once it is built. */
export class WorksheetModel<Definition extends WorksheetDefinition = WorksheetDefinition> {
  /** The worksheet as the server sent it. */
  readonly definition: Definition
  readonly components: readonly ComponentModel[]
  readonly registry: ComponentRegistry = new Map()

  constructor(definition: Definition, context: CoreContext) {
    this.definition = definition
    this.components = createComponentModels(definition.components ?? [], context, this.registry)
  }

  /** The values of a new record before anything is calculated. */
  initDefaultFormValue(): FieldValues {
    return Object.fromEntries(this.components.map((component) => [component.id, component.defaultFormValue]))
  }

  getTitleComponent(): ComponentModel | undefined {
    return this.components.find((component) => component.titleFlag)
  }

  /** "" for a record without a title; screens then show a text of their own. */
  getRecordTitleValue(fields: FieldValues): string {
    const title = this.getTitleComponent()
    const value = title && fields[title.id]
    return title && hasValue(value) ? title.formatString(value) : ''
  }
}
