/*
 * Turns the fixed default of a field into the value that a record holds. The field's type picks a
 * reader, which gets the entries along with the calculation that supplies user, clock and source.
 * Departments and linked records may have to be asked of the source, so a caller has to await the
 * result; the other readers answer at once.
 */
import type { ComponentModel, ComponentType, DefaultValueEntry, FieldValue } from '../fields/index.ts'
import type { Calculation } from './calculation.ts'
import { findRecordsByRowIds, toNewLink, toNewRow } from './records.ts'

type StaticValue<Type extends ComponentType> = (
  entries: DefaultValueEntry[],
  field: ComponentModel<Type>,
  calculation: Calculation,
) => FieldValue | Promise<FieldValue>

const staticValues: { [Type in ComponentType]?: StaticValue<Type> } = {
  MEMBER: (entries, _, { source: { currentUser } }) => {
    // The placeholder counts only as the first entry. A visitor then gets an empty list.
    if (entries[0]?.text !== 'CURRENT_USER') return entries.map(toMember)
    return currentUser
      ? [{ id: currentUser.id, nickname: currentUser.nickname, avatars: currentUser.avatars }]
      : []
  },
  DEPARTMENT: async (entries, { extra }, { source }) => {
    if (entries[0]?.text !== 'CURRENT_USER_DEPARTMENT') return entries.map(toDepartment)
    // Asked for anew: what the app remembers of the user may come from another organization.
    const found = source.currentUser ? await source.findDepartments(source.currentUser.id) : []
    const own = found.map(({ id, name }) => ({ id, name, children: [] }))
    return extra.multiple ? own : own.slice(0, 1)
  },
  DATE: currentTimeOrText,
  DATETIME: currentTimeOrText,
  AREA: ([entry]) => ({
    name: entry?.fields?.targetName ?? entry?.fields?.name,
    code: entry?.text ?? entry?.code,
  }),
  MULTIPLE_SELECT: (entries) => entries.map(({ text }) => text),
  // The index serves as key, so the rows become T_0, T_1 and so on, the same at each calculation.
  SUBFORM: (entries) => entries.map(({ fields }, index) => toNewRow(fields ?? {}, String(index))),
  REFERENCE_RECORD: async (entries, { referenceWorksheetId = '' }, { source }) => {
    // Entries without a text drop out; when none is left, no search is made.
    const ids = entries.flatMap(({ text }) => text ?? [])
    return (await findRecordsByRowIds(source, referenceWorksheetId, ids, '_id')).map(toNewLink)
  },
}

/** What the worksheet's designer put in, or the user, department or time that it stands for. */
export function calcStaticDefaultValue<Type extends ComponentType>(
  field: ComponentModel<Type>,
  calculation: Calculation,
) {
  const entries = field.defaultValue.value ?? []
  const read = staticValues[field.type]
  // A type without a reader, as TEXT, takes the first text. Without entries, the result is
  // undefined for either kind.
  return entries.length && read ? read(entries, field, calculation) : entries[0]?.text
}

function toMember({ fields }: DefaultValueEntry) {
  return { id: fields?.targetId, nickname: fields?.targetName, avatars: fields?.avatars }
}

function toDepartment({ fields }: DefaultValueEntry) {
  return { id: fields?.targetId, name: fields?.targetName, children: [] }
}

function currentTimeOrText([entry]: DefaultValueEntry[], _: ComponentModel, { context }: Calculation) {
  return entry?.text === 'CURRENT_TIME' ? context.now() : entry?.text
}
