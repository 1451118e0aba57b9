import { computed, ref, shallowRef } from 'vue'
import { quietly } from '@/api/client/requestFailure'
import { DepartmentApi } from '@/api/DepartmentApi'
import type { Organization } from '@/api/types/organizations'
import { useMessageStore } from '@/stores/message'
import { useTenantStore } from '@/stores/tenant'
import { useUserStore } from '@/stores/user'
import { useWorkbenchStore } from '@/stores/workbench'
import { useOpeningMark } from '../useOpeningMark'
import { UseAppList } from '../workbench/UseAppList'

/** The current organization, the user in it, and the way into another one. `notify` learns of each switch. */
export function UseTenant(notify?: (event: 'saveTenant', organization: Organization) => void) {
  const tenant = useTenantStore()
  const user = useUserStore()
  const { onRefresh, showOutsideApps } = UseAppList()

  const showTenantRef = ref(false)
  const markOpening = useOpeningMark(showTenantRef)
  const tenantListRef = shallowRef<Organization[]>([])

  // Outside an organization, the platform may not tell. That answer mustn't come in place of the one from inside.
  if (!user.userInfo.id && tenant.tenantId) void quietly(user.getMe())

  /** Loads who the user is and where they belong. False when they belong nowhere and were sent to join a team. */
  async function initDefaultTenant(): Promise<boolean> {
    useWorkbenchStore().openTeam(tenant.tenantId ?? '')
    const [hasTeam] = await Promise.all([tenant.initDefaultTenant(), quietly(user.getMe())])
    if (!hasTeam) return false
    void quietly(DepartmentApi.getInstance().getTree())
    void quietly(useMessageStore().getMessagesStatistic())
    return true
  }

  /**
   * Loads the current organization with its Workbench. False as above. The user nearly always stays in the organization that
   * they were in last: its lists are asked for in the same breath.
   */
  async function loadTeam(showLoading = true): Promise<boolean> {
    const before = tenant.tenantId
    if (before) onRefresh(showLoading)
    if (!(await initDefaultTenant())) return false
    if (tenant.tenantId === before) showOutsideApps()
    else onRefresh(showLoading)
    return true
  }

  async function onChangeTenant(organization: Organization) {
    const isStillOpen = markOpening()
    tenant.setTenantInfo(organization)
    try {
      if (!(await loadTeam())) return
    } finally {
      // The user is there, also when an answer about it got lost.
      if (isStillOpen()) showTenantRef.value = false
    }
    notify?.('saveTenant', organization)
  }

  function getOrganization() {
    tenantListRef.value = tenant.tenants.filter(({ memberType }) => memberType !== 'OUTSOURCING')
    const current = tenantListRef.value.find(({ id }) => id === tenant.tenantId)
    if (current) tenant.setTenantInfo(current)
  }

  return {
    teamInfo: computed(() => tenant.tenantInfo),
    teamNameRef: computed(() => tenant.tenantInfo.name),
    tenantId: computed(() => tenant.tenantInfo.id),
    userInfo: computed(() => user.userInfo),
    /** True also while nothing is known. */
    isOutsourcingOnly: computed(() =>
      [tenant.tenantInfo, ...tenant.tenants].every(({ memberType }) => memberType !== 'PERMANENT'),
    ),
    showTenantRef,
    tenantListRef,
    onChangeTenant,
    getOrganization,
    initDefaultTenant,
    loadTeam,
  }
}
