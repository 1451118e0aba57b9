/*
 * Gives the calculation of default values its people, departments, records and fields, within what
 * the given desk reaches. A worksheet that the desk's catalogue doesn't find yields an empty list
 * instead of an error, so the calculation goes on without it.
 */
import type { DefaultValueSource } from '../../src/core/defaults/index.ts'
import type { DepartmentValue, LinkedRecord } from '../../src/core/fields/types.ts'
import type { RecordDesk } from './desk.ts'
import { selectRecords } from './list.ts'

/** Answers what default values ask, as a phone would get it from this server. */
export function createDefaultValueSource(desk: RecordDesk): DefaultValueSource {
  const { catalogue, db, presenter } = desk
  const departmentsOf = (memberId: string) =>
    db.all<DepartmentValue>(
      'SELECT id, name FROM departments JOIN departmentMembers ON departmentId = id WHERE userId = ?',
      [memberId],
    )
  // A user who isn't in the directory leaves `currentUser` null.
  const user = presenter.directory.members.get(catalogue.userId)

  return {
    currentUser: user ? { ...user, departments: departmentsOf(user.id) } : null,
    async findRecords(worksheetId, conditions, size) {
      const worksheet = catalogue.find(worksheetId)
      if (!worksheet) return []
      // The desk has to be turned to the worksheet that is asked for, which may be another than
      // its own. `size` cuts the list only after the conditions were applied.
      const found = selectRecords(desk.turnTo(worksheet), { conditions }).slice(0, size)
      return found.map((record): LinkedRecord => ({ ...presenter.showInList(worksheet, record) }))
    },
    async findComponents(worksheetId) {
      const worksheet = catalogue.find(worksheetId)
      return worksheet ? catalogue.fieldsOf(worksheet) : []
    },
    findDepartments: async (memberId) => departmentsOf(memberId),
    getDepartmentTree: async () => desk.departments(),
    findArea: async () => null,
  }
}
