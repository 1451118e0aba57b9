import type { Organization } from '@/api/types/organizations'

/** What an organization's administrators can allow its members. */
export const operationCodes = {
  createApplication: ['010100', '010101'],
  createGroup: ['010200', '010201'],
  renameGroup: ['010200', '010202'],
  deleteGroup: ['010200', '010203'],
  openContacts: ['020100', '020101', '020200', '020201', '020300', '020301', '020400', '020401'],
  inviteMember: ['020100', '020102'],
  addDepartment: ['020200', '020202'],
}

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
