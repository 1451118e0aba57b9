import type { Context } from 'hono'
import { hasValue } from '../../src/core/fields/emptiness.ts'
import type { FilterCondition, FilterEntry } from '../../src/core/conditions/types.ts'
import {
  mostRecordsOf,
  withPlainEntries,
  type DynamicSetting,
} from '../../src/core/defaults/dynamicDefault.ts'
import { findSources } from '../../src/core/fields/dependencies.ts'
import { peopleTypes } from '../../src/core/fields/models/people.ts'
import type { Component } from '../../src/core/fields/types.ts'
import type { Platform } from '../platform.ts'
import { openDesk, type RecordDesk } from '../records/desk.ts'
import { selectRecords } from '../records/finding/list.ts'
import type { StoredRecord } from '../records/table.ts'
import { onlyFields } from '../worksheets/reach.ts'
import { mayReadField, readOnly, withSight } from '../worksheets/rights.ts'
import { listChoices } from './choices.ts'

/** A field of a form, or of its rows, that takes something over from records of another worksheet. */
interface Lookup {
  holder: RecordDesk
  field: Component
  /** Absent where the field only copies a link that the form has already. */
  setting?: DynamicSetting
}

/** The lookups of a form that lead to one worksheet. Visitors can ask for what these do, and nothing else. */
function findLookups(holder: RecordDesk, worksheetId: string): Lookup[] {
  const fields = holder.catalogue.fieldsOf(holder.worksheet).filter(({ readable }) => readable)
  return fields.flatMap((field) => {
    const { type, defaultValue, referenceWorksheetId } = field
    const setting = defaultValue?.type === 'DYNAMIC' ? (defaultValue.dynamic as DynamicSetting) : undefined
    const copiesLinks = !setting && type === 'REFERENCE_RECORD' && findSources(field).length > 0
    const leadsThere = setting
      ? setting.targetWorksheetId === worksheetId
      : copiesLinks && referenceWorksheetId === worksheetId
    const inRows = type === 'SUBFORM' ? findLookups(holder.follow(field), worksheetId) : []
    return leadsThere ? [{ holder, field, setting }, ...inRows] : inRows
  })
}

/** The definition of a worksheet, with the fields that the form takes something over from. */
export function describeLookups(c: Context, platform: Platform, form: RecordDesk, worksheetId: string) {
  const lookups = findLookups(form, worksheetId)
  return lookups.length ? openFor(c, platform, form, worksheetId, lookups, true) : form.turnTo(worksheetId)
}

/** What a form is given of the records that its default values ask for. */
export function lookUp(
  c: Context,
  platform: Platform,
  form: RecordDesk,
  worksheetId: string,
  given: readonly FilterCondition[],
): { desk: RecordDesk; records: StoredRecord[] } | undefined {
  const asking = findLookups(form, worksheetId).flatMap((lookup) => {
    const conditions = fillIn(lookup, given)
    return conditions ? { ...lookup, conditions } : []
  })
  const [first] = asking
  if (!first) return undefined
  // A link is taken over only where it could have been chosen, too.
  const link = asking.find(({ field }) => field.type === 'REFERENCE_RECORD')
  const among = link && listChoices(link.holder, link.field)
  const all = form.withoutLimits().turnTo(worksheetId)
  const records = selectRecords(all, { conditions: first.conditions, among })
  return {
    desk: openFor(c, platform, form, worksheetId, asking),
    records: records.slice(0, Math.max(...asking.map(({ field }) => mostRecordsOf(field)))),
  }
}

/** The conditions of a default value with what its form has filled in. Undefined where these aren't what it asks. */
function fillIn({ setting }: Lookup, given: readonly FilterCondition[]): FilterCondition[] | undefined {
  if (!setting) return given.length === 1 && given[0]?.componentId === 'rowId' ? [...given] : undefined
  const { conditions = [] } = setting
  const filled = conditions.flatMap((condition) => {
    if (!condition.value?.custom) {
      const fixed = withPlainEntries(condition)
      return given.some((own) => wordingOf(own) === wordingOf(fixed)) ? fixed : []
    }
    const own = given.find(
      ({ componentId, filterType }) =>
        componentId === condition.componentId && filterType === condition.filterType,
    )
    const entries = (own?.value?.value ?? []) as FilterEntry[]
    // An empty text is found in every record.
    const isFilledIn = entries.length > 0 && entries.every(({ text }) => hasValue(text))
    return isFilledIn ? { ...condition, value: { type: 'STATIC' as const, value: entries } } : []
  })
  const isWhole = filled.length === conditions.length || conditions[0]?.spliceType === 'OR'
  return isWhole && filled.length > 0 && filled.length === given.length ? filled : undefined
}

const wordingOf = ({ componentId, filterType, value }: FilterCondition) =>
  JSON.stringify([componentId, filterType, value?.value ?? []])

/** Lays out the worksheet with no more than the fields that are taken over, or with those beside what the form shows anyway. */
function openFor(
  c: Context,
  platform: Platform,
  form: RecordDesk,
  worksheetId: string,
  lookups: readonly Lookup[],
  withShown = false,
): RecordDesk {
  const { catalogue } = form
  const worksheet = catalogue.find(worksheetId)!
  const isTaken = ({ id = '', type, readable }: Component) =>
    readable !== false && !peopleTypes.includes(type) && lookups.some((lookup) => takes(lookup, id))
  const taken = { ...onlyFields(worksheet, isTaken), ...readOnly }
  const rights = withShown ? withSight(catalogue.rightsIn(worksheet), taken) : taken
  return openDesk(c, platform, worksheetId, catalogue.within(new Map([[worksheetId, rights]]), catalogue))
}

function takes({ holder, field, setting }: Lookup, id: string): boolean {
  if (field.type === 'REFERENCE_RECORD') return mayReadField(holder.follow(field).rights, id)
  const { targetComponentId, mappers = [] } = setting ?? {}
  return id === targetComponentId || mappers.some((mapper) => mapper.targetComponentId === id)
}
