import type { Database } from './base/database.ts'

export interface OneTimeCode {
  /** A phone number or an e-mail address. */
  address: string
  code: string
}

/** What every route works with. */
export interface Platform {
  db: Database
  now(): Date
  /** Brings a one-time code to its reader, as a mail or a text message would. */
  deliver(message: OneTimeCode): void
}
