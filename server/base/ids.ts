import { createHash, randomBytes, randomInt } from 'node:crypto'

export const newId = () => randomBytes(12).toString('hex')

export const newSecret = () => randomBytes(32).toString('base64url')

/** Secrets are kept as their digest, which is of no use to a reader of the data file. */
export const digest = (secret: string) => createHash('sha256').update(secret).digest('base64url')

export const newOneTimeCode = () => String(randomInt(1_000_000)).padStart(6, '0')

/** Easily read aloud and typed: no letter that looks like a digit. */
export function newTeamCode(): string {
  const signs = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'
  return Array.from({ length: 8 }, () => signs[randomInt(signs.length)]).join('')
}
