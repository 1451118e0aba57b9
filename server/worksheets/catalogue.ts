import type { Context } from 'hono'
import type { SignedIn } from '../access/caller.ts'
import type { WorksheetPermission } from '../../src/api/types/worksheets.ts'
import type { Component } from '../../src/core/fields/types.ts'
import { shownComponent } from '../../src/core/formulas/fields.ts'
import type { Database } from '../base/database.ts'
import { Refusal } from '../base/refusal.ts'
import { Definitions } from './definitions.ts'
import { findHolders } from './holders.ts'
import {
  describeRights,
  mayReadField,
  mayWriteField,
  outOfReach,
  type Reach,
  type WorksheetRights,
} from './rights.ts'
import { Roles } from './roles.ts'
import { readWorksheet, type StoredWorksheet } from './stored.ts'
import { isSwitchedOn } from './switches.ts'

declare module 'hono' {
  interface ContextVariableMap {
    /** The worksheets as a task lets the caller see them right now, where that counts more than their role. */
    findGranted?: () => Catalogue | undefined
  }
}

/** The worksheets as one user may see them. It reads everything once, and mostly lives as long as a request. */
export class Catalogue {
  readonly userId: string
  readonly #db: Database
  #worksheets = new Map<string, StoredWorksheet | undefined>()
  #roles: Roles
  #seesAll = false
  /** Nothing is within reach but what was granted. */
  #isGuest = false
  /** Rights that stand in place of the user's own. */
  #reach: Reach = new Map()
  /** What the fields of these worksheets are linked to, with the rights that hold there. */
  #linked: Catalogue | undefined
  readonly #definitions: Definitions
  readonly #titles = new Map<string, boolean>()

  constructor(db: Database, userId: string) {
    this.#db = db
    this.userId = userId
    this.#roles = new Roles(db, userId, (id) => this.find(id))
    this.#definitions = new Definitions(db, this)
  }

  /** For requests that change nothing. They share it until a worksheet or somebody's rights change. */
  static toRead(db: Database, userId: string): Catalogue {
    return db.keep(`catalogue of ${userId}`, () => new Catalogue(db, userId))
  }

  /** For a request. If it names a task, its caller may see what that shows. */
  static ofCaller({ var: { userId, findGranted } }: Context<SignedIn>, db: Database): Catalogue {
    return findGranted?.() ?? Catalogue.toRead(db, userId)
  }

  /** What every role may read. The reader of a printed code may have any of them, or none. */
  static forAnybody(db: Database, owner: string): Catalogue {
    const common = new Catalogue(db, owner)
    common.#roles = new Roles(db, owner, (id) => common.find(id), true)
    return common
  }

  /** Also the fields that nobody is shown, since others may be calculated from them. */
  get seesAll(): boolean {
    return this.#seesAll
  }

  /** Whose name stands under a change. People who came by a link have none. */
  get author(): string {
    return this.#isGuest ? '' : this.userId
  }

  /** These worksheets with all their fields, as the platform's own calculations need them. */
  withoutLimits(): Catalogue {
    if (this.#seesAll) return this
    const complete = new Catalogue(this.#db, this.userId)
    complete.#worksheets = this.#worksheets
    complete.#seesAll = true
    return complete
  }

  /**
   * These worksheets with the rights that a task or a link gives. A record that was reached through a field may show less
   * than one of the same worksheet that was opened: `linked` says what.
   */
  within(reach: Reach, linked?: Catalogue): Catalogue {
    const other = new Catalogue(this.#db, this.userId)
    other.#worksheets = this.#worksheets
    other.#roles = this.#roles
    other.#reach = reach
    other.#linked = linked
    other.#isGuest = this.#isGuest
    return other
  }

  /** These worksheets for somebody who came by a link. Nothing that is the user's own is within their reach. */
  forGuests(): Catalogue {
    const other = this.within(new Map())
    other.#isGuest = true
    return other
  }

  /** The rights that hold behind a field. The rows of a sub-form belong to their record. */
  behind({ type }: Pick<Component, 'type'>): Catalogue {
    return type === 'SUBFORM' ? this : (this.#linked ?? this)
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

  /** An open worksheet whose definition the caller may change. */
  openOwn(id: string): StoredWorksheet {
    const worksheet = this.open(id)
    if (!this.isAdministrator(worksheet)) throw new Refusal(403, 'notAllowed')
    return worksheet
  }

  find(id = ''): StoredWorksheet | undefined {
    if (id && !this.#worksheets.has(id)) this.#worksheets.set(id, readWorksheet(this.#db, id))
    return this.#worksheets.get(id)
  }

  /** Whose people and departments a worksheet names, also for those who only handle a task of it. */
  organizationOf({ applicationId }: StoredWorksheet): string {
    const owner = this.#db.get<{ teamId: string }>('SELECT teamId FROM applications WHERE id = ?', [
      applicationId,
    ])
    return owner?.teamId ?? ''
  }

  opensApplicationOf({ applicationId }: StoredWorksheet): boolean {
    return this.#roles.application(applicationId) !== undefined
  }

  isAdministrator({ applicationId }: Pick<StoredWorksheet, 'applicationId'>): boolean {
    const application = this.#isGuest ? undefined : this.#roles.application(applicationId)
    return application?.applicationPermission.adminFlag === true
  }

  rightsIn(worksheet: Pick<StoredWorksheet, 'id' | 'applicationId'>): WorksheetRights {
    if (this.#seesAll) return {}
    const granted = this.#reach.get(worksheet.id) ?? this.#linked?.rightsIn(worksheet)
    return granted ?? (this.#isGuest ? outOfReach : this.#roles.rightsIn(worksheet))
  }

  sees(worksheet: Pick<StoredWorksheet, 'id' | 'applicationId'>): boolean {
    return this.rightsIn(worksheet).see !== false
  }

  /** A title says what one of the fields holds, so it takes the right to read that field. */
  readsTitlesOf(worksheet: StoredWorksheet): boolean {
    const { id, components } = worksheet
    const known = this.#titles.get(id)
    if (known !== undefined) return known
    const field = components.find(({ titleFlag }) => titleFlag)
    const isOpen = this.sees(worksheet) && mayReadField(this.rightsIn(worksheet), field?.id)
    this.#titles.set(id, isOpen)
    // The title of a record may be that of another one.
    const named = field && this.find(field.referenceWorksheetId)
    const isNamed = isOpen && (!named || this.behind(field).readsTitlesOf(named))
    this.#titles.set(id, isNamed)
    return isNamed
  }

  titleOf(worksheet: StoredWorksheet, { title }: { title: string }): string {
    return this.readsTitlesOf(worksheet) ? title : ''
  }

  describeRightsIn(worksheet: StoredWorksheet, rights = this.rightsIn(worksheet)): WorksheetPermission {
    const closed = this.fieldsOf(worksheet).filter((field) => this.leadsOutOfSight(field))
    const fields = { ...rights.fields }
    for (const { id = '' } of closed) fields[id] = { read: false }
    return describeRights(worksheet, { ...rights, fields }, ({ type, referenceWorksheetId }) => {
      const linked = this.find(referenceWorksheetId)
      if (!linked) return undefined
      if (type === 'SUBFORM') return this.sees(linked) ? this.describeRightsIn(linked) : undefined
      // Linked records are opened and added with the caller's own rights, also from the form of a task.
      const own = Catalogue.toRead(this.#db, this.userId)
      return { readFlag: own.opens(linked.id), createFlag: own.mayAddTo(linked), componentPermissions: [] }
    })
  }

  mayAddTo(worksheet: StoredWorksheet): boolean {
    const isOpen = this.opens(worksheet.id) && this.rightsIn(worksheet).create !== false
    return isOpen && this.#mayAddRowsTo(worksheet) && isSwitchedOn('RECORD_CREATE', worksheet, this)
  }

  /** A row can be added by itself only where the caller may change the rows of some record. */
  #mayAddRowsTo(rows: StoredWorksheet): boolean {
    const holders = this.holdersOf(rows)
    return (
      !holders.length ||
      holders.some(({ worksheet, field }) => {
        const rights = this.rightsIn(worksheet)
        return rights.edit !== 'NONE' && mayWriteField(rights, field.id ?? '', 'edit')
      })
    )
  }

  /** The sub-forms that a worksheet holds the rows of. */
  holdersOf(rows: StoredWorksheet) {
    return findHolders(this.#db, rows, (id) => this.find(id))
  }

  /** A worksheet's fields as forms and lists show them: without those that have nothing to show or to choose from. */
  shownFieldsOf(worksheet: StoredWorksheet): Component[] {
    const show = (fields: readonly Component[]): Component[] =>
      fields.map((field) => {
        const { readable, referenceWorksheetComponents: columns } = field
        return {
          ...field,
          readable: readable && !this.leadsOutOfSight(field),
          ...(columns && { referenceWorksheetComponents: show(columns) }),
        }
      })
    return show(this.fieldsOf(worksheet))
  }

  /** A field that links to a worksheet that the user doesn't see, or shows such a link. */
  leadsOutOfSight(field: Component): boolean {
    if (this.leadsNowhere(field)) return true
    const linked = !this.#isGuest && this.find(shownComponent(field).referenceWorksheetId)
    return linked ? !this.sees(linked) : false
  }

  /** A field that links to a worksheet that was deleted. */
  leadsNowhere({ type, referenceWorksheetId }: Component): boolean {
    return type === 'REFERENCE_RECORD' && !this.find(referenceWorksheetId)
  }

  /** A worksheet's fields, with the definitions of the worksheets and fields that they refer to. */
  fieldsOf(worksheet: StoredWorksheet, depth?: number): Component[] {
    return this.#definitions.fieldsOf(worksheet, depth)
  }
}
