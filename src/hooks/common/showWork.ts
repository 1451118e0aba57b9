import { quietly } from '@/api/client/requestFailure'
import { hideLoading, showLoading } from '@/platform'

/** For what was started by a tap and has no button of its own to turn: the ring says that it is under way. */
export async function showWork<T>(request: Promise<T>): Promise<T | undefined> {
  showLoading()
  return quietly(request).finally(hideLoading)
}
