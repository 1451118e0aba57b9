import type { Organization } from '@/api/types/organizations'
import { homeAddress } from '@/config/addresses'
import { relaunch } from '@/platform'
import { openAwaitedPage } from '@/session/awaitedPage'
import { useTenantStore } from '@/stores/tenant'

/** Makes an organization the current one and opens its Workbench, which loads all that belongs to it. */
export function enterOrganization(organization: Pick<Organization, 'id' | 'name'>) {
  useTenantStore().setTenantInfo(organization)
  relaunch(homeAddress)
  openAwaitedPage()
}
