// @vitest-environment happy-dom
import { effectScope } from 'vue'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { RecordQuery } from '@/api/types/worksheets'
import { WorksheetApi } from '@/api/WorksheetApi'
import { appEvents, type HttpAnswer, type HttpRequest } from '@/platform'
import type { RecordAccess } from '../access/recordAccess'
import { UseWorksheetRecords } from './UseWorksheetRecords'

/** A worksheet with the newest record first, as other people may change it at any time. */
const server = vi.hoisted(() => ({
  ids: [] as number[],
  titles: {} as Record<string, string>,
  pages: [] as string[],
}))

// Pages are cut from server.ids at the moment of the request, so a test changes later answers by
// replacing the ids.
vi.mock('@/platform/device/http', () => ({
  sendRequest: async ({ url, data }: HttpRequest): Promise<HttpAnswer> => {
    const describeRecord = (id: number | string) => ({
      id: String(id),
      title: server.titles[id] ?? '',
      fields: {},
    })
    const single = /records\/(\d+)$/.exec(url)?.[1]
    if (single) return { statusCode: 200, data: { code: 200, data: describeRecord(single) } }
    const { page, size, keywords, filters } = data as Record<string, string> & { page: number; size: number }
    // Finds the row filter that hasLeft adds to its query. Such a question gets a total of 1 or 0.
    const wanted = /"rowId".*"text":"(\d+)"/.exec(filters!)?.[1]
    const ids = wanted ? server.ids.filter((id) => String(id) === wanted) : server.ids
    // Checks of a single row stay out of the log. A search for 'tea ' would log page 2 as 'tea 2'.
    if (!wanted) server.pages.push(keywords! + page)
    const records = ids.slice((page - 1) * size, page * size).map(describeRecord)
    return { statusCode: 200, data: { code: 200, data: { records, total: ids.length } } }
  },
}))

/**
 * countDown(3) gives [3, 2, 1].
 */
const countDown = (from: number) => Array.from({ length: from }, (_, index) => from - index)

/**
 * Goes through the real WorksheetApi, so requests end in the mock above. As a member, the list
 * keeps the page size of plainList instead of 10.
 */
const access = {
  isMember: true,
  findRecords: async (worksheetId: string, query: RecordQuery) =>
    (await WorksheetApi.getInstance().getRecords(worksheetId, query)).data,
} as RecordAccess

/**
 * The view must be set first: getRecords returns without asking when viewId is empty.
 */
async function openList() {
  const list = effectScope(true).run(() => UseWorksheetRecords(access))!
  list.filterParams.viewId = 'view'
  await list.getRecords('orders')
  return list
}

type List = Awaited<ReturnType<typeof openList>>

const idsOf = ({ recordsData }: List) => recordsData.value.map(({ id }) => Number(id))

/**
 * Ends only when the length reaches the count, so a list that neither grows nor lowers its count
 * would loop forever.
 */
async function loadAll(list: List) {
  while (list.recordsData.value.length < list.searchCountRef.value) await list.getNextPage()
}

beforeEach(() => {
  Object.assign(server, { ids: countDown(45), titles: {}, pages: [] })
})

describe('a list of records', () => {
  it('misses none when some are deleted while it is half loaded', async () => {
    const list = await openList()
    // The list holds 45 to 26. Without 40, record 25 moves up into page 1 and page 2 starts at 24,
    // so simply asking for page 2 would skip 25.
    server.ids = server.ids.filter((id) => id !== 40)
    appEvents.emit('recordDeleted', { worksheetId: 'orders', recordId: '40' })
    expect(list.searchCountRef.value).toBe(44)
    await loadAll(list)
    expect(idsOf(list)).toEqual(server.ids)
  })

  it('misses none when one is deleted while a page is under way', async () => {
    const list = await openList()
    server.ids = server.ids.filter((id) => id !== 40)
    // Not awaited yet: the page is already cut from the shortened ids while the list still holds
    // 40.
    const nextPage = list.getNextPage()
    appEvents.emit('recordDeleted', { worksheetId: 'orders', recordId: '40' })
    await nextPage
    await loadAll(list)
    expect(idsOf(list)).toEqual(server.ids)
  })

  it('misses none when others delete some, however many', async () => {
    const list = await openList()
    await list.getNextPage()
    // Leaves 45 and 19 to 1, twenty records, while the list holds forty. Page 3 would be empty,
    // and no event tells the list.
    server.ids = countDown(45).filter((id) => id > 44 || id < 20)
    await loadAll(list)
    expect(idsOf(list)).toEqual(server.ids)
  })

  it('shows none twice and comes to an end when others add some meanwhile', async () => {
    const list = await openList()
    // Page 2 now starts at 27, so 27 and 26 come a second time. The new 47 and 46 stay out, and
    // the count has to settle at 45 for loadAll to end.
    server.ids = countDown(47)
    await loadAll(list)
    expect(idsOf(list)).toEqual(countDown(45))
  })

  it('begins anew when others have added more than a page', async () => {
    const list = await openList()
    // Page 2 now runs from 55 to 36, and so brings records newer than the first one shown.
    server.ids = countDown(75)
    await loadAll(list)
    expect(idsOf(list)).toEqual(server.ids)
  })

  it('takes in a new record without starting again', async () => {
    const list = await openList()
    await list.getNextPage()
    server.ids = countDown(46)
    appEvents.emit('recordCreated', { worksheetId: 'orders' })
    // Both loaded pages are renewed: 46 to 7, still forty records.
    await vi.waitFor(() => expect(idsOf(list)).toEqual(countDown(46).slice(0, 40)))
    await loadAll(list)
    expect(idsOf(list)).toEqual(countDown(46))
  })

  it('drops what has left a short view when a record is added', async () => {
    server.ids = [3, 2, 1]
    const list = await openList()
    // One record came and one went, so the total stays 3 and can't reveal the change.
    server.ids = [4, 3, 1]
    appEvents.emit('recordCreated', { worksheetId: 'orders' })
    await vi.waitFor(() => expect(idsOf(list)).toEqual([4, 3, 1]))
  })

  it('shows a changed record as it is now, and leaves other worksheets alone', async () => {
    const list = await openList()
    for (const [worksheetId, id] of [
      ['visits', '43'],
      ['orders', '44'],
    ] as const) {
      // Neither side has a lastModifiedAt, so replaceRecord swaps the record and stops before it
      // asks the server.
      const record = { id, rowId: id, title: 'new', fields: {} }
      appEvents.emit('recordRead', { worksheetId, recordId: id, record })
    }
    expect(list.recordsData.value[1]?.title).toBe('new')
    expect(list.recordsData.value[2]?.title).toBe('')
    expect(server.pages).toEqual(['1'])
  })

  it('drops a changed record once it has left the view, and misses none of the others', async () => {
    const list = await openList()
    server.ids = server.ids.filter((id) => id !== 40)
    for (const id of ['40', '41']) {
      // The new lastModifiedAt makes replaceRecord ask whether the view still holds the record: 40
      // gets a total of 0 and goes, 41 gets 1 and stays.
      const record = { id, rowId: id, title: 'new', fields: { lastModifiedAt: 'now' } }
      appEvents.emit('recordRead', { worksheetId: 'orders', recordId: id, record })
    }
    await vi.waitFor(() => expect(idsOf(list)).not.toContain(40))
    await loadAll(list)
    expect(idsOf(list)).toEqual(server.ids)
  })

  it('keeps to its search while another text is typed', async () => {
    const list = await openList()
    // getRecords has copied the keywords into its selection, so later pages are still asked for
    // without 'tea '.
    list.filterParams.keywords = 'tea '
    await loadAll(list)
    expect(server.pages).toEqual(['1', '2', '3'])
  })
})
