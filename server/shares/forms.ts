import { difference, remove } from 'es-toolkit'
import type { Context } from 'hono'
import type { PublicFormSettings } from '../../src/api/types/shares.ts'
import { rowsOf } from '../../src/core/fields/records.ts'
import type { Component } from '../../src/core/fields/types.ts'
import { findCaretaker } from '../applications/caretaker.ts'
import { newId } from '../base/ids.ts'
import type { Platform } from '../platform.ts'
import type { RecordDesk } from '../records/desk.ts'
import { draftRecord, type Draft } from '../records/saving/draft.ts'
import { submitDraft } from '../records/saving/save.ts'
import { findCreated } from '../records/table.ts'
import { Catalogue } from '../worksheets/catalogue.ts'
import { readWorksheet } from '../worksheets/stored.ts'
import { openGuestDesk } from './guests.ts'
import type { PublicForm } from './store.ts'

const deviceFields = [
  'sourceComponentId',
  'browserComponentId',
  'equipmentComponentId',
  'systemComponentId',
  'ipAddressComponentId',
] as const

/** A form belongs to the organization: what it asks for stands in its settings, also after its author has left. */
export function openFormDesk(
  c: Context,
  platform: Platform,
  { worksheetId, releasedBy, settings }: PublicForm,
): RecordDesk {
  const { db } = platform
  const asked = settings.publicComponents?.map(({ componentId }) => componentId) ?? []
  const caretaker = findCaretaker(db, readWorksheet(db, worksheetId)!.applicationId, releasedBy)
  return openGuestDesk(c, platform, {
    worksheetId,
    members: new Catalogue(db, caretaker ?? '').withoutLimits(),
    isForm: true,
    includes: ({ id = '' }) => !asked.length || asked.includes(id),
  })
}

/** The answer to a form becomes a record: one, however often it arrives, as it was sent last. */
export async function takeAnswer(
  c: Context,
  desk: RecordDesk,
  { settings }: PublicForm,
  submitted: Record<string, unknown>,
): Promise<void> {
  const { db, worksheet } = desk
  const creationKey = c.req.header('idempotency-key') ?? newId()
  const known = findCreated(db, worksheet.id, creationKey, '')
  const draft = draftRecord(desk, worksheet, withoutUnasked(desk, submitted), known)
  removeFormerRows(draft, submitted)
  const device = readDevice(c, settings, submitted)
  draft.defaulted = difference(draft.defaulted, Object.keys(device))
  Object.assign(draft.record.fields, device)
  if (!known) draft.record.creationKey = creationKey
  await submitDraft(desk, draft)
}

/** Each answer is whole: rows that it had when it came first, and no longer has, are gone. */
function removeFormerRows({ subForms }: Draft, submitted: Record<string, unknown>) {
  for (const { component, rows, removed } of subForms) {
    const sent = new Set(rowsOf(submitted[component.id ?? '']).map(({ rowId }) => rowId))
    const former = remove(rows, ({ record }) => !sent.has(record.creationKey ?? ''))
    removed.push(...former.flatMap(({ before }) => before ?? []))
  }
}

function withoutUnasked({ catalogue, worksheet }: RecordDesk, submitted: Record<string, unknown>) {
  const asked = catalogue.fieldsOf(worksheet).filter(({ readable }: Component) => readable)
  const ids = new Set(asked.map(({ id }) => id))
  return Object.fromEntries(Object.entries(submitted).filter(([id]) => ids.has(id)))
}

const longestMark = 200

/** Where the answer came from. The phone tells its kind; the address is the one that the request had. */
function readDevice(c: Context, settings: PublicFormSettings, submitted: Record<string, unknown>) {
  const marks: Record<string, string> = {}
  for (const name of deviceFields) {
    const id = settings[name]
    const text = name === 'ipAddressComponentId' ? addressOf(c) : submitted[id ?? '']
    if (id && typeof text === 'string') marks[id] = text.slice(0, longestMark)
  }
  return marks
}

export const addressOf = ({ env }: Context): string => env?.incoming?.socket?.remoteAddress ?? ''
