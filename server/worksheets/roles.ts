import type { Application } from '../../src/api/types/applications.ts'
import { readApplication } from '../applications/visible.ts'
import type { Database } from '../base/database.ts'
import { findHolders } from './holders.ts'
import {
  limitsOf,
  mayReadField,
  outOfReach,
  readByAll,
  type RoleRights,
  type WorksheetRights,
} from './rights.ts'
import type { StoredWorksheet } from './stored.ts'

interface Access {
  application?: Application
  roles: RoleRights[]
}

/** What somebody's role leaves them in each worksheet. */
export class Roles {
  readonly #db: Database
  readonly #userId: string
  readonly #find: (id: string) => StoredWorksheet | undefined
  /** The reader may have any role, or none: what one of the roles withholds is withheld. */
  readonly #isAnybody: boolean
  readonly #access = new Map<string, Access>()
  readonly #rights = new Map<string, WorksheetRights>()

  constructor(
    db: Database,
    userId: string,
    find: (id: string) => StoredWorksheet | undefined,
    isAnybody = false,
  ) {
    this.#db = db
    this.#userId = userId
    this.#find = find
    this.#isAnybody = isAnybody
  }

  /** Undefined when it is out of their reach. */
  application(id: string): Application | undefined {
    return this.#accessTo(id).application
  }

  rightsIn({ id, applicationId }: Pick<StoredWorksheet, 'id' | 'applicationId'>): WorksheetRights {
    const known = this.#rights.get(id)
    if (known) return known
    // A worksheet may hold rows of its own. Its rights are asked for again then, and this ends the circle.
    this.#rights.set(id, outOfReach)
    const rights = this.#isClosedWithHolder(id) ? outOfReach : this.#readRights(id, applicationId)
    this.#rights.set(id, rights)
    return rights
  }

  #readRights(id: string, applicationId: string): WorksheetRights {
    const { application, roles } = this.#accessTo(applicationId)
    if (!application) return outOfReach
    const limits = roles.map((role) => limitsOf(role, id))
    if (this.#isAnybody) return readByAll(limits)
    return application.applicationPermission.adminFlag ? {} : (limits[0] ?? {})
  }

  /** The rows of a sub-form belong to their records: where the field is closed, its rows are, too. */
  #isClosedWithHolder(id: string): boolean {
    const rows = this.#find(id)
    const holders = rows ? findHolders(this.#db, rows, this.#find) : []
    const isOpen = holders.map(({ worksheet, field }) => mayReadField(this.rightsIn(worksheet), field.id))
    return isOpen.length > 0 && !isOpen.includes(true)
  }

  #accessTo(applicationId: string): Access {
    let access = this.#access.get(applicationId)
    if (!access) {
      const application = readApplication(this.#db, this.#userId, applicationId)
      access = { application, roles: this.#readRoles(applicationId) }
      this.#access.set(applicationId, access)
    }
    return access
  }

  #readRoles(applicationId: string): RoleRights[] {
    const own = this.#isAnybody ? '' : 'AND id IN (SELECT roleId FROM roleMembers WHERE userId = ?)'
    return this.#db
      .all<{ rights: string }>(`SELECT rights FROM roles WHERE applicationId = ? ${own}`, [
        applicationId,
        ...(own && [this.#userId]),
      ])
      .map(({ rights }) => JSON.parse(rights))
  }
}
