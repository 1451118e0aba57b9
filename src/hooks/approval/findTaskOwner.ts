import { ApplicationApi } from '@/api/ApplicationApi'
import { ApprovalApi } from '@/api/ApprovalApi'
import { quietly, RequestFailure } from '@/api/client/requestFailure'
import { getTenantId } from '@/session/loginState'
import { useOwnersStore } from '@/stores/owners'
import { useTenantStore } from '@/stores/tenant'

/**
 * Finds out which organization a task belongs to, whose people and departments its form asks for. Its handler may not be let
 * into the application, and may have followed a link to the task while in another organization: that one knows nothing of it.
 */
export async function findTaskOwner(appId: string, approvalId: string) {
  const owners = useOwnersStore()
  if (owners.teamIds[appId]) return
  const application = await quietly(ApplicationApi.getInstance().findOwner(appId))
  if (application) return owners.remember([application.data])

  for (const teamId of new Set([getTenantId(), ...useTenantStore().tenants.map(({ id }) => id)])) {
    const options = { header: { 'x-tenant-id': teamId }, ownWords: true } as const
    try {
      await ApprovalApi.getInstance().findProcessTodoDetailById(approvalId, options)
      return owners.remember([{ id: appId, teamId }])
    } catch (error) {
      if (!(error instanceof RequestFailure)) throw error
      if (![403, 404].includes(error.status)) return
    }
  }
}
