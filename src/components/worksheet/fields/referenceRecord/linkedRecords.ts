import { isLinkedTable, peopleTypes, settingsOf, type ComponentModel, type LinkedRecord } from '@/core/fields'
import type { RuleEffects } from '@/core/rules'
import { t } from '@/locales'
import type { FormSurroundings } from '../editor'
import type { ListedRecord } from '../../table/UseDataTable.vue'

interface Viewer {
  isMember: boolean
  /** What the rules of the form say about the columns. */
  rules?: Record<string, RuleEffects>
}

/** What the cards of linked records show of them. */
export function linkedColumns(field: ComponentModel, { isMember, rules = {} }: Viewer): ComponentModel[] {
  const columns = (field.referenceWorksheetComponents ?? []) as ComponentModel[]
  const shown = field.referenceShowComponentIds ?? []
  return columns.filter(
    ({ id, type, titleFlag }) =>
      (shown.length || !isLinkedTable(field) ? shown.includes(id) : titleFlag) &&
      rules[id]?.readable !== false &&
      (isMember || !peopleTypes.includes(type)),
  )
}

type Form = Pick<FormSurroundings, 'worksheet' | 'access'>

/** The user's rights in the worksheet that a field links to. What isn't mentioned is allowed. */
const rightsBehind = ({ id }: ComponentModel, { worksheet }: Form) =>
  worksheet.worksheetPermission?.componentPermissions?.find(({ componentId }) => componentId === id)
    ?.referenceWorksheetPermission

export const mayOpenLinked = (field: ComponentModel, form: Form) =>
  form.access.isMember && rightsBehind(field, form)?.readFlag !== false

export const mayAddLinked = (field: ComponentModel, form: Form) =>
  form.access.isMember &&
  settingsOf(field, 'REFERENCE_RECORD')?.allowCreateRecord !== false &&
  rightsBehind(field, form)?.createFlag !== false

/** What a link is called where it is filled in. The record that a new one was opened from may have no title yet. */
export const linkTitle = ({ title, toWayProduce }: LinkedRecord) =>
  title || t(toWayProduce ? 'fm.config.REFERENCE_RECORD.referenceCurrentRecord' : 'e.worksheet.unnamed')

/** Links as a list of cards takes them. */
export const toListed = (links: readonly LinkedRecord[]) =>
  links.map((link) => {
    const { id = link.rowId, fields = link } = link
    return { ...link, id, fields, title: linkTitle(link) } as ListedRecord
  })
