import { isEqual } from 'es-toolkit'
import type { OperationLog } from '../../src/api/types/worksheets.ts'
import { computedTypes } from '../../src/core/defaults/index.ts'
import { hasValue, WorksheetModel, type FieldValue, type FieldValues } from '../../src/core/fields/index.ts'
import { newId } from '../base/ids.ts'
import type { Language } from '../base/language.ts'
import type { StoredWorksheet } from '../worksheets/stored.ts'
import type { RecordDesk } from './desk.ts'
import type { StoredRecord } from './table.ts'

type Event = 'RECORD_UPDATE' | 'RECORD_EXPORT_ATTACHMENT'

interface LogRow {
  id: string
  event: Event
  data: string
  operationBy: string
  operationAt: string
}

/** What a field held, and what it holds since. */
type Changes = Record<string, { before: FieldValue; after: FieldValue }>

const texts: Record<'created' | 'downloaded' | 'nothing' | 'visitor', Record<Language, string>> = {
  created: {
    'en-US': 'Created this record',
    id: 'Membuat catatan ini',
    'zh-HK': '建立了此記錄',
    'zh-CN': '创建了此记录',
  },
  downloaded: {
    'en-US': 'Downloaded a file:',
    id: 'Mengunduh berkas:',
    'zh-HK': '下載了檔案：',
    'zh-CN': '下载了文件：',
  },
  nothing: { 'en-US': 'nothing', id: 'kosong', 'zh-HK': '空', 'zh-CN': '空' },
  visitor: { 'en-US': 'A visitor', id: 'Pengunjung', 'zh-HK': '訪客', 'zh-CN': '访客' },
}

/** Keeps what somebody has changed in a record. What is calculated follows from that. */
export function logChange(
  { db, platform, catalogue }: RecordDesk,
  worksheet: StoredWorksheet,
  before: StoredRecord,
  after: StoredRecord,
): void {
  const changed = worksheet.components.filter(
    ({ id = '', type }) =>
      !computedTypes.includes(type) && !isEqual(before.fields[id] ?? null, after.fields[id] ?? null),
  )
  if (!changed.length) return
  const changes: Changes = Object.fromEntries(
    changed.map(({ id = '' }) => [
      id,
      { before: before.fields[id] ?? null, after: after.fields[id] ?? null },
    ]),
  )
  db.insert('recordLogs', {
    id: newId(),
    worksheetId: worksheet.id,
    recordId: after.id,
    event: 'RECORD_UPDATE',
    data: JSON.stringify(changes),
    operationBy: catalogue.userId,
    operationAt: platform.now().toISOString(),
  })
}

/** Who did what to a record, the latest first, in the reader's language and as far as they may read its fields. */
export function listHistory(desk: RecordDesk, record: StoredRecord, language: Language): OperationLog[] {
  const { db, presenter } = desk
  const rows = db.all<LogRow>(
    'SELECT * FROM recordLogs WHERE recordId = ? ORDER BY operationAt DESC, rowid DESC',
    [record.id],
  )
  const describeChanges = createDescriber(desk, record, language)
  const nameOf = (userId: string) =>
    presenter.directory.findMember(userId)?.nickname ?? texts.visitor[language]
  const entries = rows.map(({ id, event, data, operationBy, operationAt }): OperationLog => {
    const details = JSON.parse(data)
    const detail = event === 'RECORD_UPDATE' ? describeChanges(details) : describeDownload(details, language)
    return { id, operationAt, operationBy: { nickname: nameOf(operationBy) }, detail }
  })
  return [
    ...entries,
    {
      id: record.id,
      operationAt: record.createdAt,
      operationBy: { nickname: nameOf(record.createdBy) },
      detail: texts.created[language],
    },
  ]
}

/** "Status: New → Won"; a field that shows no words is only named. */
function createDescriber(desk: RecordDesk, record: StoredRecord, language: Language) {
  const { catalogue, worksheet, presenter, context } = desk
  const model = new WorksheetModel({ components: catalogue.fieldsOf(worksheet) }, context)
  const show = (fields: FieldValues) => presenter.showAllFields(worksheet, { ...record, fields })

  return (changes: Changes): string => {
    const side = (name: 'before' | 'after') =>
      show(Object.fromEntries(Object.entries(changes).map(([id, change]) => [id, change[name]])))
    const [before, after] = [side('before'), side('after')]
    return model.components
      .filter(({ id, readable }) => readable && id in changes)
      .map((field) => {
        const words = [before, after].map((values) => {
          const value = values[field.id]
          return hasValue(value) ? field.formatString(value) : texts.nothing[language]
        })
        return words[0] === words[1] ? field.name : `${field.name}: ${words.join(' → ')}`
      })
      .join('; ')
  }
}

function describeDownload(
  { oldValue, newValue, componentName }: Record<string, unknown>,
  language: Language,
) {
  const named = [newValue, oldValue]
    .flat()
    .find((file) => typeof (file as { name?: unknown })?.name === 'string')
  return `${texts.downloaded[language]} ${(named as { name: string } | undefined)?.name ?? componentName ?? ''}`
}
