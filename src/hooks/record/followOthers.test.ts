// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import type { Worksheet } from '@/api/types/worksheets'
import type { FieldValues, SubFormRow } from '@/core/fields'
import { modals } from '@/platform/dialogs/dialogs'
import { createFormStore, type FormStore } from '../form/formStore'
import { followOthers } from './followOthers'

/**
 * The total sums `weight`, while the edits to row "a" touch `amount` and `papers`: it moves only
 * when rows come or go, or when a colleague's weight is merged in.
 */
const worksheet = {
  id: 'orders',
  components: [
    {
      id: 'lines',
      type: 'SUBFORM',
      name: 'Lines',
      referenceWorksheetId: 'lines',
      referenceWorksheetComponents: [
        { id: 'amount', type: 'DIGIT', name: 'Amount' },
        { id: 'weight', type: 'DIGIT', name: 'Weight' },
        { id: 'papers', type: 'FILE', name: 'Papers' },
      ],
    },
    {
      id: 'total',
      type: 'SUMMARY',
      name: 'Total weight',
      referenceRecordId: 'lines',
      referenceComponentId: 'weight',
      extra: { type: 'SUM' },
    },
  ],
} as unknown as Worksheet

const paper = (id: string) => ({ id, name: id })
const saved = { amount: 1, weight: 5, papers: [paper('old'), paper('gone')] }

/** A form in which somebody has changed the row "a", and what the server holds by then. */
async function changeRow(stored: { rows: SubFormRow[] }, changed: FieldValues) {
  const access = {
    isMember: true,
    source: {},
    // Reads `stored.rows` at each call, so a test that assigns a new array afterwards plays the
    // colleague whose change the form hasn't seen.
    findLinkedRecords: async () => ({ records: stored.rows, total: stored.rows.length }),
  } as unknown as FormStore['access']
  const form = createFormStore({ state: 'edit', recordId: '1', access, worksheet, values: { lines: 1 } })
  // The edit below replaces the first row and keeps the others by slicing, so all rows must have
  // been loaded before it.
  await expect.poll(() => form.hasAllRows('lines')).toBe(true)
  // UPDATE is what makes `followOthers` compare the sub-form at all: without a changed row it
  // would be skipped.
  const row: SubFormRow = { rowId: 'a', operateType: 'UPDATE', ...changed, fields: { ...saved, ...changed } }
  form.setValue('lines', [row, ...(form.values.lines as SubFormRow[]).slice(1)], 'user')
  return form
}

it('keeps what a colleague has changed in the same row meanwhile, lists and sums included', async () => {
  const stored: { rows: SubFormRow[] } = { rows: [{ rowId: 'a', fields: saved }] }
  const form = await changeRow(stored, { amount: 2, papers: [...saved.papers, paper('mine')] })
  stored.rows = [{ rowId: 'a', fields: { amount: 1, weight: 8, papers: [paper('old'), paper('theirs')] } }]
  // The record can be empty, since the rows of a sub-form are fetched through `findLinkedRecords`
  // instead.
  expect(await followOthers(form, async () => ({}))).toBe(true)

  // Amount 2 is the user's and weight 8 the colleague's. Of the papers, "gone" stays deleted, and
  // what each side added is kept.
  expect(form.getSubmitValues().lines).toMatchObject([
    { rowId: 'a', amount: 2, weight: 8, papers: [paper('old'), paper('mine'), paper('theirs')] },
  ])
  expect(form.values.total).toBe(8)
})

it('asks before it saves the rest without a row that a colleague has deleted', async () => {
  const other = { rowId: 'b', fields: { ...saved, weight: 3 } }
  const stored: { rows: SubFormRow[] } = { rows: [{ rowId: 'a', fields: saved }, other] }
  const form = await changeRow(stored, { amount: 2 })
  stored.rows = [other]
  // A refusal leaves the form as it was, so the same form can be asked a second time and then
  // confirmed.
  for (const isSure of [false, true]) {
    const isReady = followOthers(form, async () => ({}))
    await expect.poll(() => modals.length).toBe(1)
    // Nothing is dropped while the question is open: `setValue` comes only after the answer.
    expect(form.values.lines).toHaveLength(2)
    modals[0]!.answer(isSure)
    expect(await isReady).toBe(isSure)
  }
  // With row "a" gone, the total falls from 5 + 3 to the 3 of row "b".
  expect([form.values.lines, form.values.total]).toEqual([[other], 3])
})

it('keeps a row that was saved a moment ago, though the form knows it only by its first name', async () => {
  const row = { rowId: 'a', fields: saved }
  const stored: { rows: SubFormRow[] } = { rows: [row] }
  const form = await changeRow(stored, { amount: 2 })
  const added: SubFormRow = { rowId: 'T_1', operateType: 'CREATE', amount: 3, weight: 4, papers: [] }
  // Makes the new row count as saved while the form still calls it "T_1"; the server's list below
  // holds the same values under "b".
  form.acceptSaved({ lines: [row, added] })
  form.setValue('lines', [...(form.values.lines as SubFormRow[]), added], 'user')
  stored.rows = [row, { rowId: 'b', fields: { amount: 3, weight: 4, papers: [] } }]
  expect(await followOthers(form, async () => ({}))).toBe(true)
  // "T_1" has to be matched with "b" first: otherwise "b" wouldn't be among the shown rows and
  // would be filtered out as somebody else's.
  expect(form.values.lines).toMatchObject([{ rowId: 'a', amount: 2 }, { rowId: 'b' }])
})
