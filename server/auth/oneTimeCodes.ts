import type { VerificationCodeType } from '../../src/api/types/auth.ts'
import { newOneTimeCode } from '../base/ids.ts'
import { Refusal } from '../base/refusal.ts'
import type { Platform } from '../platform.ts'
import { triesOf } from './tries.ts'

const lifetime = 10 * 60 * 1000

/** A code opens only what it was asked for. */
export function sendOneTimeCode(platform: Platform, address: string, purpose: VerificationCodeType): void {
  const { db, now, deliver } = platform
  // Each message is one more that its reader may not have wanted. A code that is used makes up for it.
  const requests = triesOf(platform, 'request', address)
  requests.allowNext()
  requests.failed()

  const code = newOneTimeCode()
  db.run('DELETE FROM oneTimeCodes WHERE address = ? AND type = ?', [address, purpose])
  db.insert('oneTimeCodes', { address, type: purpose, code, expiresAt: now().getTime() + lifetime })
  deliver({ address, code })
}

/** Tells whether the code is right and remembers that its owner has shown it. */
export function checkOneTimeCode(
  platform: Platform,
  address: string,
  purpose: VerificationCodeType,
  code: string,
): boolean {
  const tries = triesOf(platform, 'code', address)
  tries.allowNext()
  const isRight =
    platform.db.run(
      'UPDATE oneTimeCodes SET verified = 1 WHERE address = ? AND type = ? AND code = ? AND expiresAt > ?',
      [address, purpose, code, platform.now().getTime()],
    ) > 0
  if (isRight) {
    tries.succeeded()
    triesOf(platform, 'request', address).succeeded()
  } else {
    tries.failed()
  }
  return isRight
}

/** A code works once. Not for use in a transaction: a refusal would undo the counting of wrong guesses. */
export function takeOneTimeCode(
  platform: Platform,
  address: string,
  purpose: VerificationCodeType,
  code: string,
): void {
  if (!checkOneTimeCode(platform, address, purpose, code)) throw new Refusal(400, 'wrongCode')
  platform.db.run('DELETE FROM oneTimeCodes WHERE address = ? AND type = ?', [address, purpose])
}

/** Takes the code that its owner has shown before, for callers that don't send it again. */
export function takeVerifiedCode(
  { db, now }: Platform,
  addresses: string[],
  purpose: VerificationCodeType,
): boolean {
  return addresses.some(
    (address) =>
      db.run('DELETE FROM oneTimeCodes WHERE address = ? AND type = ? AND verified = 1 AND expiresAt > ?', [
        address,
        purpose,
        now().getTime(),
      ]) > 0,
  )
}
