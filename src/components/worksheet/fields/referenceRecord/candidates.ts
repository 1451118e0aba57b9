import { getValueField, resolveConditionValues } from '@/core/conditions'
import type { FilterCondition } from '@/core/conditions/types'
import {
  settingsOf,
  type Component,
  type ComponentModel,
  type ComponentType,
  type FieldValues,
} from '@/core/fields'
import { coreContext } from '@/locales'
import type { SignedInUser } from '@/core/defaults'

/** The form in which records are chosen, as far as the choice depends on it. */
export interface ChoosingForm {
  fields: readonly ComponentModel[]
  values: Readonly<FieldValues>
  main?: { fields: readonly ComponentModel[]; values: Readonly<FieldValues> }
}

interface Question {
  /** What the user typed, and what was scanned. */
  search: string
  scanned: string
  form?: ChoosingForm
  currentUser: SignedInUser | null
}

/** Which records a reference field could hold, in the words of the server. */
export function askForCandidates(field: Component, { search, scanned, form, currentUser }: Question) {
  const columns = field.referenceWorksheetComponents ?? []
  const title = columns.find(({ titleFlag }) => titleFlag)
  const scannedIn = columns.find(({ id }) => id === field.scanInputComponentIds?.[0]) ?? title
  const own = ownConditions(field, form, currentUser)

  // Only the server knows what a person, a place or an amount reads like.
  const isInWords = (search || scannedIn === title) && !comparisonFor(title)
  // A list of conditions is joined by one word, so what is searched can't stand beside alternatives.
  if (!title || isInWords || own[0]?.spliceType === 'OR') {
    return { filters: JSON.stringify(own), keyword: search || scanned || undefined }
  }
  const typed = [scanned && contains(scannedIn, scanned), search && contains(title, search)]
  return { filters: JSON.stringify([...typed.filter(Boolean), ...own]) }
}

/** The limits that the field sets itself. They may name fields of the form and of the record around it. */
function ownConditions(
  field: Component,
  form: ChoosingForm | undefined,
  currentUser: SignedInUser | null,
): FilterCondition[] {
  const { selectRecordFilters } = settingsOf(field, 'REFERENCE_RECORD') ?? {}
  const values = { ...form?.values, ...form?.main?.values }
  const components = [...(form?.fields ?? []), ...(form?.main?.fields ?? [])]
  return resolveConditionValues(selectRecordFilters ?? [], values, {
    ...coreContext,
    components,
    currentUser,
  }).map(({ componentId, filterType, spliceType, value, key }) => ({
    componentId,
    filterType,
    spliceType,
    value,
    key,
  }))
}

const comparisons: Partial<Record<ComponentType, FilterCondition['filterType']>> = {
  TEXT: 'CONTAIN',
  TELEPHONE: 'CONTAIN',
  DATE: 'RANGE',
  DATETIME: 'RANGE',
}

const comparisonFor = (field: Component = { type: 'TEXT' }) =>
  comparisons[(getValueField(field, []) ?? field).type]

function contains(field: Component | undefined, text: string): FilterCondition {
  return {
    componentId: field?.id ?? '',
    filterType: comparisonFor(field) ?? 'EQUAL',
    spliceType: 'AND',
    value: { type: 'STATIC', value: [{ text }] },
  }
}
