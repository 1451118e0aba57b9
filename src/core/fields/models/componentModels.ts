/*
 * Picks a model class by field type and builds the field's model with it. createComponentModel
 * constructs the model with a scope, then registers it by id. Constructors of linking fields call
 * back through that scope, so the columns of the other worksheet take the same path and are
 * finished before the model that holds them.
 */
import type { CoreContext } from '../../context.ts'
import { FormulaComponentModel, SummaryComponentModel } from './computed.ts'
import { DateComponentModel, DateTimeComponentModel } from './date.ts'
import { FileComponentModel } from './files.ts'
import {
  LinkComponentModel,
  ReferenceFieldComponentModel,
  ReferenceRecordComponentModel,
  SubFormComponentModel,
} from './linked.ts'
import { ComponentModel, DisplayComponentModel, type ComponentRegistry, type ModelScope } from './model.ts'
import { DigitComponentModel, RateComponentModel } from './number.ts'
import { DepartmentComponentModel, MemberComponentModel } from './people.ts'
import { LocationComponentModel } from './places.ts'
import { SelectComponentModel } from './select.ts'
import { TelephoneComponentModel } from './telephone.ts'
import {
  CertificateComponentModel,
  MailComponentModel,
  RichTextComponentModel,
  TextComponentModel,
  WrittenComponentModel,
} from './text.ts'
import type { Component, ComponentType } from '../types.ts'

type ModelClass = new (definition: Component, context: CoreContext, scope: ModelScope) => ComponentModel

/**
 * The Record type demands an entry for every ComponentType, so a type added there doesn't compile
 * until it has a class here.
 */
const modelsByType: Record<ComponentType, ModelClass> = {
  TEXT: TextComponentModel,
  DIGIT: DigitComponentModel,
  SINGLE_SELECT: SelectComponentModel,
  MULTIPLE_SELECT: SelectComponentModel,
  DATE: DateComponentModel,
  DATETIME: DateTimeComponentModel,
  RATE: RateComponentModel,
  MEMBER: MemberComponentModel,
  DEPARTMENT: DepartmentComponentModel,
  ROLE: ComponentModel,
  IMAGE: FileComponentModel,
  FILE: FileComponentModel,
  SIGNATURE: ComponentModel,
  SERIAL_NUMBER: DisplayComponentModel,
  SUBFORM: SubFormComponentModel,
  REFERENCE_RECORD: ReferenceRecordComponentModel,
  REFERENCE_FIELD: ReferenceFieldComponentModel,
  DIVIDER: DisplayComponentModel,
  AREA: ComponentModel,
  MAIL: MailComponentModel,
  TELEPHONE: TelephoneComponentModel,
  LOCATION: LocationComponentModel,
  FORMULA: FormulaComponentModel,
  SUMMARY: SummaryComponentModel,
  CERTIFICATE: CertificateComponentModel,
  TEXT_COMB: WrittenComponentModel,
  RICH_TEXT: RichTextComponentModel,
  DATA_BARCODE: LinkComponentModel,
  USER_TARGET: DisplayComponentModel,
}

/** Builds the model of a field and enters it in the registry of its page or form. */
export function createComponentModel(
  definition: Component,
  context: CoreContext,
  registry: ComponentRegistry = new Map(),
): ComponentModel {
  // A newer server may send types that this app doesn't know yet.
  const Model = modelsByType[definition.type] ?? DisplayComponentModel
  const model = new Model(definition, context, {
    registry,
    // Leaving out the registry gives each call a new Map, so fields of another worksheet can't
    // replace fields of this one that have the same id.
    createForeignModels: (definitions) => createComponentModels(definitions, context),
  })
  // A model is entered only after its constructor has run, so constructors can't rely on finding
  // other fields. SummaryComponentModel therefore keeps the registry and looks up its link in
  // formatString. Of two fields with the same id, the later one stays.
  registry.set(model.id, model)
  return model
}

/** Builds the models of one worksheet's fields. */
export function createComponentModels(
  definitions: readonly Component[],
  context: CoreContext,
  registry: ComponentRegistry = new Map(),
): ComponentModel[] {
  // All models share one registry, so a summary placed before its link still finds it once the
  // whole list is built.
  return definitions.map((definition) => createComponentModel(definition, context, registry))
}
