/*
 * Answers the lookups of default values from the database and the directory, within the rights of
 * the desk's catalogue. The person is looked up once, when the source is created; records, fields
 * and departments are read at each call.
 */
import type { DefaultValueSource } from '../../../src/core/defaults/index.ts'
import type { LinkedRecord } from '../../../src/core/fields/types.ts'
import { departmentsOf, departmentTree } from '../../access/departments.ts'
import { findRegion } from '../../places/regions.ts'
import type { RecordDesk } from '../desk.ts'
import { mayAskFor, selectRecords } from '../finding/list.ts'

/** Answers what default values ask, as a phone would get it from this server. Visitors have no `userId`. */
export function createDefaultValueSource(desk: RecordDesk, userId: string): DefaultValueSource {
  const { catalogue, db, presenter, organizationId } = desk
  const user = presenter.directory.findPerson(userId)

  return {
    currentUser: user ? { ...user, departments: departmentsOf(db, user.id, organizationId) } : null,
    async findRecords(worksheetId, conditions, size) {
      const worksheet = catalogue.find(worksheetId)
      if (!worksheet) return []
      // Undefined means that the caller may not ask, while an unknown worksheet gives an empty
      // list. A catalogue that sees all skips both checks.
      if (!catalogue.seesAll && !catalogue.opens(worksheetId)) return undefined
      const asked = desk.turnTo(worksheet.id)
      // One condition on a field that may not be asked for refuses the whole search, since the
      // records found would hint at its value.
      const mayAsk = catalogue.seesAll || conditions.every(({ componentId }) => mayAskFor(asked, componentId))
      if (!mayAsk) return undefined
      const found = selectRecords(asked, { conditions }).slice(0, size)
      return found.map((record): LinkedRecord => ({ ...presenter.showInList(worksheet, record) }))
    },
    async findComponents(worksheetId) {
      const worksheet = catalogue.find(worksheetId)
      return worksheet ? catalogue.fieldsOf(worksheet) : []
    },
    findDepartments: async (memberId) => departmentsOf(db, memberId, organizationId),
    getDepartmentTree: async () => departmentTree(db, organizationId),
    findArea: async (address) => findRegion(address),
  }
}
