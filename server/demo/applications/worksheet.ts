import dayjs from 'dayjs'
import { groupBy } from 'es-toolkit'
import type { WorksheetSwitchConfig, WorksheetView } from '../../../src/api/types/worksheets.ts'
import type { FilterCondition, FilterType } from '../../../src/core/conditions/types.ts'
import type { Component, FieldValues, SelectOption } from '../../../src/core/fields/types.ts'
import type { BusinessRule } from '../../../src/core/rules/businessRules.ts'
import type { Platform } from '../../platform.ts'
import { addRecords } from '../../records/table.ts'
import { addView } from '../../worksheets/views.ts'
import type { PersonId } from '../people.ts'

/** Fields and values go by short names here. In the data, the field "total" of "orders" is "orders-total". */
export interface DemoWorksheet {
  id: string
  name: string
  /** Of the worksheet icons. */
  icon: string
  /** Absent for the rows of a sub-form. */
  section?: string
  hide?: boolean
  fields: Record<string, Component>
  views?: (Omit<Partial<WorksheetView>, 'hideComponentIds'> & { name: string; hides?: string[] })[]
  rules?: BusinessRule[]
  switches?: WorksheetSwitchConfig[]
  /** Oldest first. The record 7 of "orders" has the id "orders-7" and the row id "row-orders-7". */
  records: FieldValues[]
  /** The field whose first person owns the record. Without one, whoever made it does. */
  owner?: string
}

export const rowIdOf = (worksheetId: string, number: number) => `row-${worksheetId}-${number}`

export function option(
  key: string,
  value: string,
  color = '',
  others: Partial<SelectOption> = {},
): SelectOption {
  return { key, value, color, ...others }
}

/** A field compared with one value, as views and rules do. */
export const compare = (componentId: string, filterType: FilterType, text: string): FilterCondition => ({
  componentId,
  filterType,
  spliceType: 'AND',
  value: { type: 'STATIC', value: [{ text }] },
})

/** A field that names whoever looks at the view. */
export const isMine = (componentId: string): FilterCondition => ({
  componentId,
  filterType: 'CONTAIN',
  spliceType: 'AND',
  value: { type: 'CUSTOM', custom: '<CURRENT_USER>' },
})

/** The other side of a link: `field` of the linked worksheet names the records whose `link` leads there. */
export function linkBack(linked: DemoWorksheet, field: string, { id, records }: DemoWorksheet, link: string) {
  const links = records.map((record, index) => ({
    to: String([record[link]].flat()[0]),
    rowId: rowIdOf(id, index + 1),
  }))
  const byTarget = groupBy(links, ({ to }) => to)
  linked.records.forEach((record, index) => {
    record[field] = (byTarget[rowIdOf(linked.id, index + 1)] ?? []).map(({ rowId }) => rowId)
  })
}

const authors: PersonId[] = ['grace', 'budi', 'xiaoming', 'chikeung', 'priya']

export function seedWorksheet(
  { db, now }: Platform,
  applicationId: string,
  position: number,
  worksheet: DemoWorksheet,
): void {
  const { id, name, icon, section = null, hide = false, fields, records } = worksheet
  const idOf = (field: string) => `${id}-${field}`
  db.insert('worksheets', {
    id,
    applicationId,
    sectionId: section,
    position,
    name,
    icon: `iconfont if-${icon}`,
    hide,
    components: JSON.stringify(
      Object.entries(fields).map(([field, component]) => ({ id: idOf(field), ...component })),
    ),
    businessRules: JSON.stringify(worksheet.rules ?? []),
    switches: JSON.stringify(worksheet.switches ?? []),
  })
  ;(worksheet.views ?? [{ name: 'All records' }]).forEach(({ hides = [], ...view }, index) =>
    addView(db, id, { id: `${id}-view-${index + 1}`, ...view, hideComponentIds: hides.map(idOf) }),
  )

  for (const [field, { type }] of Object.entries(fields)) {
    if (type !== 'SERIAL_NUMBER') continue
    db.insert('serialNumbers', {
      worksheetId: id,
      componentId: idOf(field),
      period: '',
      last: records.length,
    })
  }

  const title = Object.keys(fields).find((field) => fields[field]?.titleFlag) ?? ''
  addRecords(
    db,
    id,
    records.map((values, index) => {
      const author = authors[index % authors.length]!
      const createdAt = dayjs(now())
        .subtract(records.length - index, 'hour')
        .toISOString()
      return {
        id: `${id}-${index + 1}`,
        rowId: rowIdOf(id, index + 1),
        title: String(values[title] ?? ''),
        fields: Object.fromEntries(Object.entries(values).map(([field, value]) => [idOf(field), value])),
        createdBy: author,
        createdAt,
        lastModifiedBy: author,
        lastModifiedAt: createdAt,
        ownerBy: worksheet.owner ? String([values[worksheet.owner]].flat()[0]) : author,
        creationKey: null,
      }
    }),
  )
}
