// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import type { Worksheet } from '@/api/types/worksheets'
import type { SubFormRow } from '@/core/fields'
import { createFormStore, type FormStore } from '../form/formStore'
import { followOthers } from './followOthers'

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

it('keeps what a colleague has changed in the same row meanwhile, lists and sums included', async () => {
  const saved = { amount: 1, weight: 5, papers: [paper('old'), paper('gone')] }
  let stored: SubFormRow[] = [{ rowId: 'a', fields: saved }]
  const access = {
    isMember: true,
    source: {},
    findLinkedRecords: async () => ({ records: stored, total: stored.length }),
  } as unknown as FormStore['access']
  const form = createFormStore({ state: 'edit', recordId: '1', access, worksheet, values: { lines: 1 } })
  await expect.poll(() => form.hasAllRows('lines')).toBe(true)

  const changed = { amount: 2, papers: [...saved.papers, paper('mine')] }
  const row: SubFormRow = { rowId: 'a', operateType: 'UPDATE', ...changed, fields: { ...saved, ...changed } }
  form.setValue('lines', [row], 'user')
  stored = [{ rowId: 'a', fields: { amount: 1, weight: 8, papers: [paper('old'), paper('theirs')] } }]
  await followOthers(form, async () => ({}))

  expect(form.getSubmitValues().lines).toMatchObject([
    { rowId: 'a', amount: 2, weight: 8, papers: [paper('old'), paper('mine'), paper('theirs')] },
  ])
  expect(form.values.total).toBe(8)
})
