import { shallowReactive } from 'vue'
import { RequestFailure } from '@/api/client/requestFailure'
import { findAll } from '@/api/findAll'
import {
  hasValue,
  type ComponentModel,
  type FieldValue,
  type LinkedRecord,
  type SubFormRow,
} from '@/core/fields'
import { isFinalRefusal } from '../access/lookups'
import type { RecordAccess } from '../access/recordAccess'
import type { FormStore } from './formStore'

const pageSize = 200

/**
 * Brings a form the rows that its record has in sub-forms, and its links to other records: all of them. They are values like
 * any other then.
 */
export function createSavedRows(
  access: Pick<RecordAccess, 'findLinkedRecords'>,
  { worksheetId, recordId }: { worksheetId: string; recordId: string },
  /** Gets no rows where they are refused for good. */
  take: (fieldId: string, rows?: SubFormRow[]) => void,
) {
  const failures = shallowReactive(new Map<string, RequestFailure>())
  const awaited = shallowReactive(new Map<string, Promise<void>>())

  function load(fieldId: string): Promise<void> {
    failures.delete(fieldId)
    const loading = ask(fieldId)
    awaited.set(fieldId, loading)
    return loading
  }

  async function ask(fieldId: string) {
    try {
      take(fieldId, await findAllRows(access, { worksheetId, recordId }, fieldId))
    } catch (error) {
      if (isFinalRefusal(error)) take(fieldId)
      else if (error instanceof RequestFailure) failures.set(fieldId, error)
      else throw error
    } finally {
      awaited.delete(fieldId)
    }
  }

  /** Until all of them are there, a change of the list would lose some. */
  const isComplete = (fieldId: string) => !awaited.has(fieldId) && !failures.has(fieldId)

  /** Resolves when all of them are there. */
  async function arrive(fieldId: string) {
    if (!isComplete(fieldId)) await (awaited.get(fieldId) ?? load(fieldId))
    const failure = failures.get(fieldId)
    if (failure) throw failure
  }

  return {
    load,
    arrive,
    failureOf: (fieldId: string) => failures.get(fieldId),
    isComplete,
  }
}

/** A record's page comes without the rows of its sub-forms, and may leave out some of many links. */
export function comesApart({ type, referenceRecordType }: ComponentModel, value: FieldValue): boolean {
  if (type !== 'REFERENCE_RECORD') return type === 'SUBFORM'
  return (
    hasValue(value) && (referenceRecordType === 'MULTIPLE' || linksOf(value).some(({ fields }) => !fields))
  )
}

/** All that a field of a saved record holds, however many that are. */
export async function findAllRows(
  access: Pick<RecordAccess, 'findLinkedRecords'>,
  { worksheetId, recordId }: { worksheetId: string; recordId: string },
  fieldId: string,
): Promise<SubFormRow[]> {
  const query = { size: pageSize, recordId, relatedRecordFlag: true }
  const records = await findAll(pageSize, (page) =>
    access.findLinkedRecords(worksheetId, fieldId, { ...query, page }),
  )
  return records.map((record) => ({ ...record }))
}

/** A list of records only says how many links each has. */
export const linksOf = (value: unknown): LinkedRecord[] => (Array.isArray(value) ? value : [])

/** Whether a form's record links to another one. */
export function links({ fields, savedValues }: Pick<FormStore, 'fields' | 'savedValues'>, recordId: string) {
  return fields.some(
    ({ id, type }) =>
      type === 'REFERENCE_RECORD' && linksOf(savedValues[id]).some((link) => link.id === recordId),
  )
}
