import type { Context } from 'hono'

/** Where the caller's clock hangs. Whoever doesn't say so reads UTC. */
export function timeZoneOf({ req }: Context): string {
  try {
    const timeZone = req.header('x-time-zone') || 'UTC'
    return new Intl.DateTimeFormat('en', { timeZone }).resolvedOptions().timeZone
  } catch {
    return 'UTC'
  }
}
