/*
 * Describes who may do what in the demo applications, as plain data that `seedWorksheets` writes
 * to the database. A role is split there: its members become rows of their own, and its rights are
 * stored as text beside the remaining properties.
 */
import type { RoleRights } from '../../worksheets/rights.ts'
import type { PersonId } from '../people.ts'

interface DemoRole {
  id: string
  /**
   * The keys in `rights` are worksheet ids of this application, or `*` as in the reader's role.
   */
  applicationId: string
  name: string
  /**
   * One `roleMembers` row is written for each person listed, and the role's own row doesn't repeat
   * them.
   */
  members: PersonId[]
  /**
   * Field ids are written in full here, such as `orders-total`, since nothing adds the worksheet
   * prefix. The rights pass through `JSON.stringify`, which keeps a null like the one for `visits`
   * but would drop an entry set to undefined.
   */
  rights: RoleRights
}

/** Grace and Budi run the applications. The others may do everything that their role doesn't take away. */
export const roles: DemoRole[] = [
  {
    id: 'seller',
    applicationId: 'orders',
    name: 'Sales',
    members: ['priya'],
    rights: {
      customers: { delete: 'NONE', fields: { 'customers-creditLimit': { create: false, edit: false } } },
      orders: { edit: 'OWN', delete: 'OWN' },
      orderLines: { fields: { 'orderLines-price': { create: false, edit: false } } },
    },
  },
  {
    id: 'packer',
    applicationId: 'orders',
    name: '仓库',
    members: ['xiaoming'],
    rights: {
      customers: {
        create: false,
        edit: 'NONE',
        delete: 'NONE',
        fields: { 'customers-creditLimit': { read: false }, 'customers-visits': { read: false } },
      },
      orders: {
        create: false,
        delete: 'NONE',
        fields: {
          'orders-subtotal': { read: false },
          'orders-tax': { read: false },
          'orders-total': { read: false },
          'orders-reason': { read: false },
          'orders-customer': { edit: false },
          'orders-lines': { edit: false },
          'orders-orderDate': { edit: false },
          'orders-terms': { edit: false },
        },
      },
      orderLines: { fields: { 'orderLines-price': { read: false }, 'orderLines-amount': { read: false } } },
      visits: null,
    },
  },
  {
    id: 'reader',
    applicationId: 'orders',
    name: 'Read only',
    members: ['chikeung'],
    rights: { '*': { create: false, edit: 'NONE', delete: 'NONE' } },
  },
  {
    id: 'partner',
    applicationId: 'projects',
    name: 'Partner',
    members: ['oscar'],
    rights: {
      tasks: { edit: 'OWN', delete: 'NONE', fields: { 'tasks-budget': { read: false } } },
      inspections: null,
    },
  },
]
