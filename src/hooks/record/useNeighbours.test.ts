// @vitest-environment happy-dom
import { range } from 'es-toolkit'
import { effectScope, ref } from 'vue'
import { expect, it } from 'vitest'
import type { RecordAccess } from '../access/recordAccess'
import { useNeighbours } from './useNeighbours'

/** A view of 2,500 records: "0", "1" and so on. */
async function openRecord(id: string) {
  // At 1000 records a page this makes three pages, the last with 500, and each id equals its
  // position.
  const view = range(2500).map((number) => ({ id: String(number) }))
  const access = {
    findRecords: async (_: string, { page = 1, size = 0 }) => ({
      records: view.slice((page - 1) * size, page * size),
      total: view.length,
    }),
  } as unknown as RecordAccess
  const shown = ref(id)
  const neighbours = effectScope(true).run(() =>
    useNeighbours(access, { worksheetId: 'orders', viewId: 'all' }, () => shown.value),
  )!
  // This loads the first page only. For "2100", findNeighbour has to fetch the other two itself.
  await neighbours.loadNeighbours()
  return neighbours
}

it.each([
  ['0', null, '1'],
  ['999', '998', '1000'],
  ['1000', '999', '1001'],
  ['2100', '2099', '2101'],
  ['2499', '2498', null],
  // It isn't in the view.
  ['other', null, '0'],
])('record %s of a long view stands between %s and %s', async (id, before, after) => {
  expect(await (await openRecord(id)).findNeighbour(1)).toBe(after)
  // A fresh start, because the step forward may have loaded further pages. From "999", the step
  // back has to manage with the first page.
  const neighbours = await openRecord(id)
  expect(await neighbours.findNeighbour(-1)).toBe(before)
  expect(neighbours.isFirst.value).toBe(before === null)
  // isLast needs the whole view, which findNeighbour has loaded by the time it gives null.
  if (after === null) expect(neighbours.isLast.value).toBe(true)
})
