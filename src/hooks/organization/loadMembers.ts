import { MemberApi } from '@/api/MemberApi'
import type { Member } from '@/api/types/organizations'

/** The members of a department and of those below it, or of the whole organization, the latest changed first. */
export async function loadMembers(departmentId = ''): Promise<Member[]> {
  const { data } = await MemberApi.getInstance().get({
    departmentId,
    page: 1,
    size: 100_000,
    status: 'ACTIVE',
    sort: 'lastModifiedAt,DESC',
  })
  return data.records
}
