import { Refusal } from '../base/refusal.ts'
import type { Platform } from '../platform.ts'
import { findUserByAddress } from '../users/accounts.ts'

/** What can be tried again and again to get into an account, or into a link with a code. */
type Kind = 'password' | 'code' | 'request' | 'link'

const firstWait = 200
const longestWait = 60 * 60 * 1000
const forgottenAfter = 24 * 60 * 60 * 1000

interface Tries {
  count: number
  waitUntil: number
}

/**
 * Each failure doubles the wait before the next try. Slips of the finger cost nothing that one would notice, but who
 * guesses gets no further than a few dozen tries a day. The account counts them, whichever of its addresses is given,
 * and however many codes are asked for meanwhile.
 */
export function triesOf({ db, now }: Platform, kind: Kind, address: string) {
  const key = [kind, findUserByAddress(db, address)?.id ?? address.toLowerCase()]
  const time = now().getTime()
  const { count, waitUntil } = db.get<Tries>(
    'SELECT count, waitUntil FROM tries WHERE kind = ? AND account = ? AND waitUntil > ?',
    [...key, time - forgottenAfter],
  ) ?? { count: 0, waitUntil: 0 }

  return {
    /** Refuses every try during the wait, even the right one. */
    allowNext() {
      if (waitUntil > time) throw new Refusal(429, 'tryLater')
    },

    failed() {
      const wait = Math.min(firstWait * 2 ** count, longestWait)
      db.run('DELETE FROM tries WHERE waitUntil < ?', [time - forgottenAfter])
      db.run('REPLACE INTO tries (kind, account, count, waitUntil) VALUES (?, ?, ?, ?)', [
        ...key,
        count + 1,
        time + wait,
      ])
    },

    succeeded() {
      db.run('DELETE FROM tries WHERE kind = ? AND account = ?', key)
    },
  }
}
