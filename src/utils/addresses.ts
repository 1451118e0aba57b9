import { escapeRegExp } from 'es-toolkit'

/** True for a text that looks like a web address, with or without its scheme. */
export function isUrl(text: string): boolean {
  return /^(https?:\/\/)?([\w-]+\.)+[\w-]+(\.[a-z]{2,})?(:\d{1,5})?(\/.*)?$/i.test(text)
}

/** The decoded value of a query parameter: empty when it has none, null when the address doesn't name it. */
export function getQueryParam(address: string, name: string): string | null {
  const found = new RegExp(`[?&]${escapeRegExp(name)}(?:=([^&#]*)|[&#]|$)`).exec(address)
  if (!found) return null
  const value = (found[1] ?? '').replaceAll('+', ' ')
  try {
    return decodeURIComponent(value)
  } catch {
    return value
  }
}
