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
import { mayReadField, type WorksheetRights } from '../worksheets/rights.ts'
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
  const own = worksheet && members.rightsIn(worksheet)
  if (!worksheet || !own) throw new Refusal(404, 'linkClosed')

  const isShared = (field: Component) =>
    field.readable !== false && mayReadField(own, field.id) && includes(field, worksheet)
  const rights = new Map<string, WorksheetRights>()
  for (const field of worksheet.components.filter(isShared)) {
    const linked = members.find(field.referenceWorksheetId)
    const linkedRights = linked && members.rightsIn(linked)
    if (!linkedRights) continue
    const columns = columnsOf(field)
    const isColumn = ({ id = '' }: Component) =>
      mayReadField(linkedRights, id) && (columns?.includes(id) ?? true)
    rights.set(linked.id, onlyFields(linked, isColumn, isForm && field.type === 'SUBFORM'))
  }
  rights.set(worksheet.id, onlyFields(worksheet, isShared, isForm))
  return openDesk(c, platform, worksheet.id, members.forGuests(rights))
}

/** What a field shows of the records that it links to. The rows of a sub-form are shown whole unless it says otherwise. */
function columnsOf(field: Component): readonly string[] | undefined {
  const chosen = field.referenceShowComponentIds ?? []
  return field.type === 'SUBFORM' && !chosen.length ? undefined : chosen
}

function onlyFields(
  { components }: StoredWorksheet,
  isShown: (field: Component) => boolean,
  isForm: boolean,
): WorksheetRights {
  const hidden = components.filter((field) => !isShown(field))
  const fields = Object.fromEntries(hidden.map(({ id = '' }) => [id, { read: false as const }]))
  return isForm ? { fields } : { fields, create: false, edit: 'NONE', delete: 'NONE' }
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
