import type { Context } from 'hono'

/** Where people reach this server. A proxy in front of it, which speaks TLS with them, says so in its headers. */
export function siteAddress({ req }: Context): URL {
  const address = new URL('/', req.url)
  // Proxies in a row add to these; the first is the one that people see.
  const [protocol = '', host = ''] = ['x-forwarded-proto', 'x-forwarded-host'].map(
    (name) => req.header(name)?.split(',')[0]?.trim() ?? '',
  )
  if (/^https?$/.test(protocol)) address.protocol = protocol
  if (host) {
    // Without this the port of the inner address would stay.
    address.port = ''
    address.host = host
  }
  return address
}
