import { computed, shallowRef, watch } from 'vue'
import type { WorksheetRecord } from '@/api/types/worksheets'
import type { ComponentModel, LinkedRecord } from '@/core/fields'
import type { RecordAccess } from '@/hooks/access/recordAccess'
import { usePagedList } from '@/hooks/usePagedList'
import { askForCandidates, type ChoosingForm } from './candidates'

const pageSize = 200

interface Choice {
  field: ComponentModel
  worksheetId: string
  form?: ChoosingForm
  search: string
  scanned: string
  /** What isn't offered again. */
  hidden: readonly LinkedRecord[]
}

/** The records that a reference field could hold. The last ones stay in sight until the next answer is there. */
export function useCandidates(access: RecordAccess, choice: () => Choice) {
  const { items, total, loading, failure, loadMore, reload } = usePagedList((page) => {
    const { field, worksheetId, ...question } = choice()
    const { currentUser } = access.source
    return access.findLinkedRecords(worksheetId, field.id, {
      ...askForCandidates(field, { ...question, currentUser }),
      page,
      size: pageSize,
      relatedRecordFlag: false,
      permissionFlag: true,
    })
  })

  const found = shallowRef<{ records: WorksheetRecord[]; total: number }>()
  watch(loading, (isLoading) => {
    if (!isLoading && !failure.value) found.value = { records: items.value, total: total.value }
  })

  const records = computed(() => {
    const hidden = new Set(choice().hidden.map(({ rowId }) => rowId))
    return found.value?.records.filter(({ rowId }) => !hidden.has(rowId))
  })

  return {
    /** Undefined before the first answer. */
    records,
    count: computed(() =>
      found.value ? found.value.total - found.value.records.length + records.value!.length : 0,
    ),
    /** How many have arrived, and how many there are, with those that aren't offered. */
    loaded: computed(() => items.value.length),
    total,
    failure,
    loadMore,
    reload,
  }
}
