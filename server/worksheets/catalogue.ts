import type { Context } from 'hono'
import type { SignedIn } from '../access/caller.ts'
import type { Application } from '../../src/api/types/applications.ts'
import type { WorksheetPermission } from '../../src/api/types/worksheets.ts'
import type { Component } from '../../src/core/fields/types.ts'
import { readApplication } from '../applications/visible.ts'
import type { Database } from '../base/database.ts'
import { Refusal } from '../base/refusal.ts'
import {
  describeRights,
  mayReadField,
  outOfReach,
  type Reach,
  type RoleRights,
  type WorksheetRights,
} from './rights.ts'
import { readWorksheet, type StoredWorksheet } from './stored.ts'
import { listViews } from './views.ts'

/** How far a field's definition follows its links: to the linked worksheet and to what that one links to. */
const deepestLinks = 2

interface Access {
  application?: Application
  role: RoleRights
}

/** The worksheets as one user may see them. It reads everything once, and mostly lives as long as a request. */
export class Catalogue {
  readonly userId: string
  readonly #db: Database
  #worksheets = new Map<string, StoredWorksheet | undefined>()
  #seesAll = false
  /** Nothing is within reach but what was granted. */
  #isGuest = false
  /** Rights that stand in place of the user's own. */
  #reach: Reach = new Map()
  readonly #access = new Map<string, Access>()
  readonly #fields = new Map<string, Component[]>()

  constructor(db: Database, userId: string) {
    this.#db = db
    this.userId = userId
  }

  /** For requests that change nothing. They share it until a worksheet or somebody's rights change. */
  static toRead(db: Database, userId: string): Catalogue {
    return db.keep(`catalogue of ${userId}`, () => new Catalogue(db, userId))
  }

  /** The same for a request, with what a task lets its caller see. */
  static ofCaller({ var: { userId, granted } }: Context<SignedIn>, db: Database): Catalogue {
    const own = Catalogue.toRead(db, userId)
    return granted ? own.within(granted) : own
  }

  /** Whose name stands under a change. People who came by a link have none. */
  get author(): string {
    return this.#isGuest ? '' : this.userId
  }

  /** The same worksheets with all their fields, as the platform's own calculations need them. */
  withoutLimits(): Catalogue {
    if (this.#seesAll) return this
    const complete = new Catalogue(this.#db, this.userId)
    complete.#worksheets = this.#worksheets
    complete.#seesAll = true
    return complete
  }

  /** The same worksheets with the rights that a task or a link gives. Guests reach nothing else of the user's. */
  within(reach: Reach, isGuest = false): Catalogue {
    const other = new Catalogue(this.#db, this.userId)
    other.#worksheets = this.#worksheets
    other.#reach = reach
    other.#isGuest = isGuest
    return other
  }

  /** A worksheet that the caller names. Hidden ones are there for administrators only. */
  open(id: string): StoredWorksheet {
    if (!this.opens(id)) throw new Refusal(404, 'notFound')
    return this.find(id)!
  }

  opens(id: string): boolean {
    const worksheet = this.find(id)
    if (!worksheet || !this.sees(worksheet)) return false
    return !worksheet.isHidden || this.#reach.has(id) || this.isAdministrator(worksheet)
  }

  /** The worksheet that a field of an open one leads to. It may be hidden: people choose from it without seeing it whole. */
  follow(id: string): StoredWorksheet {
    const worksheet = this.find(id)
    if (!worksheet || !this.sees(worksheet)) throw new Refusal(404, 'notFound')
    return worksheet
  }

  /** The same, to change the worksheet itself. */
  openOwn(id: string): StoredWorksheet {
    const worksheet = this.open(id)
    if (!this.isAdministrator(worksheet)) throw new Refusal(403, 'notAllowed')
    return worksheet
  }

  find(id = ''): StoredWorksheet | undefined {
    if (id && !this.#worksheets.has(id)) this.#worksheets.set(id, readWorksheet(this.#db, id))
    return this.#worksheets.get(id)
  }

  organizationOf({ applicationId }: StoredWorksheet): string {
    return this.#accessTo(applicationId).application?.teamId ?? ''
  }

  isAdministrator({ applicationId }: StoredWorksheet): boolean {
    return (
      !this.#isGuest && this.#accessTo(applicationId).application?.applicationPermission.adminFlag === true
    )
  }

  rightsIn({ id, applicationId }: Pick<StoredWorksheet, 'id' | 'applicationId'>): WorksheetRights {
    if (this.#seesAll) return {}
    const granted = this.#reach.get(id)
    if (granted || this.#isGuest) return granted ?? outOfReach
    const { application, role } = this.#accessTo(applicationId)
    if (!application) return outOfReach
    if (application.applicationPermission.adminFlag) return {}
    const rights = role[id] === undefined ? role['*'] : role[id]
    return rights === null ? outOfReach : (rights ?? {})
  }

  sees(worksheet: Pick<StoredWorksheet, 'id' | 'applicationId'>): boolean {
    return this.rightsIn(worksheet).see !== false
  }

  describeRightsIn(worksheet: StoredWorksheet, rights = this.rightsIn(worksheet)): WorksheetPermission {
    return describeRights(worksheet, rights, (id) => {
      const rows = this.find(id)
      return rows && this.sees(rows) ? this.describeRightsIn(rows) : undefined
    })
  }

  /** A worksheet's fields, with the definitions of the worksheets and fields that they refer to. */
  fieldsOf(worksheet: StoredWorksheet, depth = deepestLinks): Component[] {
    const key = `${worksheet.id} ${depth}`
    const known = this.#fields.get(key)
    if (known) return known

    const rights = this.rightsIn(worksheet)
    const fields =
      rights.see === false
        ? []
        : worksheet.components.map((component) => ({
            ...component,
            readable: component.readable !== false && mayReadField(rights, component.id),
            ...this.#describeLink(component, depth),
            ...(component.referenceRecordId && {
              referenceComponent: this.#findLinkedField(worksheet, component, depth) ?? null,
            }),
          }))
    this.#fields.set(key, fields)
    return fields
  }

  #describeLink({ referenceWorksheetId }: Component, depth: number): Partial<Component> {
    const linked = this.find(referenceWorksheetId)
    if (!linked) return {}
    const { id, name, applicationId, sectionId } = linked
    return {
      referenceWorksheet: {
        id,
        name,
        applicationId,
        subWorksheetFlag: sectionId === null,
        views: listViews(this.#db, linked).map((view) => ({ id: view.id, name: view.name, type: view.type })),
      },
      referenceWorksheetComponents: depth > 0 ? this.fieldsOf(linked, depth - 1) : [],
    }
  }

  /** The field that another one shows or sums up. */
  #findLinkedField(
    worksheet: StoredWorksheet,
    { referenceRecordId, referenceComponentId }: Component,
    depth: number,
  ): Component | undefined {
    const link = worksheet.components.find(({ id }) => id === referenceRecordId)
    const linked = this.find(link?.referenceWorksheetId)
    if (!linked || depth === 0) return undefined
    return this.fieldsOf(linked, depth - 1).find(({ id }) => id === referenceComponentId)
  }

  #accessTo(applicationId: string): Access {
    let access = this.#access.get(applicationId)
    if (!access) {
      const application = readApplication(this.#db, this.userId, applicationId)
      access = { application, role: this.#readRole(applicationId) }
      this.#access.set(applicationId, access)
    }
    return access
  }

  #readRole(applicationId: string): RoleRights {
    const role = this.#db.get<{ rights: string }>(
      'SELECT rights FROM roles JOIN roleMembers ON roleId = id WHERE applicationId = ? AND userId = ?',
      [applicationId, this.userId],
    )
    return role ? JSON.parse(role.rights) : {}
  }
}
