import type { Database } from './base/database.ts'
import type { RecordDesk } from './records/desk.ts'
import type { Draft } from './records/saving/draft.ts'

export interface OneTimeCode {
  /** A phone number or an e-mail address. */
  address: string
  code: string
}

/** What every route works with. */
export interface Platform {
  db: Database
  /** What the site is called; without one, as the demo is. */
  name?: string
  now(): Date
  /** Brings a one-time code to its reader, as a mail or a text message would. */
  deliver(message: OneTimeCode): void
  /** What a new or changed record sets going, written together with it. */
  onSaved(desk: RecordDesk, draft: Draft): void
  /** Called when a user has got a new phone number or e-mail address. Invitations may wait for them there. */
  onReachable(platform: Platform, userId: string): void
}
