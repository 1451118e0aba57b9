import { createHash, createHmac, timingSafeEqual } from 'node:crypto'
import type { UploadKeys } from '../../src/api/types/uploads.ts'
import { newId, newSecret } from '../base/ids.ts'

/** Less than 2 GB. */
export const largestObject = 2 ** 31 - 1

/** Seconds in which an upload has to begin. */
const validity = 60 * 60

type SignedFields = Omit<UploadKeys, 'cosHost'>

/** Signs the form that brings a file into the object store, and knows its own signature again. */
export function createUploadSigner(now: () => Date) {
  const [accessKey, secret] = [newId(), newSecret()]
  const seconds = () => Math.floor(now().getTime() / 1000)

  const sign = (policy: string, keyTime: string) =>
    hmac(hmac(secret, keyTime), createHash('sha1').update(policy).digest('hex'))

  return {
    sign(key: string): SignedFields {
      const keyTime = `${seconds()};${seconds() + validity}`
      const conditions = [{ key }, ['content-length-range', 0, largestObject]]
      const policy = Buffer.from(JSON.stringify({ conditions })).toString('base64')
      return {
        key,
        policy,
        'q-sign-algorithm': 'sha1',
        'q-ak': accessKey,
        'q-signature': sign(policy, keyTime),
        'q-key-time': keyTime,
      }
    },

    /** Whether the fields are as they were signed, and still in time. */
    accepts(fields: Record<string, string>): boolean {
      const { key = '', policy = '', 'q-key-time': keyTime = '', 'q-signature': signature = '' } = fields
      if (!isSame(signature, sign(policy, keyTime)) || fields['q-ak'] !== accessKey) return false
      const [from = 0, until = 0] = keyTime.split(';').map(Number)
      const { conditions } = JSON.parse(Buffer.from(policy, 'base64').toString())
      return conditions[0].key === key && from <= seconds() && seconds() < until
    },
  }
}

const hmac = (secret: string, text: string) => createHmac('sha1', secret).update(text).digest('hex')

function isSame(one: string, other: string): boolean {
  return one.length === other.length && timingSafeEqual(Buffer.from(one), Buffer.from(other))
}
