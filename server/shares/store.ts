import dayjs from 'dayjs'
import type { PublicFormSettings } from '../../src/api/types/shares.ts'
import type { Database } from '../base/database.ts'
import { newId, newSecret } from '../base/ids.ts'
import { Refusal } from '../base/refusal.ts'
import type { Platform } from '../platform.ts'

/** What a link leads to. */
export interface ShareTarget {
  type: 'RECORD' | 'VIEW'
  worksheetId: string
  viewId: string
  /** Empty for a whole view. */
  recordId: string
}

export interface Share extends ShareTarget {
  id: string
  sharedBy: string
  enableFlag: boolean
  password: string
  alias: string
  validTime: string | null
}

export interface PublicForm {
  id: string
  shareId: string
  worksheetId: string
  releasedBy: string
  enable: boolean
  settings: PublicFormSettings
}

type Row = Omit<Share, 'enableFlag'> & { enableFlag: number }

const toShare = (row: Row): Share => ({ ...row, enableFlag: row.enableFlag === 1 })

/** Every place has one link, whoever asks for it. Until it is switched on, it leads nowhere. */
export function shareOf(db: Database, place: ShareTarget, sharedBy: string): Share {
  const { type, worksheetId, viewId, recordId } = place
  const find = () =>
    db.get<Row>(
      'SELECT * FROM recordShares WHERE type = ? AND worksheetId = ? AND viewId = ? AND recordId = ?',
      [type, worksheetId, viewId, recordId],
    )
  if (!find()) addShare(db, { ...place, sharedBy })
  return toShare(find()!)
}

export function addShare(db: Database, share: ShareTarget & Partial<Share> & { sharedBy: string }): void {
  db.insert('recordShares', { id: newId(), alias: newSecret(), ...share })
}

export function readShare(db: Database, id: string): Share | undefined {
  const row = db.get<Row>('SELECT * FROM recordShares WHERE id = ?', [id])
  return row && toShare(row)
}

/** A link that is switched off or has run out says no more than one that never was. */
export function findOpenShare({ db, now }: Platform, id: string): Share {
  const share = readShare(db, id)
  if (!share || !isOpen(share, now())) throw new Refusal(404, 'linkClosed')
  return share
}

const isOpen = (share: Share, now: Date) => share.enableFlag && !hasRunOut(share, now)

export const hasRunOut = ({ validTime }: Share, now: Date) =>
  validTime !== null && !dayjs(validTime).isAfter(now)

/** Finds a form by its link, or by its own id. */
export function readForm(db: Database, id: string, column: 'shareId' | 'id' = 'shareId'): PublicForm {
  const row = db.get<Omit<PublicForm, 'enable' | 'settings'> & { enable: number; settings: string }>(
    `SELECT * FROM publicForms WHERE ${column} = ?`,
    [id],
  )
  if (!row) throw new Refusal(404, 'linkClosed')
  return { ...row, enable: row.enable === 1, settings: JSON.parse(row.settings) }
}

/** A form that still takes answers. */
export function findOpenForm(db: Database, id: string, column?: 'id'): PublicForm {
  const form = readForm(db, id, column)
  if (!form.enable) throw new Refusal(403, 'formClosed')
  return form
}
