/*
 * Grows a list by pages of two while its source changes between calls.
 */
import { expect, it } from 'vitest'
import { usePagedList } from './usePagedList'

it('misses none and shows none twice when others change the list while it grows', async () => {
  let entries = ['a', 'b', 'c', 'd', 'e', 'f', 'g']
  const list = usePagedList(async (page) => ({
    records: entries.slice(2 * (page - 1), 2 * page).map((id) => ({ id })),
    total: entries.length,
  }))
  const shown = () => list.items.value.map(({ id }) => id)
  await list.loadMore()
  entries = entries.slice(1)
  // Page 2 is now d, e and the total fell from 7 to 6, so both pages are loaded again; otherwise b
  // would follow a.
  await list.loadMore()
  expect(shown()).toEqual(['b', 'c', 'd', 'e'])
  entries = ['new', ...entries]
  // Page 3 is now e, f; the second e is dropped by its id.
  await list.loadMore()
  // Whoever reads down the list isn't moved on by what has come above.
  expect(shown()).toEqual(['b', 'c', 'd', 'e', 'f'])
})
