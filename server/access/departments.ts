/*
 * Reads departments and the people in them, either for one person or as a whole tree with head
 * counts. The tree takes two queries, one for departments and one for staff, and is then put
 * together in memory from the leaves up. Each branch hands its people to the one above, which
 * merges them before it counts.
 */
import { groupBy } from 'es-toolkit'
import type { Department } from '../../src/api/types/organizations.ts'
import type { Database } from '../base/database.ts'

type Row = Pick<Department, 'id' | 'name'> & { parentId: string | null }

/** A department with everybody who works in it or below it. */
interface Branch {
  department: Department
  /**
   * User ids rather than a number, because two counts can't be merged without counting somebody
   * twice.
   */
  people: Set<string>
}

/** Where a person works in one organization. */
export const departmentsOf = (db: Database, userId: string, organizationId: string) =>
  db.all<Pick<Department, 'id' | 'name'>>(
    `SELECT id, name FROM departments JOIN departmentMembers ON departmentId = id
     WHERE userId = ? AND organizationId = ?`,
    [userId, organizationId],
  )

/** One root: the organization itself. Its departments hang below it. */
export function departmentTree(db: Database, organizationId: string): Department {
  // Departments next to each other keep the order of their rows, as the filters below preserve it.
  const rows = db.all<Row>(
    'SELECT id, name, parentId FROM departments WHERE organizationId = ? ORDER BY rowid',
    [organizationId],
  )
  // The left join keeps staff without a department, with null in its place. Somebody in two
  // departments comes in two rows. Departments of other organizations may turn up as well, but no
  // row above asks for them.
  const staff = db.all<{ userId: string; departmentId: string | null }>(
    `SELECT memberships.userId, departmentId FROM memberships LEFT JOIN departmentMembers USING (userId)
     WHERE organizationId = ? AND memberType = 'PERMANENT' AND memberStatus = 'ACTIVE'`,
    [organizationId],
  )
  const peopleOf = groupBy(staff, ({ departmentId }) => departmentId ?? '')

  /** Counts people once, even if they work in several departments of the branch. */
  function branchOf({ id, name, parentId }: Row): Branch {
    const branches = rows.filter((row) => row.parentId === id).map(branchOf)
    // With Ann and Bob in a department below and Ann and Cem in this one, the count is 3, not 4.
    const people = new Set([
      ...(peopleOf[id] ?? []).map(({ userId }) => userId),
      ...branches.flatMap((branch) => [...branch.people]),
    ])
    const children = branches.map(({ department }) => department)
    // A department at the top has no parent in the database and gets the organization's id, which
    // is the id of the root.
    return {
      people,
      department: { id, name, parentId: parentId ?? organizationId, memberCount: people.size, children },
    }
  }

  const organization = db.get<{ name: string }>('SELECT name FROM organizations WHERE id = ?', [
    organizationId,
  ])
  // The root counts the staff itself instead of adding up its branches, so people without a
  // department are included.
  return {
    id: organizationId,
    name: organization?.name ?? '',
    parentId: '',
    memberCount: new Set(staff.map(({ userId }) => userId)).size,
    children: rows.filter(({ parentId }) => !parentId).map((row) => branchOf(row).department),
  }
}
