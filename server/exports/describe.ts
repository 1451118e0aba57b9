import {
  hasValue,
  WorksheetModel,
  type ComponentModel,
  type FieldValues,
} from '../../src/core/fields/index.ts'
import type { Component, ComponentType, LinkedRecord } from '../../src/core/fields/types.ts'
import type { RecordDesk } from '../records/desk.ts'
import type { StoredRecord } from '../records/table.ts'

/** A record in words, as it stands on paper. */
export interface PrintedRecord {
  title: string
  lines: { name: string; text: string }[]
  /** Its sub-forms. */
  tables: { name: string; columns: string[]; rows: string[][] }[]
}

/** Pictures of codes, bands between fields: there is nothing to read in them. */
const withoutWords: ComponentType[] = ['DIVIDER', 'DATA_BARCODE']

/** Puts records into the reader's words. `chosenIds`: a template names some of the fields; none means all. */
export function createDescriber(desk: RecordDesk, chosenIds: readonly string[] = []) {
  const { catalogue, worksheet, presenter, context } = desk
  const modelsOf = (components: readonly Component[]) =>
    new WorksheetModel({ components: [...components] }, context).components.filter(
      ({ readable, type }) => readable && !withoutWords.includes(type),
    )
  const fields = modelsOf(catalogue.fieldsOf(worksheet)).filter(
    ({ id }) => !chosenIds.length || chosenIds.includes(id),
  )
  const isTable = ({ type }: ComponentModel) => type === 'SUBFORM'
  const read = (field: ComponentModel, values: FieldValues) =>
    hasValue(values[field.id]) ? field.formatString(values[field.id]) : ''

  return {
    fields,
    read,
    describe(record: StoredRecord): PrintedRecord {
      const values = presenter.showAllFields(worksheet, record)
      const lines = fields.filter((field) => !isTable(field))
      return {
        title: record.title,
        lines: lines.map((field) => ({ name: field.name, text: read(field, values) })),
        tables: fields.filter(isTable).map((field) => {
          const columns = modelsOf((field.referenceWorksheetComponents ?? []) as Component[]).filter(
            ({ id }) =>
              !field.referenceShowComponentIds?.length || field.referenceShowComponentIds.includes(id),
          )
          const rows = (values[field.id] ?? []) as LinkedRecord[]
          return {
            name: field.name,
            columns: columns.map(({ name }) => name),
            rows: rows.map((row) => columns.map((column) => read(column, (row.fields ?? {}) as FieldValues))),
          }
        }),
      }
    },
  }
}
