import { isEqual, omit, partition, pick } from 'es-toolkit'
import { createRecalculationOrder } from '../../../src/core/defaults/order.ts'
import { findSources } from '../../../src/core/fields/dependencies.ts'
import { settingsOf } from '../../../src/core/fields/isType.ts'
import { mostRows } from '../../../src/core/fields/records.ts'
import type { Component, FieldValues, SubFormRow } from '../../../src/core/fields/types.ts'
import { newId } from '../../base/ids.ts'
import { Refusal } from '../../base/refusal.ts'
import { mayReadField, mayTouch, mayWriteField } from '../../worksheets/rights.ts'
import type { StoredWorksheet } from '../../worksheets/stored.ts'
import type { RecordDesk } from '../desk.ts'
import { takeNewOptions } from './newOptions.ts'
import { demandPresence } from './presence.ts'
import { neverSent, toStoredValue } from './submitted.ts'
import { findWithheld } from './withheld.ts'
import { findLinked, type StoredRecord } from '../table.ts'

/** A record on its way into the data. What the caller sent is in its place, what follows from it isn't yet. */
export interface Draft {
  worksheet: StoredWorksheet
  record: StoredRecord
  /** Absent for a new record. */
  before?: StoredRecord
  /** What the caller has filled in themselves, also if it says the same as before. None of that is left to the platform. */
  sentIds: string[]
  /** Fields that the caller may not fill in: the platform gives them their default value. */
  defaulted: string[]
  subForms: SubFormDraft[]
  /** The caller has added options to fields of the worksheet. */
  hasNewOptions: boolean
}

export interface SubFormDraft {
  component: Component
  worksheet: StoredWorksheet
  rows: Draft[]
  removed: StoredRecord[]
  /** If not, only the default value gives new rows. */
  mayAdd: boolean
  /** Rows are gone that the caller may not remove. Only another default value takes their place. */
  isReplaced: boolean
}

/** Where a draft comes from, unless it has just been filled in. */
interface Origin {
  /** A new row comes again after a lost answer. What its sender may not change in it stays as it is. */
  isResent?: boolean
  /** The values of another record may name people who have left since. */
  isCopy?: boolean
  /** The row and all that it holds come from the default value of its sub-form. */
  isGiven?: boolean
  /** The form of a task opens its sub-forms whole, whatever the worksheet says of them. */
  isTask?: boolean
}

/** What was sent for one record or row. */
interface Submission {
  desk: RecordDesk
  worksheet: StoredWorksheet
  sent: Record<string, unknown>
  before?: StoredRecord
  origin: Origin
  mayWrite(id: string): boolean
}

export function draftRecord(
  desk: RecordDesk,
  worksheet: StoredWorksheet,
  submitted: Record<string, unknown>,
  before?: StoredRecord,
  origin: Origin = {},
): Draft {
  const withheld = before || origin.isGiven ? [] : findWithheld(desk, worksheet, submitted)
  const sent: Record<string, unknown> = omit(submitted, withheld)
  const rights = desk.catalogue.rightsIn(worksheet)
  const isOpen = before && mayTouch(rights.edit, desk.catalogue.userId, before)
  const mayWrite = (id: string) => !before || (isOpen === true && mayWriteField(rights, id, 'edit'))

  const submission = { desk, worksheet, sent, before, origin, mayWrite }
  const { fields, followingIds, hasNewOptions } = takeValues(submission)
  const { subForms, locked } = takeRows(submission)
  const replacedIds = before ? findReplaced(worksheet, before.fields, fields, subForms, locked) : []
  return {
    worksheet,
    record: { ...(before ?? createRecord(desk)), fields },
    before,
    sentIds: Object.keys(sent).filter(mayWrite),
    defaulted: [...withheld, ...followingIds, ...replacedIds],
    subForms,
    hasNewOptions,
  }
}

/** The values of the record, and the fields that its author may not change, but that may follow from what they have changed. */
function takeValues({ desk, worksheet, sent, before, origin, mayWrite }: Submission) {
  const rights = desk.catalogue.rightsIn(worksheet)
  const fields = { ...before?.fields }
  const followingIds: string[] = []
  let hasNewOptions = false
  for (const component of worksheet.components) {
    const { id = '', type } = component
    if (type === 'SUBFORM' || !Object.hasOwn(sent, id) || neverSent.includes(type)) continue

    const chosen = mayWrite(id) ? takeNewOptions(component, sent[id]) : undefined
    if (chosen?.hasNew) hasNewOptions = true
    const value = toStoredValue(chosen ? chosen.value : sent[id], component, desk.context)
    // A form sends a field as empty when it never got to see what it holds, and a row with links that lead out of sight.
    const isUnseen = mayReadField(rights, id) ? desk.catalogue.leadsOutOfSight(component) : value === null
    if ((before && isUnseen) || isEqual(value, fields[id] ?? null)) continue

    if (mayWrite(id)) {
      if (!origin.isCopy && !origin.isGiven) demandPresence(desk, component, value, fields[id])
      fields[id] = value
    } else if (!origin.isResent) {
      demandSources(component)
      followingIds.push(id)
    }
  }
  return { fields, followingIds, hasNewOptions }
}

/** The rows of its sub-forms. Where they were changed without the right to it, the field is `locked`, and they stay as they were. */
function takeRows({ desk, worksheet, sent, before, origin, mayWrite }: Submission) {
  const locked: Component[] = []
  const subForms = worksheet.components.flatMap((component) => {
    const { id = '', type } = component
    if (type !== 'SUBFORM') return []
    const subForm = draftRows(desk, component, sent[id], before, pick(origin, ['isCopy', 'isTask']))
    if (mayWrite(id) || !isChanged(subForm)) return subForm
    demandSources(component)
    locked.push(component)
    return draftRows(desk, component, [], before)
  })
  return { subForms, locked }
}

/** The sub-forms that another default value fills in, since what that follows from has changed. Nothing else removes such rows. */
function findReplaced(
  worksheet: StoredWorksheet,
  before: FieldValues,
  fields: FieldValues,
  subForms: readonly SubFormDraft[],
  locked: readonly Component[],
): string[] {
  const replaced = subForms.flatMap(({ component, isReplaced }) => (isReplaced ? component : []))
  if (!locked.length && !replaced.length) return []
  const followers = findFollowers(worksheet, before, fields)
  const removed = replaced.find((field) => !followers.includes(field))
  if (removed) throw new Refusal(403, 'notAllowed', { field: removed.id })
  return locked.filter((field) => followers.includes(field)).map(({ id = '' }) => id)
}

function createRecord({ catalogue: { userId, author }, platform }: RecordDesk): StoredRecord {
  const createdAt = platform.now().toISOString()
  return {
    id: newId(),
    rowId: newId(),
    title: '',
    fields: {},
    createdBy: author,
    createdAt,
    lastModifiedBy: author,
    lastModifiedAt: createdAt,
    ownerBy: userId,
    creationKey: null,
  }
}

/** A form also sends what its defaults gave. In an old record, only those that follow other fields still change. */
function demandSources(component: Component): void {
  if (!findSources(component).length) throw new Refusal(403, 'notAllowed', { field: component.id })
}

/** What is calculated from fields that are other than before. */
function findFollowers(
  { components }: StoredWorksheet,
  before: FieldValues,
  fields: FieldValues,
): Component[] {
  const changed = Object.keys(fields).filter((id) => !isEqual(before[id], fields[id]))
  return createRecalculationOrder(components).after(changed)
}

/** Rows that the caller doesn't mention stay as they are. */
function draftRows(
  desk: RecordDesk,
  component: Component,
  value: unknown,
  before?: StoredRecord,
  { isCopy, isTask }: Origin = {},
): SubFormDraft {
  const { id = '' } = component
  const { allowCreateRecord, allowDeleteRecord } = (!isTask && settingsOf(component, 'SUBFORM')) || {}
  const worksheet = desk.catalogue.find(component.referenceWorksheetId)
  if (!worksheet) throw new Refusal(404, 'notFound')
  const stored = findLinked(desk.db, worksheet.id, before?.fields[id])
  // A row that the caller only looked at may have been deleted meanwhile, and isn't a new one.
  const sent = Array.isArray(value) ? value.filter(isSentRow) : []
  const changes = new Map(sent.map((row) => [row.rowId, row]))

  // The id that its form gave it tells a new row when it comes again after a lost answer.
  const resent = (row: StoredRecord) => changes.get(row.creationKey ?? '')
  const changeOf = (row: StoredRecord) => resent(row) ?? changes.get(row.rowId)
  const [removed, kept] = partition(stored, (row) => changeOf(row)?.operateType === 'DELETE')
  const known = new Set(stored.flatMap(({ rowId, creationKey }) => [rowId, creationKey]))
  const added = sent.filter(({ rowId, operateType }) => operateType !== 'DELETE' && !known.has(rowId))

  // A changed row was deleted meanwhile. Only one that its form has made comes first as a changed one.
  const isGone = ({ rowId, operateType }: SubFormRow) =>
    operateType === 'UPDATE' && !String(rowId).startsWith('T_')
  if (before && added.some(isGone)) throw new Refusal(400, 'notFound', { field: id })
  if (added.length && kept.length + added.length > mostRows) throw new Refusal(413, 'tooMuch', { field: id })

  const { userId } = desk.catalogue
  const rights = desk.catalogue.rightsIn(worksheet)
  const mayAdd = isCopy || (allowCreateRecord !== false && rights.create !== false)
  const mayRemove = (row: StoredRecord) => allowDeleteRecord !== false && mayTouch(rights.delete, userId, row)
  if (before && added.length && !mayAdd) demandSources(component)
  const isReplaced = !removed.every(mayRemove)
  const rows = [
    ...kept.map((row) => {
      const change = changeOf(row)
      return draftRecord(desk, worksheet, change ? valuesOf(change) : {}, row, {
        isResent: Boolean(resent(row)),
      })
    }),
    ...added.map((row) => draftNewRow(desk, worksheet, row, { isCopy })),
  ]
  return { component, worksheet, rows, removed, mayAdd, isReplaced }
}

export function draftNewRow(
  desk: RecordDesk,
  worksheet: StoredWorksheet,
  row: SubFormRow,
  origin: Origin,
): Draft {
  const draft = draftRecord(desk, worksheet, valuesOf(row), undefined, origin)
  draft.record.creationKey = row.rowId
  return draft
}

/** Others were only looked at. */
const isSentRow = (row: unknown): row is SubFormRow => Boolean((row as SubFormRow | null)?.operateType)

/** A row that once came from here still carries its old values under `fields`. */
const valuesOf = ({ fields, ...row }: SubFormRow) => ({ ...(fields as object | undefined), ...row })

const isChanged = ({ rows, removed }: SubFormDraft) =>
  removed.length > 0 || rows.some(({ before, record }) => !isEqual(before?.fields, record.fields))
