import {
  hasValue,
  isType,
  WorksheetModel,
  type ComponentModel,
  type FieldValues,
} from '../../src/core/fields/index.ts'
import type { Attachment, Component, LinkedRecord } from '../../src/core/fields/types.ts'
import type { RecordDesk } from '../records/desk.ts'
import { findShownField } from '../records/finding/currentValue.ts'
import { valueInWords } from '../records/finding/valueInWords.ts'
import type { StoredRecord } from '../records/table.ts'
import { readFile } from '../site/attachments.ts'
import { drawCode, readCode, type CodedRecord, type PrintedCode } from './codes.ts'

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

export type Cell = string | Picture[] | PrintedCode

export interface Picture {
  name: string
  content: Uint8Array
}

/** A record, or a row of its sub-form. */
interface Source extends CodedRecord {
  values: FieldValues
  components: readonly Component[]
}

/**
 * Puts records into the reader's words. `site` is where people reach them. `chosenIds`: a template names some of the
 * fields; none means all.
 */
export function createDescriber(desk: RecordDesk, site: string, chosenIds: readonly string[] = []) {
  const { catalogue, worksheet, presenter, context } = desk
  const modelsOf = (components: readonly Component[]) =>
    new WorksheetModel({ components: [...components] }, context).components.filter(
      ({ readable, type }) => readable && type !== 'DIVIDER',
    )
  const fields = modelsOf(catalogue.shownFieldsOf(worksheet)).filter(
    ({ id }) => !chosenIds.length || chosenIds.includes(id),
  )
  const isTable = ({ type }: ComponentModel) => type === 'SUBFORM'

  const readCodeOf = (field: ComponentModel<'DATA_BARCODE'>, { values, components, ...record }: Source) =>
    readCode(field, values[field.id] ?? null, findShownField(components, field), record, site)

  function readText(field: ComponentModel, source: Source): string {
    if (isType(field, 'DATA_BARCODE')) return withoutControls(readCodeOf(field, source))
    const value = source.values[field.id]
    return hasValue(value) ? withoutControls(valueInWords(field, value)) : ''
  }

  /** A picture that is too large to print is named. */
  function readCell(field: ComponentModel, source: Source): Cell {
    if (isType(field, 'DATA_BARCODE')) {
      const code = drawCode(field, readCodeOf(field, source))
      return code ? { ...code, text: code.text && withoutControls(code.text) } : ''
    }
    const { type } = field.referenceComponent ?? field
    if (type !== 'IMAGE' && type !== 'SIGNATURE') return readText(field, source)
    const files = [source.values[field.id] ?? []].flat() as Attachment[]
    return files.map(({ id, name }) => ({ name: withoutControls(name), content: readFile(desk.db, id) }))
  }

  function readTable<Content>(
    field: ComponentModel,
    values: FieldValues,
    read: (column: ComponentModel, row: Source) => Content,
  ) {
    const shownIds = field.referenceShowComponentIds ?? []
    const components = (field.referenceWorksheetComponents ?? []) as Component[]
    const columns = modelsOf(components).filter(({ id }) => !shownIds.length || shownIds.includes(id))
    const worksheetId = field.referenceWorksheetId ?? ''
    const rows = (values[field.id] ?? []) as LinkedRecord[]
    return {
      name: withoutControls(field.name),
      columns: columns.map(({ name }) => withoutControls(name)),
      rows: rows.map(({ id = '', fields = {} }) => {
        const row = { id, worksheetId, components, values: fields as FieldValues }
        return columns.map((column) => read(column, row))
      }),
    }
  }

  const open = (record: StoredRecord): Source => ({
    id: record.id,
    worksheetId: worksheet.id,
    components: catalogue.fieldsOf(worksheet),
    values: presenter.showAllFields(worksheet, record),
  })

  return {
    header: fields.map(({ name }) => withoutControls(name)),

    describe(record: StoredRecord): PrintedRecord {
      const source = open(record)
      return {
        title: withoutControls(catalogue.titleOf(worksheet, record)),
        lines: fields
          .filter((field) => !isTable(field))
          .map((field) => ({ name: withoutControls(field.name), cell: readCell(field, source) })),
        tables: fields.filter(isTable).map((field) => readTable(field, source.values, readCell)),
      }
    },

    /** In one row. Numbers stay numbers, so that one can go on calculating; a sub-form has a line for each of its rows. */
    toRow(record: StoredRecord): Row {
      const source = open(record)
      return fields.map((field) => {
        const value = source.values[field.id]
        if (typeof value === 'number') return value
        if (!isTable(field)) return readText(field, source)
        const { columns, rows } = readTable(field, source.values, readText)
        return rows.length ? [columns, ...rows].map((cells) => cells.join(' | ')).join('\n') : ''
      })
    },
  }
}

/** Pasted texts may hold control characters. Nobody sees them, and an office file with one can't be opened. */
const withoutControls = (text: string) =>
  text.replace(/\r\n?/g, '\n').replace(/[^\t\n\u0020-\uD7FF\uE000-\uFFFD\u{10000}-\u{10FFFF}]/gu, '')
