import { quietly } from '@/api/client/requestFailure'
import { showLoading } from '@/platform'

/** For what was started by a tap and has no button of its own to turn: the ring says that it is under way. */
export async function showWork<T>(request: Promise<T>): Promise<T | undefined> {
  return quietly(request).finally(showLoading().end)
}
