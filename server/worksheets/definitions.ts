import { memoize, omit } from 'es-toolkit'
import { systemFields } from '../../src/core/fields/systemFields.ts'
import type { Component } from '../../src/core/fields/types.ts'
import type { Database } from '../base/database.ts'
import type { Catalogue } from './catalogue.ts'
import { mayReadValue } from './rights.ts'
import type { StoredWorksheet } from './stored.ts'
import { nameViews } from './views.ts'

/** How far a field's definition follows its links: to the linked worksheet and to what that one links to. */
const deepestLinks = 2

/** How far beyond those it tells which field others show. Each may show the next one, in a circle even. */
const longestShow = 3

/** Every word in what a worksheet says of its fields, among them the ids of the fields that they refer to. */
const findNames = ({ components }: StoredWorksheet) =>
  new Set(JSON.stringify(components.map((field) => omit(field, ['id']))).match(/[\w-]+/g))

/** Of a closed worksheet, a link says that its records have names, or somebody would take them for unnamed. */
const hiddenTitlesOf = ({ components }: StoredWorksheet): Component[] =>
  components.flatMap(({ id, type, titleFlag }) => (titleFlag ? { id, type, titleFlag, readable: false } : []))

/** The fields of worksheets, with the definitions of the worksheets and fields that they refer to. */
export class Definitions {
  readonly #db: Database
  readonly #catalogue: Catalogue
  readonly #fields = new Map<string, Component[]>()
  readonly #namesIn = memoize(findNames)
  readonly #viewsOf = memoize((worksheetId: string) => nameViews(this.#db, worksheetId))

  constructor(db: Database, catalogue: Catalogue) {
    this.#db = db
    this.#catalogue = catalogue
  }

  fieldsOf(worksheet: StoredWorksheet, depth = deepestLinks): Component[] {
    const key = `${worksheet.id} ${depth}`
    const known = this.#fields.get(key)
    if (known) return known

    const rights = this.#catalogue.rightsIn(worksheet)
    const fields =
      rights.see === false
        ? hiddenTitlesOf(worksheet)
        : worksheet.components.map((component) => ({
            ...component,
            readable:
              this.#catalogue.seesAll || (component.readable !== false && mayReadValue(rights, component)),
            ...this.#describeLink(worksheet, component, depth),
            ...(component.referenceRecordId && {
              referenceComponent: this.#findLinkedField(worksheet, component, depth) ?? null,
            }),
          }))
    this.#fields.set(key, fields)
    return fields
  }

  #describeLink(worksheet: StoredWorksheet, field: Component, depth: number): Partial<Component> {
    const linked = this.#catalogue.find(field.referenceWorksheetId)
    if (!linked) return {}
    const { id, name, applicationId, sectionId } = linked
    return {
      referenceWorksheet: {
        id,
        name,
        applicationId,
        subWorksheetFlag: sectionId === null,
        views: depth === deepestLinks ? this.#viewsOf(id) : this.#viewsOf(id).slice(0, 1),
      },
      referenceWorksheetComponents: this.#findColumns(worksheet, field, linked, depth),
    }
  }

  /** Of the farthest worksheets only what the one before them shows or calculates with: they may have hundreds of fields. */
  #findColumns(worksheet: StoredWorksheet, field: Component, linked: StoredWorksheet, depth: number) {
    if (depth === 0) return []
    const columns = this.#catalogue.behind(field).fieldsOf(linked, depth - 1)
    if (depth === deepestLinks) return columns
    const names = this.#namesIn(worksheet)
    return columns.filter(({ id = '', titleFlag }) => titleFlag || names.has(id))
  }

  /** The field that another one shows or sums up. */
  #findLinkedField(
    worksheet: StoredWorksheet,
    { referenceRecordId, referenceComponentId = '' }: Component,
    depth: number,
  ): Component | undefined {
    const link = worksheet.components.find(({ id }) => id === referenceRecordId)
    const linked = this.#catalogue.find(link?.referenceWorksheetId)
    if (!link || !linked || depth === -longestShow) return undefined
    const isShown = ({ id }: Component) => id === referenceComponentId
    const behind = this.#catalogue.behind(link)
    const described = depth > 0 && behind.sees(linked) && behind.fieldsOf(linked, depth - 1).find(isShown)
    if (described) return described
    // The value is shown here even where the linked worksheet is closed.
    const shown = linked.components.find(isShown) ?? systemFields.get(referenceComponentId)
    return shown && { ...shown, referenceComponent: this.#findLinkedField(linked, shown, depth - 1) }
  }
}
