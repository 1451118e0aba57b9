import { quietly } from '@/api/client/requestFailure'
import { OrganizationApi } from '@/api/OrganizationApi'
import type { MemberStatus, Organization, OrganizationUpdateForm } from '@/api/types/organizations'
import { UserApi } from '@/api/UserApi'
import { t } from '@/locales'
import { redirectTo, toast } from '@/platform'
import { useTenantStore } from '@/stores/tenant'
import { useLoader } from '../useLoader'

/** The teams that the user belongs to or has asked to join. */
const memberStatus: MemberStatus[] = ['PENDING', 'ACTIVE']

/** Also brings the current organization up to date where it shows elsewhere: its name, its members, what the user may do. */
export async function findTeams(): Promise<Organization[]> {
  const { data } = await OrganizationApi.getInstance().get({ memberStatus })
  const tenant = useTenantStore()
  const current = data.records.find(({ id }) => id === tenant.tenantId)
  if (current) tenant.setTenantInfo(current)
  return data.records
}

/** One of the user's organizations, and what its administrators change in it. */
export function useTeam(teamId: string | undefined) {
  /** Null when the user has nothing to do with it. */
  const { data, failure, load } = useLoader(
    async () => (await findTeams()).find(({ id }) => id === teamId) ?? null,
  )

  if (teamId) void load()
  else redirectTo('/pages/settings/team-management/index')

  async function save(changes: OrganizationUpdateForm): Promise<boolean> {
    if (!(await quietly(UserApi.getInstance().updateOrganizations(data.value!.id, changes)))) return false
    toast(t('e.user.settingSuccessful'), { icon: 'success' })
    await load()
    return true
  }

  return { team: data, failure, load, save }
}
