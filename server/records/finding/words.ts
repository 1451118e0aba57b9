import { memoize } from 'es-toolkit'
import { chosenWords } from '../../../src/core/fields/options.ts'
import type { AreaValue, Component, ComponentType, FieldValue } from '../../../src/core/fields/types.ts'
import type { RecordDesk } from '../desk.ts'
import { openTable } from '../table.ts'

type ToWords = (value: FieldValue, component: Component) => string

/** What people read in a field, to search in and to order by. Undefined for fields that hold no words. */
export function createWording({
  db,
  catalogue,
  presenter,
}: RecordDesk): (type: ComponentType) => ToWords | undefined {
  const { findPerson, findDepartment } = presenter.directory
  /** Found once for each field: tens of thousands of records may be asked for it. */
  const titlesBehind = memoize((field: Component): ((rowId: string) => string | undefined) => {
    const linked = catalogue.find(field.referenceWorksheetId)
    if (!linked || !catalogue.behind(field).readsTitlesOf(linked)) return () => undefined
    const { byRowId } = openTable(db, linked.id)
    return (rowId) => byRowId.get(rowId)?.title
  })
  const labelsOf: ToWords = (value, select) => chosenWords(select, value).join(' ')
  const words: Partial<Record<ComponentType, ToWords>> = {
    TEXT: String,
    MAIL: String,
    TELEPHONE: String,
    CERTIFICATE: String,
    SERIAL_NUMBER: String,
    TEXT_COMB: String,
    DIGIT: String,
    DATE: String,
    SINGLE_SELECT: labelsOf,
    MULTIPLE_SELECT: labelsOf,
    MEMBER: (ids) => joinNames(ids, (id) => findPerson(id)?.nickname),
    DEPARTMENT: (ids) => joinNames(ids, (id) => findDepartment(id)?.name),
    AREA: (area) => (area as AreaValue).name,
    REFERENCE_RECORD: (rowIds, field) => joinNames(rowIds, titlesBehind(field)),
  }
  return (type) => words[type]
}

/** The platform itself names a person by their id alone. */
const joinNames = (ids: FieldValue, nameOf: (id: string) => string | undefined) =>
  (typeof ids === 'string' ? [ids] : (ids as string[])).map((id) => nameOf(id) ?? '').join(' ')
