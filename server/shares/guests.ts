import { mapValues, omit } from 'es-toolkit'
import type { Context } from 'hono'
import type { Worksheet, WorksheetRecord } from '../../src/api/types/worksheets.ts'
import { settingsOf } from '../../src/core/fields/isType.ts'
import { peopleTypes } from '../../src/core/fields/models/people.ts'
import type { Component } from '../../src/core/fields/types.ts'
import type { RuleEffects } from '../../src/core/rules/index.ts'
import { findCaretaker } from '../applications/caretaker.ts'
import { Refusal } from '../base/refusal.ts'
import type { Platform } from '../platform.ts'
import { openDesk, type RecordDesk } from '../records/desk.ts'
import { applyFormRules } from '../records/finding/formRules.ts'
import type { StoredRecord } from '../records/table.ts'
import { Catalogue } from '../worksheets/catalogue.ts'
import { onlyReadable } from '../worksheets/readable.ts'
import { linkedFrom, onlyFields, withRows } from '../worksheets/reach.ts'
import { mayReadField, readOnly, type WorksheetRights } from '../worksheets/rights.ts'
import type { StoredWorksheet } from '../worksheets/stored.ts'
import { listViews } from '../worksheets/views.ts'

interface Offer {
  worksheetId: string
  /** The worksheets as the member sees them who shares. Nobody sees more through them. */
  members: Catalogue
  /** Where the shared worksheet itself has other limits. */
  limits?: WorksheetRights
  /** Which of the worksheet's fields belong to the offer. */
  includes(field: Component, worksheet: StoredWorksheet): boolean
  /** Strangers fill it in: fields that name people are left out, so that they don't learn who works here. */
  isForm?: boolean
}

/** Lays out one worksheet for somebody who came by a link: the shared fields, their rows, and the records that they link. */
export function openGuestDesk(
  c: Context,
  platform: Platform,
  { worksheetId, members, limits: ownLimits, includes, isForm = false }: Offer,
): RecordDesk {
  const worksheet = members.find(worksheetId)
  const limits = worksheet && (ownLimits ?? members.rightsIn(worksheet))
  if (!limits || limits.see === false || !members.opensApplicationOf(worksheet)) {
    throw new Refusal(404, 'linkClosed')
  }

  const isOffered = (field: Component) =>
    !(isForm && peopleTypes.includes(field.type)) && !members.leadsOutOfSight(field)
  const isShared = (field: Component) =>
    field.readable !== false &&
    mayReadField(limits, field.id) &&
    isOffered(field) &&
    includes(field, worksheet)
  const rights = { ...onlyFields(worksheet, isShared), ...(!isForm && readOnly) }
  const own = withRows(members, worksheet, rights, isOffered)
  const linked = linkedFrom(members, own, { isOffered })
  const named = linkedFrom(members, linked, { isOffered, namedIn: own })

  const guests = members.forGuests()
  return openDesk(c, platform, worksheet.id, guests.within(own, guests.within(linked, guests.within(named))))
}

/** The definition of a worksheet, as far as it was shared. */
export function describeForGuests({ catalogue, worksheet, db }: RecordDesk, viewId?: string): Worksheet {
  const { id, applicationId, name, icon, businessRules } = worksheet
  const components = onlyReadable(catalogue.fieldsOf(worksheet), { withTitles: true })
  const shown = new Set(components.map((field) => field.id))
  return {
    id,
    applicationId,
    name,
    type: 'WORKSHEET',
    icon,
    components,
    // Of the others, strangers learn no more than that they are there.
    views: listViews(db, worksheet).map((view) => ({
      id: view.id,
      type: view.type,
      name: view.id === viewId ? view.name : '',
      components: view.components?.filter(({ componentId }) => shown.has(componentId)),
    })),
    businessRules,
    worksheetPermission: catalogue.describeRightsIn(worksheet),
  }
}

export const showToGuests = (desk: RecordDesk, record: StoredRecord, hidden: string[] = []) =>
  toShared(desk.presenter.showInList(desk.worksheet, record), hidden)

/** The page of a shared record doesn't say what the form hides from members, either. */
export const showPageToGuests = (desk: RecordDesk, record: StoredRecord) =>
  toShared(desk.presenter.showOnPage(desk.worksheet, record), findHidden(desk, record).fields)

const toShared = ({ id, rowId, title, fields }: WorksheetRecord, hidden: string[]): WorksheetRecord => ({
  id,
  rowId,
  title,
  fields: omit(fields, hidden),
})

/** What the rules of its form hide. The phone can't tell by itself where a rule asks for fields that aren't shared. */
export function findHidden(shown: RecordDesk, record: StoredRecord) {
  const desk = shown.withoutLimits()
  const values = desk.presenter.showAllFields(desk.worksheet, record)
  const { fields, columns } = applyFormRules(desk, record, values)
  const hiddenIn = (effects: Record<string, RuleEffects>) =>
    Object.keys(effects).filter((id) => effects[id]?.readable === false)
  return { fields: hiddenIn(fields), columns: mapValues(columns, hiddenIn) }
}

/**
 * Where the code on a record leads: to the fields that the code's field names, or to all that every role may read. The phone
 * is told which of them there are, and finds out itself what to show.
 */
export function openScannedCode(c: Context, platform: Platform, worksheetId: string, codeId: string) {
  const { db } = platform
  const worksheet = new Catalogue(db, '').find(worksheetId)
  const code = worksheet?.components.find(({ id }) => id === codeId)
  if (!worksheet || !code || settingsOf(code, 'DATA_BARCODE')?.dataSourceType !== 'RECORD_LINK') {
    throw new Refusal(404, 'notFound')
  }
  const chosen = code.referenceShowComponentIds ?? []
  const members = Catalogue.forAnybody(db, findCaretaker(db, worksheet.applicationId) ?? '')
  const common = members.rightsIn(worksheet)
  const openWith = (includes: (field: Component) => boolean) =>
    openGuestDesk(c, platform, { worksheetId, members, limits: chosen.length ? {} : common, includes })
  return {
    desk: openWith(({ id = '' }) => !chosen.length || chosen.includes(id)),
    described: openWith(({ id = '' }) => chosen.includes(id) || mayReadField(common, id)),
  }
}
