/*
 * Describes the demo's organizations as plain data, together with the departments and jobs of
 * 'harbour'. Members are keyed by the ids from people.ts and point to a role in which anything
 * that does not apply is left out. seed.ts turns these objects into rows: the keys become ids, and
 * the position in the list decides creation times and job ids.
 */
import type { MemberType, OrganizationScale, Privilege } from '../../src/api/types/organizations.ts'
import type { PersonId } from './people.ts'

interface Role {
  privilege?: Privilege['type']
  operationCodes?: string[]
  memberType?: MemberType
}

interface DemoOrganization {
  name: string
  code: string
  /** Colour of the logo; without it the organization has none. */
  logo?: string
  industry: string
  scale: OrganizationScale
  location: string
  /**
   * Partial, because an organization names just the people who belong to it; a person without an
   * entry gets no membership row.
   */
  members: Partial<Record<PersonId, Role>>
}

const owner: Role = { privilege: 'OWNER' }
const manager: Role = { privilege: 'MANAGER' }
/**
 * Empty on purpose: seedOrganizations then stores a membership without privilege or member type,
 * and with an empty list of operation codes.
 */
const member: Role = {}

/** Harbour Trading's, with who works there. */
export const departments: { id: string; name: string; parentId?: string; members: PersonId[] }[] = [
  { id: 'sales-team', name: 'Sales', members: ['grace', 'priya'] },
  { id: 'export-team', name: 'Export', parentId: 'sales-team', members: ['priya'] },
  { id: 'warehouse-team', name: '仓库', members: ['xiaoming', 'chikeung'] },
  { id: 'office-team', name: 'Kantor Jakarta', members: ['budi'] },
]

/**
 * Ids come from the position, so 'Manager' becomes job-1 and 'Akuntan' job-4. Inserting a name in
 * the middle shifts the ids behind it.
 */
export const jobs = ['Manager', 'Sales representative', '仓库管理员', 'Akuntan']

export const organizations: Record<string, DemoOrganization> = {
  harbour: {
    name: 'Harbour Trading',
    code: 'HARBOUR1',
    logo: '#0F72BF',
    industry: '2',
    scale: 'BETWEEN_100_TO_500',
    location: 'Hong Kong',
    members: {
      grace: owner,
      budi: manager,
      xiaoming: { privilege: 'CUSTOM', operationCodes: ['010101', '010202'] },
      chikeung: member,
      priya: member,
      oscar: { memberType: 'OUTSOURCING' },
    },
  },
  bakery: {
    name: 'Sunrise Bakery',
    code: 'SUNRISE1',
    logo: '#FFA238',
    industry: '10',
    scale: 'LESS_THAN_10',
    location: 'Singapore',
    members: { priya: owner, grace: member },
  },
  logistics: {
    name: '維港物流',
    code: 'VICTORIA',
    logo: '#04B378',
    industry: '5',
    scale: 'BETWEEN_100_TO_500',
    location: '香港葵涌',
    members: { grace: manager, priya: manager, chikeung: owner },
  },
  archive: {
    name: 'Lighthouse Archive',
    code: 'LIGHTHS1',
    industry: '11',
    scale: 'BETWEEN_10_TO_19',
    location: '',
    members: { priya: owner },
  },
  nusantara: small('Toko Nusantara', 'NUSANTRA', '#FA5759'),
  tea: small('青山茶业', 'GREENTEA', '#6FD102'),
  optics: small('Pearl Optics', 'PEARLOPT'),
  books: small('Between the Lines Books', 'BOOKSHOP'),
  repair: small('Bengkel Jaya', 'BENGKEL2'),
  school: small('明德補習社', 'MINGDAK2', '#7378FF'),
  flowers: small('Peony & Sons', 'PEONY234'),
  studio: small('Studio Kampung', 'KAMPUNG2', '#BF20EB'),
  rowing: small('Aberdeen Rowing Club', 'ROWING23', '#00C0F5'),
}

/**
 * Puts priya in as a plain member. The nine organizations made here and the four written out above
 * that name her add up to the thirteen her account promises in people.ts.
 */
function small(name: string, code: string, logo?: string): DemoOrganization {
  return { name, code, logo, industry: '13', scale: 'LESS_THAN_10', location: '', members: { priya: member } }
}
