import type { Context } from 'hono'

/** The time zone of the caller's clock; UTC when the request names none. */
export function timeZoneOf({ req }: Context): string {
  try {
    const timeZone = req.header('x-time-zone') || 'UTC'
    return new Intl.DateTimeFormat('en', { timeZone }).resolvedOptions().timeZone
  } catch {
    return 'UTC'
  }
}
