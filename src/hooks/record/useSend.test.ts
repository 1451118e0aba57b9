// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import type { Worksheet } from '@/api/types/worksheets'
import type { SubFormRow } from '@/core/fields'
import { createFormStore, type FormStore } from '../form/formStore'
import { useSend } from './useSend'

const worksheet = {
  id: 'orders',
  components: ['lines', 'notes'].map((id) => ({ id, type: 'SUBFORM', referenceWorksheetComponents: [] })),
} as unknown as Worksheet

it('knows what it has saved before the record is back, and the rows that came meanwhile', async () => {
  const notes = [{ id: 'n', rowId: 'n', fields: {} }]
  let bringNotes = () => {}
  const areBrought = new Promise<void>((resolve) => (bringNotes = resolve))
  const findLinkedRecords = async (_: string, fieldId: string) => {
    // The rows of notes are held back until bringNotes is called, while lines gets its empty list
    // at once.
    if (fieldId === 'notes') await areBrought
    return fieldId === 'notes' ? { records: notes, total: 1 } : { records: [], total: 0 }
  }
  const access = { isMember: true, source: {}, findLinkedRecords } as unknown as FormStore['access']
  const form = createFormStore({ state: 'edit', recordId: '1', access, worksheet, values: { notes: 1 } })
  // Waits for lines alone, so notes is still on its way when the change is made and sent.
  await vi.waitFor(() => expect(form.hasAllRows('lines')).toBe(true))
  const send = effectScope().run(useSend)!

  const added: SubFormRow = { rowId: 'T_1', operateType: 'CREATE' }
  form.setValue('lines', [added], 'user')
  // The notes arrive in the middle of the request. By then useSend has picked the changed values,
  // which hold lines only.
  await send(form, async () => {
    bringNotes()
    await vi.waitFor(() => expect(form.values.notes).toEqual(notes))
  })
  expect(form.isEdited).toBe(false)

  form.setValue('lines', [], 'user')
  const request = vi.fn(async () => {})
  await send(form, request)
  // The removed row goes out as a DELETE with T_1 as its recordId, so the form counts it as saved
  // although the record was never read again.
  expect(request).toHaveBeenCalledWith({ lines: [{ ...added, operateType: 'DELETE', recordId: 'T_1' }] })
})
