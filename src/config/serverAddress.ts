/** The address of a server, ready to put paths behind it. Throws when it is none. */
export function readServer(address: unknown): string {
  if (typeof address === 'string' && /^https?:\/\/[^/]/i.test(address)) return address.replace(/\/+$/, '')
  throw new Error(`"${address}" is no address of a server. That begins with https:// or http://.`)
}
