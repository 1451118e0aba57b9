import type { Database } from '../base/database.ts'
import { newId } from '../base/ids.ts'
import type { NewIds } from './worksheets.ts'
import type { RoleRights } from '../worksheets/rights.ts'

interface Row {
  id: string
  name: string
  rights: string
}

const listRoles = (db: Database, applicationId: string) =>
  db.all<Row>('SELECT id, name, rights FROM roles WHERE applicationId = ?', [applicationId])

/** What a role withholds in some worksheets, said of their copies. */
const limitsOfCopies = ({ rights }: Row, newIds: NewIds): RoleRights =>
  Object.fromEntries(
    Object.entries(JSON.parse(rights) as RoleRights).flatMap(([id, limits]) => {
      const copy = newIds.get(id)
      return copy ? [[copy, limits]] : []
    }),
  )

/** Nobody reads in a copy what is kept from them in the original. */
export function limitCopies(db: Database, applicationId: string, newIds: NewIds): void {
  for (const role of listRoles(db, applicationId)) {
    const rights = { ...JSON.parse(role.rights), ...limitsOfCopies(role, newIds) }
    db.update('roles', role.id, { rights: JSON.stringify(rights) })
  }
}

/** The roles of a copied application, with their members. */
export function copyRoles(
  db: Database,
  [original, applicationId]: [original: string, copy: string],
  newIds: NewIds,
): void {
  const ids = new Map([...newIds, ['*', '*']])
  for (const role of listRoles(db, original)) {
    const id = newId()
    const rights = JSON.stringify(limitsOfCopies(role, ids))
    db.insert('roles', { id, applicationId, name: role.name, rights })
    db.run('INSERT INTO roleMembers (roleId, userId) SELECT ?, userId FROM roleMembers WHERE roleId = ?', [
      id,
      role.id,
    ])
  }
}
