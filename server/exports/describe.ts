import {
  hasValue,
  WorksheetModel,
  type ComponentModel,
  type FieldValues,
} from '../../src/core/fields/index.ts'
import type { Attachment, Component, ComponentType, LinkedRecord } from '../../src/core/fields/types.ts'
import type { RecordDesk } from '../records/desk.ts'
import { valueInWords } from '../records/finding/valueInWords.ts'
import type { StoredRecord } from '../records/table.ts'
import { readFile } from '../site/attachments.ts'

/** A record in words and pictures, as it stands on paper. */
export interface PrintedRecord {
  title: string
  lines: { name: string; cell: Cell }[]
  /** Its sub-forms. */
  tables: PrintedTable[]
}

export interface PrintedTable {
  name: string
  columns: string[]
  rows: Cell[][]
}

/** The same record in one row of a sheet. */
export type Row = (string | number)[]

export type Cell = string | Picture[]

export interface Picture {
  name: string
  content: Uint8Array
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

  const readText = (field: ComponentModel, values: FieldValues) =>
    hasValue(values[field.id]) ? withoutControls(valueInWords(field, values[field.id])) : ''

  /** A picture that is too large to print is named. */
  function readCell(field: ComponentModel, values: FieldValues): Cell {
    const { type } = field.referenceComponent ?? field
    if (type !== 'IMAGE' && type !== 'SIGNATURE') return readText(field, values)
    const files = [values[field.id] ?? []].flat() as Attachment[]
    return files.map(({ id, name }) => ({ name: withoutControls(name), content: readFile(desk.db, id) }))
  }

  function readTable<Content>(
    field: ComponentModel,
    values: FieldValues,
    read: (column: ComponentModel, row: FieldValues) => Content,
  ) {
    const shownIds = field.referenceShowComponentIds ?? []
    const columns = modelsOf((field.referenceWorksheetComponents ?? []) as Component[]).filter(
      ({ id }) => !shownIds.length || shownIds.includes(id),
    )
    const rows = (values[field.id] ?? []) as LinkedRecord[]
    return {
      name: withoutControls(field.name),
      columns: columns.map(({ name }) => withoutControls(name)),
      rows: rows.map(({ fields = {} }) => columns.map((column) => read(column, fields as FieldValues))),
    }
  }

  return {
    header: fields.map(({ name }) => withoutControls(name)),

    describe(record: StoredRecord): PrintedRecord {
      const values = presenter.showAllFields(worksheet, record)
      return {
        title: withoutControls(catalogue.titleOf(worksheet, record)),
        lines: fields
          .filter((field) => !isTable(field))
          .map((field) => ({ name: withoutControls(field.name), cell: readCell(field, values) })),
        tables: fields.filter(isTable).map((field) => readTable(field, values, readCell)),
      }
    },

    /** In one row. Numbers stay numbers, so that one can go on calculating; a sub-form has a line for each of its rows. */
    toRow(record: StoredRecord): Row {
      const values = presenter.showAllFields(worksheet, record)
      return fields.map((field) => {
        const value = values[field.id]
        if (typeof value === 'number') return value
        if (!isTable(field)) return readText(field, values)
        const { columns, rows } = readTable(field, values, readText)
        return rows.length ? [columns, ...rows].map((cells) => cells.join(' | ')).join('\n') : ''
      })
    },
  }
}

/** What people paste may hold signs that steer old machines. Office files can't, and nobody sees them. */
const withoutControls = (text: string) =>
  text.replace(/\r\n?/g, '\n').replace(/[^\t\n\u0020-\uD7FF\uE000-\uFFFD\u{10000}-\u{10FFFF}]/gu, '')
