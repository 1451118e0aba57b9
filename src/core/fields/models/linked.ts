import type { CoreContext } from '../../context.ts'
import { fillSettings } from '../typeSettings.ts'
import { ComponentModel, DisplayComponentModel, type ModelScope } from './model.ts'
import { rowsOf } from '../records.ts'
import type { ReferenceRecordSettings } from '../settings.ts'
import { valueOf } from '../shapes.ts'
import { systemFields } from '../systemFields.ts'
import type { Component, ComponentType, FieldValue, FieldValues } from '../types.ts'

/** A field that leads to the rows of another worksheet, whose fields are its columns. */
export class LinkComponentModel<Type extends ComponentType = ComponentType> extends ComponentModel<Type> {
  declare readonly referenceWorksheetComponents: ComponentModel[]
  declare readonly referenceShowComponentIds: string[]

  constructor(definition: Component, context: CoreContext, scope: ModelScope) {
    const { referenceWorksheetComponents, referenceShowComponentIds } = definition
    super(
      {
        ...definition,
        referenceWorksheetComponents: scope.createForeignModels(referenceWorksheetComponents ?? []),
        referenceShowComponentIds: referenceShowComponentIds ?? [],
      },
      context,
    )
  }
}

export class ReferenceRecordComponentModel extends LinkComponentModel<'REFERENCE_RECORD'> {
  constructor(definition: Component, context: CoreContext, scope: ModelScope) {
    const settings: ReferenceRecordSettings = {
      viewId: null,
      allowCreateRecord: true,
      allowSelectRecord: true,
      selectRecordFilters: [],
    }
    const referenceRecordType = definition.referenceRecordType ?? 'SINGLE'
    super({ ...fillSettings(definition, settings), referenceRecordType }, context, scope)
  }

  override formatString(value: FieldValue) {
    const records = valueOf('REFERENCE_RECORD', value)
    if (!Array.isArray(records)) return ''
    return records.map(({ title }) => title || this.context.translate('e.worksheet.unnamed')).join(',')
  }
}

export class SubFormComponentModel extends LinkComponentModel<'SUBFORM'> {
  /** The fields of a row that is about to be filled in. */
  newRow(): FieldValues {
    const columns = this.referenceWorksheetComponents.filter(({ id }) => !systemFields.has(id))
    return Object.fromEntries(columns.map((column) => [column.id, column.defaultFormValue || null]))
  }

  /** A table without rows is empty. A form may also hand over just the count of its rows. */
  protected override check(value: FieldValue, rules: string[]) {
    return super.check((Array.isArray(value) ? rowsOf(value).length : value) || null, rules)
  }
}

/** A field that shows a field of another worksheet. */
export class ReferenceFieldComponentModel extends DisplayComponentModel<'REFERENCE_FIELD'> {
  declare readonly referenceComponent: ComponentModel | null

  constructor(definition: Component, context: CoreContext, scope: ModelScope) {
    super(withReferencedModel(definition, scope), context)
  }

  override formatString(value: FieldValue) {
    return this.referenceComponent?.formatString(value) ?? ''
  }
}

/** The definition with a model in place of the referenced field's definition. */
export function withReferencedModel(definition: Component, scope: ModelScope): Component {
  const { referenceComponent } = definition
  const [model = null] = referenceComponent ? scope.createForeignModels([referenceComponent]) : []
  return { ...definition, referenceComponent: model }
}
