import type { Organization } from '@/api/types/organizations'

export { operationCodes } from '@/core/operationCodes'

/** Whether the user may do something in the organization. One of the codes is enough; its managers need none. */
export function checkPrivilege(organization: Partial<Organization> | undefined, codes: string[]): boolean {
  const { type, operationCodes: granted = [] } = organization?.privilege ?? {}
  switch (type) {
    case 'OWNER':
    case 'MANAGER':
      return true
    case 'MEMBER':
    case 'CUSTOM':
      return codes.some((code) => granted.includes(code))
    default:
      return false
  }
}
