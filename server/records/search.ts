/*
 * Makes a test that a stored record passes when its title, or the words of a field that the reader
 * may read, contain the keywords. Which fields count and how each is put into words is settled
 * once, so the returned function does no more than compare text for each record.
 */
import { chosenOptions } from '../../src/core/fields/options.ts'
import type { Component, ComponentType, FieldValue } from '../../src/core/fields/types.ts'
import type { RecordDesk } from './desk.ts'
import type { StoredRecord } from './table.ts'

type ToWords = (value: FieldValue, component: Component) => string

/** Finds records by what people read in them. */
export function createSearch({ catalogue, worksheet, presenter }: RecordDesk, keywords: string) {
  // The keywords are matched as one piece, in any case: "Blue car" finds "a blue car" but not
  // "car, blue". Blank keywords are trimmed to nothing, which each title includes, so all records
  // pass.
  const wanted = keywords.trim().toLowerCase()

  const wordsOfChoices: ToWords = (value, select) =>
    chosenOptions(select, value)
      .map((option) => option.value)
      .join(' ')
  const wordsByType: Partial<Record<ComponentType, ToWords>> = {
    TEXT: String,
    MAIL: String,
    TELEPHONE: String,
    CERTIFICATE: String,
    SERIAL_NUMBER: String,
    TEXT_COMB: String,
    DIGIT: String,
    DATE: String,
    SINGLE_SELECT: wordsOfChoices,
    MULTIPLE_SELECT: wordsOfChoices,
    // Someone who isn't in the directory adds an empty word.
    MEMBER: (ids) =>
      (ids as string[]).map((id) => presenter.directory.members.get(id)?.nickname ?? '').join(' '),
  }
  const fields = catalogue.fieldsOf(worksheet).flatMap((component) => {
    const toWords = component.readable && wordsByType[component.type]
    return toWords ? { id: component.id ?? '', component, toWords } : []
  })
  return ({ title, fields: values }: StoredRecord) =>
    title.toLowerCase().includes(wanted) ||
    fields.some(({ id, component, toWords }) => {
      const value = values[id]
      return value !== undefined && value !== null && toWords(value, component).toLowerCase().includes(wanted)
    })
}
