import { reactive, ref } from 'vue'
import { quietly } from '@/api/client/requestFailure'
import { plainList } from '@/api/firstQuestions'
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

  /** What the list shows. Later pages belong to it, whatever is typed into the search meanwhile. */
  let selection: { worksheetId: string; query: Omit<RecordQuery, 'page'> } | undefined

  const {
    items: recordsData,
    total: searchCountRef,
    loading,
    failure,
    isOutdated,
    loadMore,
    reload,
    renew,
    remove,
  } = usePagedList((page, options) => {
    const { worksheetId, query } = selection!
    return access.findRecords(worksheetId, { page, ...query }, options)
  })

  /** Starts the list anew, from its first page. */
  async function getRecords(worksheetId: string) {
    const { filters, ...params } = filterParams
    if (!worksheetId || !params.viewId) return
    const mine = {
      worksheetId,
      query: { ...params, filters: filters.length ? JSON.stringify(filters) : plainList.filters },
    }
    selection = mine
    renderPage.value = false
    await reload()
    if (mine === selection) renderPage.value = !failure.value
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

  const removeRecord = (recordId: string) => remove(({ id }) => id === recordId)

  /** The change itself is saved. That the list can't follow is no failure of it: the list itself offers another try. */
  const follow = () => void renew({ ownWords: true })

  onRecordEvent('recordRead', (event) => isShown(event) && void replaceRecord(event.record))
  onRecordEvent('recordDeleted', (event) => isShown(event) && removeRecord(event.recordId))
  onRecordEvent('recordLinked', ({ linkedWorksheetId: worksheetId }) => isShown({ worksheetId }) && follow())
  onRecordEvent('recordCreated', ({ worksheetId }) => {
    if (isShown({ worksheetId })) follow()
    // The first page is still on its way, and may not hold the new record.
    else if (worksheetId === selection?.worksheetId) void getRecords(worksheetId)
  })

  function isShown({ worksheetId }: { worksheetId: string }) {
    return renderPage.value && worksheetId === selection?.worksheetId
  }

  return {
    filterParams,
    renderPage,
    /** The latest page did not arrive: the first one, as long as `renderPage` is false. */
    failure,
    /** A change of the user's own, such as a new record, may be missing in what is shown. */
    isOutdated,
    loading,
    recordsData,
    searchCountRef,
    getRecords,
    getNextPage: loadMore,
  }
}
