import type { Context } from 'hono'
import { Refusal } from '../base/refusal.ts'
import type { Platform } from '../platform.ts'
import type { RecordDesk } from '../records/desk.ts'
import { selectRecords } from '../records/finding/list.ts'
import { findRecord, leadTo } from '../records/reading.ts'
import type { StoredRecord } from '../records/table.ts'
import { Catalogue } from '../worksheets/catalogue.ts'
import { findView } from '../worksheets/views.ts'
import { openFormDesk } from './forms.ts'
import { openGuestDesk, openScannedCode } from './guests.ts'
import { findOpenForm, findOpenShare, type Share } from './store.ts'

/** What one link opens. */
export interface Visit {
  desk: RecordDesk
  /** What the phone is told of the worksheet, where that is more than it may read. */
  described?: RecordDesk
  viewId?: string
  /** What the phone calls the worksheet, where that isn't its id. */
  alias?: string
  /** A form: whoever fills it in chooses from the records that its fields may link to. */
  isForm?: true
  list(keywords?: string): StoredRecord[]
  /** A record, or a row of one. Refuses those that the link doesn't lead to. */
  find(recordId: string, worksheetId?: string): StoredRecord
}

/** Finds out by which link a request comes: that of a record or view, that of a form, or the code on a record. */
export function enter(c: Context, platform: Platform): Visit {
  const { shareId, recordShareId = shareId, publicFormId, componentId, worksheetId } = c.req.query()
  if (publicFormId) return enterForm(openFormDesk(c, platform, findOpenForm(platform.db, publicFormId, 'id')))
  if (componentId) return enterByCode(openScannedCode(c, platform, worksheetId ?? '', componentId))
  const share = findOpenShare(platform, recordShareId ?? '')
  if (!knowsCode(c, share)) throw new Refusal(403, 'enterLinkCode')
  return enterShare(c, platform, share)
}

/**
 * Phones say the code of a link once. They are then told a name for its worksheet that nobody can guess, and each of their
 * requests shows by this name that they knew the code.
 */
const knowsCode = ({ req }: Context, { password, alias }: Share) =>
  !password || [req.param('id'), req.query('worksheetId')].includes(alias)

export function enterShare(c: Context, platform: Platform, share: Share): Visit {
  const { worksheetId, viewId, sharedBy, type, recordId, password, alias } = share
  const members = new Catalogue(platform.db, sharedBy)
  const worksheet = members.opens(worksheetId) ? members.find(worksheetId) : undefined
  const view = worksheet && findView(platform.db, worksheet, viewId)
  // The view says which records and fields are shared. Without it, that would be all of them.
  if (!view) throw new Refusal(404, 'linkClosed')
  const desk = openGuestDesk(c, platform, {
    worksheetId,
    members,
    includes: ({ id = '' }) => !view.hideComponentIds?.includes(id),
  })
  const list = (keywords?: string) =>
    type === 'VIEW' ? selectRecords(desk, { viewId, keywords }) : [findRecord(desk, recordId)]
  return {
    desk,
    alias: password && alias,
    viewId,
    list,
    find(id, placeId = worksheetId) {
      const record = findRecord(desk.turnTo(placeId), id)
      const isShared = placeId === worksheetId ? list().includes(record) : leadTo(desk, list(), record)
      if (!isShared) throw new Refusal(404, 'notFound')
      return record
    },
  }
}

/** A code names its record, so there is no list. */
const enterByCode = ({ desk, described }: Pick<Visit, 'desk' | 'described'>): Visit => ({
  desk,
  described,
  list: () => [],
  find: (recordId, worksheetId = desk.worksheet.id) => findRecord(desk.turnTo(worksheetId), recordId),
})

const enterForm = (desk: RecordDesk): Visit => ({
  desk,
  isForm: true,
  list: () => [],
  find() {
    throw new Refusal(404, 'notFound')
  },
})
