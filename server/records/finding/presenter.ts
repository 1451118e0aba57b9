/*
 * Builds the client's view of a record by reading each field that the catalogue lets the caller
 * read and converting its value by the field's type. Linked records are shown the same way, by a
 * presenter with the catalogue that applies behind the link, so the calls go round in a circle:
 * fields, value, linked records, their fields. A Detail travels along and ends this: its depth
 * falls by one with each link, and at 0 a linked record comes without fields.
 */
import { memoize } from 'es-toolkit'
import type { Context } from 'hono'
import type { WorksheetRecord } from '../../../src/api/types/worksheets.ts'
import type {
  Attachment,
  Component,
  ComponentType,
  FieldValue,
  FieldValues,
  LinkedRecord,
  MemberValue,
} from '../../../src/core/fields/types.ts'
import type { Clock } from '../../../src/core/time/index.ts'
import type { Database } from '../../base/database.ts'
import { findFile } from '../../site/attachments.ts'
import type { Catalogue } from '../../worksheets/catalogue.ts'
import { mayTouch } from '../../worksheets/rights.ts'
import type { StoredWorksheet } from '../../worksheets/stored.ts'
import { createReader, findShownField } from './currentValue.ts'
import { openDirectory, type Directory } from './directory.ts'
import { findLinked, type StoredRecord } from '../table.ts'

interface Detail {
  /** How far linked records bring their own values along. */
  depth: number
  /** A list shows of a sub-form only how many rows it has. A record's page asks for them apart. */
  rows: 'counted' | 'listed' | 'apart'
  /** The other side of the link that was followed, and the record where it began. It isn't followed back. */
  back?: { fieldId: string; rowId: string }
}

type Show = (ids: string[], component: Component, detail: Detail) => FieldValue

/** Of more links than these, a list says only their titles: each would bring its own links along. */
const fewLinks = 50

/**
 * With depth 1 a linked record brings its fields, but the records linked from there bring only
 * their titles. Depth 2 goes one link further.
 */
const inList: Detail = { depth: 1, rows: 'counted' }
const onPage: Detail = { depth: 2, rows: 'apart' }
const whole: Detail = { depth: 2, rows: 'listed' }

/** Turns kept records into what the client reads: people with their names, files with their addresses, links as records. */
export class RecordPresenter {
  readonly #c: Context
  readonly #db: Database
  readonly #catalogue: Catalogue
  readonly #organizationId: string
  readonly #clock: Clock
  #directory: Directory | undefined
  /**
   * One presenter is kept for each catalogue, so that many links through the same catalogue share
   * its directory of people.
   */
  readonly #behind = memoize((catalogue: Catalogue) =>
    catalogue === this.#catalogue
      ? this
      : new RecordPresenter(this.#c, this.#db, catalogue, this.#organizationId, this.#clock),
  )

  constructor(c: Context, db: Database, catalogue: Catalogue, organizationId: string, clock: Clock) {
    this.#c = c
    this.#db = db
    this.#catalogue = catalogue
    this.#organizationId = organizationId
    this.#clock = clock
  }

  /**
   * Opened at the first name that is needed; a record without people or departments never opens
   * it.
   */
  get directory(): Directory {
    this.#directory ??= openDirectory(this.#c, this.#db, this.#organizationId)
    return this.#directory
  }

  showInList(worksheet: StoredWorksheet, record: StoredRecord): WorksheetRecord {
    return this.#show(worksheet, record, inList)
  }

  showOnPage(worksheet: StoredWorksheet, record: StoredRecord): WorksheetRecord {
    return this.#show(worksheet, record, onPage)
  }

  #show(worksheet: StoredWorksheet, record: StoredRecord, detail: Detail): WorksheetRecord {
    const { id, rowId } = record
    const rights = this.#catalogue.rightsIn(worksheet)
    return {
      id,
      rowId,
      title: this.#catalogue.titleOf(worksheet, record),
      fields: this.showAllFields(worksheet, record, detail),
      editFlag: mayTouch(rights.edit, this.#catalogue.userId, record),
      deleteFlag: mayTouch(rights.delete, this.#catalogue.userId, record),
    }
  }

  /** With those that every record has. Visitors aren't told who keeps a record, nor since when. */
  showAllFields(worksheet: StoredWorksheet, record: StoredRecord, detail = whole): FieldValues {
    const { createdBy, createdAt, lastModifiedBy, lastModifiedAt, ownerBy } = record
    const shown = this.#showFields(worksheet, record, detail)
    if (!this.#catalogue.author && !this.#catalogue.seesAll) return shown
    // The common values come last, so they win over a worksheet field with the same id. Each
    // person is a list, which is empty if nobody is found.
    return {
      ...shown,
      createdAt,
      lastModifiedAt,
      createdBy: this.#people([createdBy]),
      lastModifiedBy: this.#people([lastModifiedBy]),
      ownerBy: this.#people([ownerBy]),
    }
  }

  #showFields(worksheet: StoredWorksheet, record: StoredRecord, detail: Detail): FieldValues {
    const shown: FieldValues = {}
    const components = this.#catalogue.fieldsOf(worksheet)
    for (const component of components) {
      const { id = '', referenceSourceId } = component
      const value = component.readable
        ? createReader(this.#db, worksheet, component, this.#clock)(record)
        : null
      // An unreadable field and an empty one are both left out, and look the same to the client.
      if (value === null || (component.type === 'SUBFORM' && detail.rows === 'apart')) continue
      // If an order lists its lines, the field of a line that points back to the order shows just
      // that order's id and title. Following it would list all the lines again.
      if (id === detail.back?.fieldId) {
        shown[id] = this.#records([detail.back.rowId], component, { depth: 0, rows: 'counted' })
      } else {
        // Replaces the way back at each field, so it reaches one link far and no further.
        const back = referenceSourceId ? { fieldId: referenceSourceId, rowId: record.rowId } : undefined
        // A code has the value of another field, so that field's type must decide how it is shown.
        shown[id] = this.#showValue(value, findShownField(components, component), { ...detail, back })
      }
    }
    return shown
  }

  /**
   * A type without an entry in the table keeps its value as it was read.
   */
  #showValue(value: FieldValue, component: Component | undefined, detail: Detail): FieldValue {
    const show = component && this.#showByType[component.type]
    return show ? show(value as string[], component, detail) : value
  }

  readonly #showByType: Partial<Record<ComponentType, Show>> = {
    MEMBER: (ids) => this.#people([ids].flat()),
    DEPARTMENT: (ids) => ids.flatMap((id) => this.directory.findDepartment(id) ?? []),
    IMAGE: (ids) => this.#files(ids),
    FILE: (ids) => this.#files(ids),
    SIGNATURE: (ids) => this.#files(ids)[0] ?? null,
    REFERENCE_RECORD: (rowIds, component, detail) => this.#records(rowIds, component, detail),
    // Counting uses the ids alone and looks up no record.
    SUBFORM: (rowIds, component, detail) =>
      detail.rows === 'counted' ? rowIds.length : this.#records(rowIds, component, detail),
    // The value belongs to the linked record's field, so it is shown by the type of that field, if
    // it is known.
    REFERENCE_FIELD: (value, { referenceComponent }, detail) =>
      referenceComponent ? this.#showValue(value, referenceComponent, detail) : value,
  }

  #people(ids: string[]): MemberValue[] {
    // An id that finds nobody is dropped, so the result may be shorter than the list of ids.
    return ids.flatMap((id) => this.directory.findPerson(id) ?? [])
  }

  #files(ids: string[]): Attachment[] {
    return ids.flatMap((id) => findFile(this.#c, this.#db, id) ?? [])
  }

  #records(rowIds: string[], field: Component, { depth, rows, back }: Detail): LinkedRecord[] | number {
    const worksheet = this.#catalogue.find(field.referenceWorksheetId)
    if (!worksheet) return []
    const catalogue = this.#catalogue.behind(field)
    const presenter = this.#behind(catalogue)
    const linked = findLinked(this.#db, worksheet.id, rowIds)
    // Sixty links in a list come as titles, and one level deeper as the number 60; fifty still
    // come as records. A page isn't limited at its first level, but what its linked records link
    // to is, because everything further inside is "counted".
    const areMany = rows === 'counted' && linked.length > fewLinks
    if (areMany && depth === 0) return linked.length
    return linked.map((record) => {
      const { id, rowId } = record
      const link = { id, rowId, title: catalogue.titleOf(worksheet, record) }
      if (areMany) return link
      const inside: Detail = { depth: depth - 1, rows: 'counted', back }
      return { ...link, fields: depth > 0 ? presenter.showAllFields(worksheet, record, inside) : {} }
    })
  }
}
