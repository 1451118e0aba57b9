import type { Component } from '../../../src/core/fields/types.ts'
import type { Catalogue } from '../../worksheets/catalogue.ts'
import { mayWriteField } from '../../worksheets/rights.ts'
import type { StoredWorksheet } from '../../worksheets/stored.ts'
import type { RecordDesk } from '../desk.ts'
import { neverSent, type Draft } from './draft.ts'

/** The fields of a new record that the caller may fill in, or those that they may not. */
export const fieldsToCreate = (
  catalogue: Catalogue,
  worksheet: StoredWorksheet,
  isOpen = true,
): Component[] =>
  catalogue
    .fieldsOf(worksheet)
    .filter(
      ({ id = '', readable }) =>
        (readable === true && mayWriteField(catalogue.rightsIn(worksheet), id, 'create')) === isOpen,
    )

/** Fields that nobody could fill in get their default values, in new rows as well. */
export function giveDefaults(desk: RecordDesk, { worksheet, before, defaulted, subForms }: Draft): void {
  const withheld = before ? [] : fieldsToCreate(desk.catalogue, worksheet, false)
  defaulted.push(
    ...withheld.flatMap(({ id = '', type }) => (type === 'SUBFORM' || neverSent.includes(type) ? [] : id)),
  )
  for (const row of subForms.flatMap(({ rows }) => rows)) giveDefaults(desk, row)
}
