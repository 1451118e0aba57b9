import { quietly } from '@/api/client/requestFailure'
import { UserApi } from '@/api/UserApi'
import { hostLaunch } from '@/platform'

/** Tells the server where its notices reach this phone. Only inside a host app is there such a place. */
export function registerPushClient(userId: string | undefined) {
  const clientId = hostLaunch()?.pushClientId
  if (userId && clientId) void quietly(UserApi.getInstance().uploadPushId(userId, clientId))
}
