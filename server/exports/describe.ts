/*
 * Turns a stored record into what a reader sees of it: lines, cells and tables for paper, or one
 * row of a sheet. The fields are settled once, from the desk, its worksheet and the caller's
 * choice. After that, each record is opened to get its values together with the effects of its
 * form rules. Both ways then leave out what the rules hide and share the same helpers. Sub-forms
 * go through one table reader, which is handed the cell reader for paper and the text reader for
 * sheets.
 */
import { isType, WorksheetModel, type ComponentModel, type FieldValues } from '../../src/core/fields/index.ts'
import type { Attachment, Component, LinkedRecord } from '../../src/core/fields/types.ts'
import { readRichText, type RichTextFile } from '../../src/core/fields/richText.ts'
import { shownComponent } from '../../src/core/formulas/fields.ts'
import type { RuleResult } from '../../src/core/rules/businessRules.ts'
import type { RecordDesk } from '../records/desk.ts'
import { findShownField } from '../records/finding/currentValue.ts'
import { applyFormRules } from '../records/finding/formRules.ts'
import { valueInWords } from '../records/finding/valueInWords.ts'
import type { StoredRecord } from '../records/table.ts'
import { readFile } from '../site/attachments.ts'
import { nameFile, readContent } from './embeddedFiles.ts'
import { numberFormatOf } from './numberFormat.ts'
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

export interface Column {
  name: string
  /** Of its numbers. */
  format?: string
}

/** A record in one row of a sheet. */
export type Row = (string | number)[]

/**
 * An empty string stands for a code with nothing to say, an empty list for a field without
 * pictures. No kind carries a tag, so whoever writes a cell has to tell them apart by their shape.
 */
export type Cell = string | Picture[] | PrintedCode | RichText

/** Words with pictures between them. */
export interface RichText {
  parts: (string | Picture)[]
}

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
 * A record with its rules worked out. Rows of a sub-form stay a plain Source, since the rules of
 * the record around them decide on their columns.
 */
interface OpenRecord extends Source {
  rules: RuleResult
}

/** Puts records into the reader's words. `site` is where people reach them. */
export function createDescriber(
  desk: RecordDesk,
  site: string,
  isChosen: (fieldId: string) => boolean = () => true,
) {
  const { catalogue, worksheet, presenter, context } = desk
  // Fields that the reader may not see drop out here, for the record itself and for the columns of
  // its sub-forms alike.
  const modelsOf = (components: readonly Component[]) =>
    new WorksheetModel({ components: [...components] }, context).components.filter(
      ({ readable, type }) => readable && type !== 'DIVIDER',
    )
  // The headings of a sheet and the cells of its rows match by their position in this list, so
  // both have to be made from it.
  const fields = modelsOf(catalogue.shownFieldsOf(worksheet)).filter(({ id }) => isChosen(id))
  const isTable = ({ type }: ComponentModel) => type === 'SUBFORM'

  const readCodeOf = (field: ComponentModel<'DATA_BARCODE'>, { values, components, ...record }: Source) =>
    readCode(field, values[field.id] ?? null, findShownField(components, field), record, site)

  function readText(field: ComponentModel, source: Source): string {
    if (isType(field, 'DATA_BARCODE')) return withoutControls(readCodeOf(field, source))
    const value = source.values[field.id]
    // A rich text is taken apart only when its value is a string. An empty one that is null or
    // missing goes to valueInWords like the rest.
    if (typeof value !== 'string' || shownComponent(field).type !== 'RICH_TEXT') {
      return withoutControls(valueInWords(field, value))
    }
    const words = readRichText(value).map((part) => (typeof part === 'string' ? part : nameOf(part)))
    return withoutControls(words.join('\n'))
  }

  // A picture embedded in a text may have no name at all, and then goes by the translated word for
  // a picture.
  const nameOf = (file: RichTextFile) =>
    withoutControls(nameFile(desk.db, file) || context.translate('fm.components.fields.IMAGE'))

  /** A picture that is too large to print is named. */
  function readCell(field: ComponentModel, source: Source): Cell {
    if (isType(field, 'DATA_BARCODE')) {
      const code = drawCode(field, readCodeOf(field, source))
      // The `&&` leaves the text undefined for a code that leads to the record.
      return code ? { ...code, text: code.text && withoutControls(code.text) } : ''
    }
    const { type } = shownComponent(field)
    const value = source.values[field.id]
    if (type === 'RICH_TEXT' && typeof value === 'string') {
      const parts = readRichText(value).map((part) =>
        typeof part === 'string'
          ? withoutControls(part)
          : { name: nameOf(part), content: readContent(desk.db, part) },
      )
      return { parts }
    }
    if (type !== 'IMAGE' && type !== 'SIGNATURE') return readText(field, source)
    // Brings a single file, a list and nothing into one shape: one file becomes a list of one,
    // null an empty list.
    const files = [value ?? []].flat() as Attachment[]
    return files.map(({ id, name }) => ({ name: withoutControls(name), content: readFile(desk.db, id) }))
  }

  // Lets `read` decide what a cell is. The columns are picked once and each row is read along
  // them, so the cells line up with the names.
  function readTable<Content>(
    field: ComponentModel,
    { values, rules }: OpenRecord,
    read: (column: ComponentModel, row: Source) => Content,
  ) {
    const shownIds = field.referenceShowComponentIds ?? []
    const components = (field.referenceWorksheetComponents ?? []) as Component[]
    const effects = rules.columns[field.id]
    // An empty choice of columns means all of them. A column that no rule speaks of stays; only an
    // explicit false hides it.
    const columns = modelsOf(components).filter(
      ({ id }) => (!shownIds.length || shownIds.includes(id)) && effects?.[id]?.readable !== false,
    )
    const worksheetId = field.referenceWorksheetId ?? ''
    const rows = (values[field.id] ?? []) as LinkedRecord[]
    return {
      name: withoutControls(field.name),
      columns: columns.map(({ name }) => withoutControls(name)),
      rows: rows.map(({ id = '', fields: cells = {} }) => {
        // The row takes along all components of the sub-form, not just the shown columns, because
        // a code looks among them for the field it stands for.
        const row = { id, worksheetId, components, values: cells as FieldValues }
        return columns.map((column) => read(column, row))
      }),
    }
  }

  function open(record: StoredRecord): OpenRecord {
    const values = presenter.showAllFields(worksheet, record)
    return {
      id: record.id,
      worksheetId: worksheet.id,
      components: catalogue.fieldsOf(worksheet),
      values,
      rules: applyFormRules(desk, record, values),
    }
  }

  /** What a rule hides in the record's form is left out here, too. */
  const isShown = ({ id }: ComponentModel, { rules }: OpenRecord) => rules.fields[id]?.readable !== false

  return {
    columns: fields.map((field) => ({ name: withoutControls(field.name), format: numberFormatOf(field) })),

    describe(record: StoredRecord): PrintedRecord {
      const source = open(record)
      const shown = fields.filter((field) => isShown(field, source))
      return {
        title: withoutControls(catalogue.titleOf(worksheet, record)),
        lines: shown
          .filter((field) => !isTable(field))
          .map((field) => ({ name: withoutControls(field.name), cell: readCell(field, source) })),
        tables: shown.filter(isTable).map((field) => readTable(field, source, readCell)),
      }
    },

    /** In one row. Numbers stay numbers, so that one can go on calculating; a sub-form has a line for each of its rows. */
    toRow(record: StoredRecord): Row {
      const source = open(record)
      return fields.map((field) => {
        // The empty cell keeps the place. Without it, later values would move under the wrong
        // headings.
        if (!isShown(field, source)) return ''
        if (!isTable(field)) {
          const [value, words] = [source.values[field.id], readText(field, source)]
          // A number that reads as nothing gives an empty cell. Otherwise the bare number goes on,
          // and the format of its column adds units and commas.
          return typeof value === 'number' && words ? value : words
        }
        // Headings and rows share one cell, with `Product | Price` above `Sun hat | HK$ 75.00`.
        // Without rows, the headings are left out as well.
        const { columns, rows } = readTable(field, source, readText)
        return rows.length ? [columns, ...rows].map((cells) => cells.join(' | ')).join('\n') : ''
      })
    },
  }
}

/** Pasted texts may hold control characters. Nobody sees them, and an office file with one can't be opened. */
const withoutControls = (text: string) =>
  text.replace(/\r\n?/g, '\n').replace(/[^\t\n\u0020-\uD7FF\uE000-\uFFFD\u{10000}-\u{10FFFF}]/gu, '')
