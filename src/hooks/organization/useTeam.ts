import { quietly } from '@/api/client/requestFailure'
import { OrganizationApi } from '@/api/OrganizationApi'
import type { MemberStatus, Organization, OrganizationUpdateForm } from '@/api/types/organizations'
import { UserApi } from '@/api/UserApi'
import { t } from '@/locales'
import { redirectTo, toast } from '@/platform'
import { useTenantStore } from '@/stores/tenant'
import { useLoader } from '../useLoader'

/** Those that the user belongs to or has asked to join. */
const memberStatus: MemberStatus[] = ['PENDING', 'ACTIVE']

export async function findTeams(): Promise<Organization[]> {
  const { data } = await OrganizationApi.getInstance().get({ memberStatus })
  return data.records
}

/** One of the user's organizations, and what its administrators change in it. */
export function useTeam(teamId: string | undefined) {
  const tenant = useTenantStore()
  /** Null when the user has nothing to do with it. */
  const { data, failure, load } = useLoader(async () => {
    const team = (await findTeams()).find(({ id }) => id === teamId) ?? null
    if (team && team.id === tenant.tenantId) tenant.setTenantInfo(team)
    return team
  })

  if (teamId) void load()
  else redirectTo('/pages/settings/team-management/index')

  /** The server gets the whole form, and the logo when there is a new one. */
  async function save(changes: OrganizationUpdateForm): Promise<boolean> {
    const { name, location, companyName, job, scale, industry } = data.value!
    const form = { name, location, companyName, job, scale, industry, ...changes }
    if (!(await quietly(UserApi.getInstance().updateOrganizations(data.value!.id, form)))) return false
    toast(t('e.user.settingSuccessful'), { icon: 'success' })
    await load()
    return true
  }

  return { team: data, failure, load, save }
}
