/*
 * Turns the stored log of one record into sentences for one reader. listHistory reads the rows,
 * has an update told by the describer and a download by describeDownload, and leaves out entries
 * for which no text comes back. The describer runs both sides of a change through the presenter
 * before it words them, and calls itself for the changed rows of a sub-form. The creation isn't
 * taken from the log but from the record itself, and closes the list.
 */
import { mapValues, memoize } from 'es-toolkit'
import type { OperationLog } from '../../src/api/types/worksheets.ts'
import {
  WorksheetModel,
  type ComponentModel,
  type FieldValue,
  type FieldValues,
} from '../../src/core/fields/index.ts'
import type { AppLocale } from '../../src/core/context.ts'
import { visitorNames } from '../users/visitor.ts'
import type { StoredWorksheet } from '../worksheets/stored.ts'
import type { RecordDesk } from './desk.ts'
import { valueInWords } from './finding/valueInWords.ts'
import type { LoggedChanges, LoggedRow } from './saving/log.ts'
import type { StoredRecord } from './table.ts'

/** The phone shows a few lines of an entry. */
const mostRows = 20

type Event = 'RECORD_UPDATE' | 'RECORD_EXPORT_ATTACHMENT'

/**
 * `data` is JSON whose shape depends on the event: an update holds its changes by field id, a
 * download holds the field's id and name with the old and new value.
 */
interface LogRow {
  event: Event
  data: string
  operationBy: string
  operationAt: string
}

const texts: Record<'created' | 'deleted' | 'downloaded' | 'nothing' | 'row', Record<AppLocale, string>> = {
  created: {
    'en-us': 'Created this record',
    id: 'Membuat catatan ini',
    'zh-hk': '創建了此記錄',
    'zh-cn': '创建了此记录',
  },
  deleted: {
    'en-us': 'a deleted record',
    id: 'catatan yang telah dihapus',
    'zh-hk': '已刪除的記錄',
    'zh-cn': '已删除的记录',
  },
  downloaded: {
    'en-us': 'Downloaded a file:',
    id: 'Mengunduh berkas:',
    'zh-hk': '下載了文件：',
    'zh-cn': '下载了文件：',
  },
  nothing: { 'en-us': 'nothing', id: 'kosong', 'zh-hk': '空', 'zh-cn': '空' },
  row: { 'en-us': 'a row', id: 'satu baris', 'zh-hk': '一行', 'zh-cn': '一行' },
}

/** Who did what to a record, the latest first, in the reader's language and as far as they may read its fields. */
export function listHistory(desk: RecordDesk, record: StoredRecord, language: AppLocale): OperationLog[] {
  const { db, presenter } = desk
  // Entries of the same moment are told apart by rowid, so that the one inserted later still comes
  // first.
  const rows = db.all<LogRow>(
    'SELECT * FROM recordLogs WHERE recordId = ? ORDER BY operationAt DESC, rowid DESC',
    [record.id],
  )
  // One describer serves all entries, so the worksheet models it remembers are built once and not
  // again for each row.
  const describe = createDescriber(desk, language)
  const nameOf = (userId: string) =>
    presenter.directory.findPerson(userId)?.nickname ?? visitorNames[language]
  const readable = desk.catalogue.fieldsOf(desk.worksheet).filter((field) => field.readable)
  const entries = rows.flatMap(({ event, data, operationBy, operationAt }): OperationLog[] => {
    const details = JSON.parse(data)
    // Only downloads name a single field in this way. For updates the describer itself skips the
    // fields that aren't readable, and returns "" when none is left.
    const isOpen = readable.some((field) => field.id === details.componentId)
    const detail =
      event === 'RECORD_UPDATE'
        ? describe(desk.worksheet, record, details)
        : isOpen && describeDownload(details, language)
    // What happened to fields that the reader may not read isn't told.
    return detail ? [{ operationAt, operationBy: { nickname: nameOf(operationBy) }, detail }] : []
  })
  return [
    ...entries,
    {
      operationAt: record.createdAt,
      operationBy: { nickname: nameOf(record.createdBy) },
      detail: texts.created[language],
    },
  ]
}

/** A sign that has a text written backwards would turn what the log says behind it, too. */
const directions = /[\u202A-\u202E\u2066-\u2069]/g

/**
 * "Status: New → Won; Orders: − SO-1, + SO-2; Goods: + Paper, Pens (Quantity: 2 → 3)"; a field that shows no words is
 * only named.
 */
function createDescriber({ catalogue, presenter, context }: RecordDesk, language: AppLocale) {
  // Remembered by the worksheet object, because the same sheet comes up again for each entry and
  // for each changed row of a sub-form.
  const modelOf = memoize(
    (worksheet: StoredWorksheet) =>
      new WorksheetModel({ components: catalogue.shownFieldsOf(worksheet) }, context),
  )

  return function describe(worksheet: StoredWorksheet, record: StoredRecord, changes: LoggedChanges): string {
    // Each side becomes a copy of the record that holds nothing but the logged fields. A side that
    // the log leaves out counts as null, so a field filled for the first time reads "nothing →
    // New".
    const [before, after] = (['before', 'after'] as const).map((side) => {
      const fields = mapValues(changes, (change) => change[side] ?? null)
      return presenter.showAllFields(worksheet, { ...record, fields })
    }) as [FieldValues, FieldValues]

    return modelOf(worksheet)
      .components.filter(({ id, readable }) => readable && id in changes)
      .flatMap((field) => {
        // A change with rows belongs to a sub-form. If none of its rows has anything to tell, the
        // field isn't even named, unlike the fields below.
        const change = changes[field.id]!
        if (change.rows) {
          const rows = describeRows(field.referenceWorksheetId, change.rows)
          return rows ? `${field.name}: ${rows}` : []
        }
        // The logged value goes along with the shown one, since only a comparison of the two
        // reveals links that can no longer be shown.
        const words = [
          describeValue(field, before[field.id], change.before),
          describeValue(field, after[field.id], change.after),
        ]
        // Of many links, the log holds those that came and went. The others are still there.
        if (field.type === 'REFERENCE_RECORD' && field.referenceRecordType === 'MULTIPLE') {
          // Index 0 is what was taken away and 1 what was added. With nothing before and SO-2
          // after, only "+ SO-2" is told; the word for nothing serves as the mark of an empty
          // side.
          const told = ['−', '+'].flatMap((sign, side) =>
            words[side] === texts.nothing[language] ? [] : `${sign} ${words[side]}`,
          )
          return told.length ? `${field.name}: ${told.join(', ')}` : field.name
        }
        // Equal words on both sides would read as no change at all, "nothing → nothing" for
        // example, so the name stands alone.
        return words[0] === words[1] ? field.name : `${field.name}: ${words.join(' → ')}`
      })
      .join('; ')

    function describeValue(field: ComponentModel, value?: FieldValue, logged?: FieldValue): string {
      const words = valueInWords(field, value).replace(directions, '')
      // Three logged links of which the presenter shows one give "SO-1,a deleted record". The
      // phrase is added once, however many are gone.
      const isIncomplete = field.type === 'REFERENCE_RECORD' && countLinks(value) < countLinks(logged)
      const told = [words, isIncomplete && texts.deleted[language]].filter(Boolean)
      return told.join(',') || texts.nothing[language]
    }

    function describeRows(worksheetId: string | undefined, rows: readonly LoggedRow[]): string {
      const rowWorksheet = catalogue.find(worksheetId)
      // A row's logged title is the content of its title field, so it is told only to those who
      // may read that field; others get "a row".
      const titleField = rowWorksheet && catalogue.fieldsOf(rowWorksheet).find(({ titleFlag }) => titleFlag)
      const told = rows.slice(0, mostRows).flatMap(({ title, changes: change }) => {
        const name = (titleField?.readable && title) || texts.row[language]
        if (change === 'ADDED') return `+ ${name}`
        if (change === 'REMOVED') return `− ${name}`
        // Neither added nor removed, so `change` holds the row's own changes by field id, in the
        // same form that describe takes. A row whose changes the reader may not read is left out.
        const details = rowWorksheet && describe(rowWorksheet, record, change)
        return details ? `${name} (${details})` : []
      })
      // Of 25 rows the first 20 are looked at and "…" stands for the rest. Without any told row
      // the text stays empty, which the caller relies on to drop the field.
      return [...told, ...(told.length && rows.length > mostRows ? ['…'] : [])].join(', ')
    }
  }
}

/**
 * A single id counts as 1, a list as its length, and null or undefined as 0.
 */
const countLinks = (links?: FieldValue) => [links ?? []].flat().length

function describeDownload(
  { oldValue, newValue, componentName }: Record<string, unknown>,
  language: AppLocale,
) {
  // The values come from the client and may be of any type, so the first text that isn't empty is
  // taken: the new value, then the old one, then the field's name.
  const name = [newValue, oldValue, componentName].find((text) => text && typeof text === 'string')
  return `${texts.downloaded[language]} ${String(name ?? '')}`
}
