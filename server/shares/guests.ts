import { omit } from 'es-toolkit'
import type { Context } from 'hono'
import type { Worksheet, WorksheetRecord } from '../../src/api/types/worksheets.ts'
import { settingsOf } from '../../src/core/fields/isType.ts'
import type { Component } from '../../src/core/fields/types.ts'
import { Refusal } from '../base/refusal.ts'
import type { Platform } from '../platform.ts'
import { openDesk, type RecordDesk } from '../records/desk.ts'
import type { StoredRecord } from '../records/table.ts'
import { Catalogue } from '../worksheets/catalogue.ts'
import { onlyReadable } from '../worksheets/readable.ts'
import { onlyFields, withLinks, withRows } from '../worksheets/reach.ts'
import { mayReadField, readOnly } from '../worksheets/rights.ts'
import type { StoredWorksheet } from '../worksheets/stored.ts'
import { systemColumnIds } from '../worksheets/systemColumns.ts'
import { listViews } from '../worksheets/views.ts'

interface Offer {
  worksheetId: string
  /** The member who shares. Nobody sees more through them than they do themselves. */
  sharedBy: string
  viewId?: string
  /** Which of the worksheet's fields belong to the offer. */
  includes(field: Component, worksheet: StoredWorksheet): boolean
  /** Strangers fill it in. No route lets them at any record but the one that their answer becomes. */
  isForm?: boolean
}

/** Lays out one worksheet for somebody who came by a link: the shared fields, and what these lead to. */
export function openGuestDesk(
  c: Context,
  platform: Platform,
  { worksheetId, sharedBy, includes, isForm = false }: Offer,
): RecordDesk {
  const members = new Catalogue(platform.db, sharedBy)
  const worksheet = members.find(worksheetId)
  if (!worksheet || !members.sees(worksheet)) throw new Refusal(404, 'linkClosed')

  const own = members.rightsIn(worksheet)
  const isShared = (field: Component) =>
    field.readable !== false && mayReadField(own, field.id) && includes(field, worksheet)
  const rights = { ...onlyFields(worksheet, isShared), ...(!isForm && readOnly) }
  const reach = withLinks(members, withRows(members, worksheet, rights))
  return openDesk(c, platform, worksheet.id, members.within(reach, true))
}

/** The definition of a worksheet, as far as it was shared. */
export function describeForGuests({ catalogue, worksheet, db }: RecordDesk, viewId?: string): Worksheet {
  const { id, applicationId, name, icon, iconColor, businessRules } = worksheet
  const components = onlyReadable(catalogue.fieldsOf(worksheet))
  const shown = new Set(components.map((field) => field.id))
  const views = listViews(db, worksheet).filter((view) => view.id === viewId)
  return {
    id,
    applicationId,
    name,
    type: 'WORKSHEET',
    icon,
    iconColor,
    components,
    views: views.map((view) => ({
      id: view.id,
      name: view.name,
      type: view.type,
      components: view.components?.filter(({ componentId }) => shown.has(componentId)),
    })),
    businessRules,
    worksheetPermission: catalogue.describeRightsIn(worksheet),
  }
}

/** A shared record says nothing of the people who keep it, and has no title when that is a field of its own. */
export function showToGuests(
  { catalogue, worksheet, presenter }: RecordDesk,
  record: StoredRecord,
  place: 'list' | 'page',
): WorksheetRecord {
  const { id, rowId, title, fields } =
    place === 'list' ? presenter.showInList(worksheet, record) : presenter.showOnPage(worksheet, record)
  const titleField = catalogue.fieldsOf(worksheet).find(({ titleFlag }) => titleFlag)
  return { id, rowId, title: titleField?.readable ? title : '', fields: omit(fields, systemColumnIds) }
}

/** Where the code on a record leads: to the fields that the code's field names, or to all. */
export function openScannedCode(
  c: Context,
  platform: Platform,
  worksheetId: string,
  codeId: string,
): RecordDesk {
  const { db } = platform
  const worksheet = new Catalogue(db, '').find(worksheetId)
  const code = worksheet?.components.find(({ id }) => id === codeId)
  if (!worksheet || !code || settingsOf(code, 'DATA_BARCODE')?.dataSourceType !== 'RECORD_LINK') {
    throw new Refusal(404, 'notFound')
  }
  const owner = db.get<{ ownerBy: string }>('SELECT ownerBy FROM applications WHERE id = ?', [
    worksheet.applicationId,
  ])
  const chosen = code.referenceShowComponentIds ?? []
  return openGuestDesk(c, platform, {
    worksheetId,
    sharedBy: owner?.ownerBy ?? '',
    includes: ({ id = '' }) => !chosen.length || chosen.includes(id),
  })
}
