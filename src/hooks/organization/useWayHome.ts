import { usePage } from '@/platform'

/**
 * For the pages on which people without an organization start. Back leads from there to their account: the phone's own Back
 * would leave the app if nobody listened to it.
 */
export function useWayHome() {
  usePage().onBack(() => false)
}
