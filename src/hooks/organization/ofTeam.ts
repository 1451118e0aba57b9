import { getTenantId } from '@/session/loginState'

/** For what belongs to the chosen organization, also when it is asked for while another one's application lies above it. */
export const ofTeam = () => ({ header: { 'x-tenant-id': getTenantId() } })
