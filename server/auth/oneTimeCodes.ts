import type { Context } from 'hono'
import type { VerificationCodeType } from '../../src/api/types/auth.ts'
import { digest, newOneTimeCode, newSecret } from '../base/ids.ts'
import { Refusal } from '../base/refusal.ts'
import type { Platform } from '../platform.ts'
import { triesOf } from './tries.ts'

export const codeLifetime = 10 * 60 * 1000

/**
 * Names a request that uses up a one-time secret. When its answer is lost, it can be sent again with the same
 * `idempotency-key` and the same secret, until that expires. Without a key, the secret works once.
 */
export const markOfRequest = ({ req }: Context) => digest(req.header('idempotency-key') || newSecret())

/** A code opens only what it was asked for. */
export function sendOneTimeCode(platform: Platform, address: string, purpose: VerificationCodeType): void {
  const { db, now, deliver } = platform
  // Each code counts as a failed try until one is used, so that no address can be flooded with them.
  const requests = triesOf(platform, 'request', address)
  requests.allowNext()
  requests.failed()

  const code = newOneTimeCode()
  const time = now().getTime()
  db.run('DELETE FROM oneTimeCodes WHERE address = ? AND type = ? OR expiresAt <= ?', [
    address,
    purpose,
    time,
  ])
  db.insert('oneTimeCodes', { address, type: purpose, code, expiresAt: time + codeLifetime })
  deliver({ address, code })
}

/** Tells whether the code is right. If so, `takeVerifiedCode` accepts it later. */
export function checkOneTimeCode(
  platform: Platform,
  address: string,
  purpose: VerificationCodeType,
  code: string,
  request: string,
): boolean {
  const tries = triesOf(platform, 'code', address)
  tries.allowNext()
  const isRight =
    platform.db.run(
      `UPDATE oneTimeCodes SET verified = 1
       WHERE address = ? AND type = ? AND code = ? AND expiresAt > ? AND (usedBy IS NULL OR usedBy = ?)`,
      [address, purpose, code, platform.now().getTime(), request],
    ) > 0
  if (isRight) {
    tries.succeeded()
    triesOf(platform, 'request', address).succeeded()
  } else {
    tries.failed()
  }
  return isRight
}

/** A code serves one request. Not for use in a transaction: a refusal would undo the counting of wrong guesses. */
export function takeOneTimeCode(
  platform: Platform,
  address: string,
  purpose: VerificationCodeType,
  code: string,
  request: string,
): void {
  if (!checkOneTimeCode(platform, address, purpose, code, request)) throw new Refusal(400, 'wrongCode')
  platform.db.run('UPDATE oneTimeCodes SET usedBy = ? WHERE address = ? AND type = ?', [
    request,
    address,
    purpose,
  ])
}

/** Uses up a code that was checked before, for requests that don't send it again. */
export function takeVerifiedCode(
  { db, now }: Platform,
  addresses: string[],
  purpose: VerificationCodeType,
  request: string,
): boolean {
  return addresses.some(
    (address) =>
      db.run(
        `UPDATE oneTimeCodes SET usedBy = ?
         WHERE address = ? AND type = ? AND verified = 1 AND expiresAt > ? AND (usedBy IS NULL OR usedBy = ?)`,
        [request, address, purpose, now().getTime(), request],
      ) > 0,
  )
}
