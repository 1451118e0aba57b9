import { quietly } from '@/api/client/requestFailure'
import type { MemberInvitation } from '@/api/types/organizations'
import { UserApi } from '@/api/UserApi'

/** The newest invitation to an organization that the user hasn't accepted yet. */
export async function findInvitation(): Promise<MemberInvitation | undefined> {
  const pending = { page: 1, size: 5, sort: 'createdAt,DESC', activationFlag: false }
  const reply = await quietly(UserApi.getInstance().getJoinOrganList(pending))
  return reply?.data.records[0]
}
