/*
 * Hashes passwords with scrypt and a random salt, stored together as "salt:hash" in base64, and
 * checks them against that.
 */
import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'

/**
 * Another length would make isPassword throw for hashes stored before, since timingSafeEqual needs
 * equal lengths.
 */
const length = 32

export function hashPassword(password: string): string {
  const salt = randomBytes(16)
  return `${salt.toString('base64')}:${scryptSync(password, salt, length).toString('base64')}`
}

export function isPassword(password: string, stored: string | null): boolean {
  const [salt, hash] = stored?.split(':') ?? []
  if (!salt || !hash) return false
  return timingSafeEqual(
    Buffer.from(hash, 'base64'),
    scryptSync(password, Buffer.from(salt, 'base64'), length),
  )
}

/** The least that every page of the client asks for. */
export const isStrongPassword = (password: string) =>
  password.length >= 8 && /[A-Za-z]/.test(password) && /\d/.test(password)
