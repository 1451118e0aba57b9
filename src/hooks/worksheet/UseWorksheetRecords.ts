import { plainList } from '@/api/firstQuestions'
import { range, uniqBy } from 'es-toolkit'
import { reactive, ref } from 'vue'
import type { RequestOptions } from '@/api/client/requestClient'
import { quietly, RequestFailure } from '@/api/client/requestFailure'
import type { PageResult } from '@/api/types/replies'
import type { RecordQuery, WorksheetRecord } from '@/api/types/worksheets'
import { parseConditions, type FilterCondition } from '@/core/conditions'
import type { RecordAccess } from '../access/recordAccess'
import { usePagedList } from '../usePagedList'
import { onRecordEvent } from './recordEvents'

/** The records of one worksheet as one of its views shows them, page by page. */
export function UseWorksheetRecords(access: RecordAccess) {
  /** What the next `getRecords` asks for. */
  const filterParams = reactive({
    ...plainList,
    ...(!access.isMember && { size: 10 }),
    viewId: '',
    filters: [] as FilterCondition[],
  })
  /** The first page has arrived. */
  const renderPage = ref(false)

  const {
    items: recordsData,
    total: searchCountRef,
    loading,
    failure,
    loadMore,
    reload,
  } = usePagedList(loadPage, { followsMoves: true })

  /** What the list shows. Later pages belong to it, whatever is typed into the search meanwhile. */
  let selection: { worksheetId: string; query: Omit<RecordQuery, 'page'> & { size: number } } | undefined
  /** Records that were deleted since the latest page came. Those behind them have moved up into pages that are loaded already. */
  let gaps = 0

  /** Starts the list anew, from its first page. */
  async function getRecords(worksheetId: string) {
    const { filters, ...params } = filterParams
    if (!worksheetId || !params.viewId) return
    const mine = {
      worksheetId,
      query: { ...params, filters: filters.length ? JSON.stringify(filters) : plainList.filters },
    }
    selection = mine
    gaps = 0
    renderPage.value = false
    await reload()
    if (mine === selection) renderPage.value = !failure.value
  }

  function fetchPage(page: number, options?: RequestOptions) {
    const { worksheetId, query } = selection!
    return access.findRecords(worksheetId, { page, ...query }, options)
  }

  async function loadPage(page: number): Promise<PageResult<WorksheetRecord>> {
    const [mine, gapsBefore] = [selection, gaps]
    const first = Math.max(1, page - Math.ceil(gaps / selection!.query.size))
    const pages = await Promise.all(range(first, page + 1).map((each) => fetchPage(each)))
    const { records, total } = pages.at(-1)!
    // Others have deleted some, too.
    if (mine === selection && page > 1 && total < searchCountRef.value) {
      gaps += searchCountRef.value - total
      searchCountRef.value = total
    }
    // Nobody can say whether the server had deleted another one by then.
    if (gaps > gapsBefore) return loadPage(page)
    gaps = 0
    const known = new Set(recordsData.value.map(({ id }) => id))
    const fresh = pages.flatMap((each) => each.records).filter(({ id }) => !known.has(id))
    // A page may come short, and others may have deleted records meanwhile: the last one is known by its place.
    const isLast = !records.length || page * selection!.query.size >= total
    const shown = known.size + fresh.length
    return { records: fresh, total: isLast ? shown : Math.max(total, shown + 1) }
  }

  async function replaceRecord(current: WorksheetRecord) {
    const listed = recordsData.value.find(({ id }) => id === current.id)
    if (!listed) return
    recordsData.value = recordsData.value.map((record) => (record === listed ? current : record))
    if (listed.fields.lastModifiedAt === current.fields.lastModifiedAt) return
    const mine = selection
    if ((await hasLeft(current)) && mine === selection) removeRecord(current.id)
  }

  /** Whether the view or the search leaves a changed record out: only the server knows. */
  async function hasLeft({ rowId }: WorksheetRecord) {
    const { worksheetId, query } = selection!
    const itself: FilterCondition = {
      componentId: 'rowId',
      componentType: 'REFERENCE_RECORD',
      filterType: 'CONTAIN',
      spliceType: 'AND',
      value: { type: 'STATIC', value: [{ text: rowId }] },
    }
    const filters = JSON.stringify([...(parseConditions(query.filters) ?? []), itself])
    const own = { ...query, filters, page: 1, size: 1 }
    const found = await quietly(access.findRecords(worksheetId, own, { ownWords: true }))
    return found?.total === 0
  }

  function removeRecord(recordId: string) {
    const others = recordsData.value.filter(({ id }) => id !== recordId)
    if (others.length === recordsData.value.length) return
    recordsData.value = others
    searchCountRef.value--
    gaps++
  }

  let latestCreation: symbol

  /** A new record appears where the view sorts it, as long as that is on the first page. Those around it are renewed. */
  async function renewStart() {
    const mine = selection
    // The record is saved. That the list can't follow is no failure of the save: the list itself offers another try.
    const own = (latestCreation = Symbol())
    const first = await fetchPage(1, { ownWords: true }).catch((error) => {
      if (!(error instanceof RequestFailure)) throw error
      failure.value = error
    })
    if (mine !== selection || own !== latestCreation) return
    if (!first) return void (renderPage.value = false)
    const { records, total } = first
    // Where that is all there is, the list holds nothing else: a record may have left the view by a change.
    const further = records.length < total ? recordsData.value : []
    recordsData.value = uniqBy([...records, ...further], ({ id }: WorksheetRecord) => id)
    searchCountRef.value = total
  }

  onRecordEvent('recordRead', (event) => isShown(event) && void replaceRecord(event.record))
  onRecordEvent('recordDeleted', (event) => isShown(event) && removeRecord(event.recordId))
  onRecordEvent('recordCreated', (event) => {
    if (event.worksheetId !== selection?.worksheetId) return
    // What is under way may not know of it.
    void (renderPage.value ? renewStart() : getRecords(event.worksheetId))
  })

  onRecordEvent('recordLinked', ({ linkedWorksheetId: worksheetId }) => {
    if (isShown({ worksheetId })) void renewStart()
  })

  function isShown({ worksheetId }: { worksheetId: string }) {
    return renderPage.value && worksheetId === selection?.worksheetId
  }

  return {
    filterParams,
    renderPage,
    /** The latest page did not arrive: the first one, as long as `renderPage` is false. */
    failure,
    loading,
    recordsData,
    searchCountRef,
    getRecords,
    getNextPage: loadMore,
  }
}
