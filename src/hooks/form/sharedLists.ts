import { differenceBy } from 'es-toolkit'
import type { ComponentModel, ComponentType, FieldValue } from '@/core/fields'

/** A file, a person or a linked record. Default values may give just its id. */
type Entry = string | { id: string; rowId?: string }

const lists: ComponentType[] = ['IMAGE', 'FILE', 'MEMBER', 'DEPARTMENT', 'ROLE']

/** Whether several people may add to a field at once. */
export function isSharedList({ type, extra, referenceRecordType }: ComponentModel): boolean {
  if (type === 'REFERENCE_RECORD') return referenceRecordType === 'MULTIPLE'
  return lists.includes(type) && 'multiple' in extra && extra.multiple === true
}

/** A list as somebody has changed it, with what others have added and removed since it was as in `before`. */
export function mergeLists(before: FieldValue, changed: FieldValue, stored: FieldValue): FieldValue {
  const [old, own, latest] = [entriesOf(before), entriesOf(changed), entriesOf(stored)]
  const removed = differenceBy(old, latest, keyOf)
  const added = differenceBy(latest, [...old, ...own], keyOf)
  return [...differenceBy(own, removed, keyOf), ...added]
}

const entriesOf = (value: FieldValue) => (Array.isArray(value) ? (value as Entry[]) : [])
const keyOf = (entry: Entry) => (typeof entry === 'string' ? entry : (entry.rowId ?? entry.id))
