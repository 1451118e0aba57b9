import { hostLaunch } from '@/platform'

/** False inside the host app, which brings its own frame and sign-in. */
export function isStandaloneApp(): boolean {
  return hostLaunch()?.hostName !== 'Tavly'
}
