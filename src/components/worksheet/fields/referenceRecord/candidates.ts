import { partition } from 'es-toolkit'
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

  const questions = [
    { column: scannedIn, text: scanned },
    { column: title, text: search },
  ].filter(({ text }) => text)
  // A list of conditions is joined by one word, so what is searched can't stand beside alternatives.
  const hasAlternatives = own[0]?.spliceType === 'OR'
  // Only the server knows what the title says where that is a person, a place or an amount. Nobody may ask for one that is kept
  // back from them, but for what else the cards show.
  const isTitleText = title && title.readable !== false && comparisonFor(title)
  const [conditions, words] = partition(
    questions,
    ({ column }) => !hasAlternatives && column && (column !== title || isTitleText),
  )
  return {
    filters: JSON.stringify([...conditions.map(contains), ...own]),
    keyword: words.at(-1)?.text,
  }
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

const comparisonFor = (column: Component) => comparisons[(getValueField(column, []) ?? column).type]

function contains({ column, text }: { column?: Component; text: string }): FilterCondition {
  return {
    componentId: column?.id ?? '',
    filterType: (column && comparisonFor(column)) ?? 'EQUAL',
    spliceType: 'AND',
    value: { type: 'STATIC', value: [{ text }] },
  }
}
