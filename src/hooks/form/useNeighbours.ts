import { computed, shallowRef } from 'vue'
import { WorksheetApi } from '@/api/WorksheetApi'

/** As many records of a view as one can step through. */
const longestWalk = 1000

/** The records before and after one, in the order of its view. */
export function useNeighbours(worksheetId: string, viewId: string, recordId: () => string | undefined) {
  const ids = shallowRef<string[]>([])

  const position = computed(() => ids.value.indexOf(recordId() ?? ''))
  const previous = computed(() => ids.value[position.value - 1])
  const next = computed(() => ids.value[position.value + 1])

  /** Without an answer, there are simply no neighbours. */
  async function loadNeighbours() {
    const query = { page: 1, size: longestWalk, viewId }
    const reply = await WorksheetApi.getInstance()
      .getRecords(worksheetId, query)
      .catch(() => undefined)
    if (reply?.data.records.length) ids.value = reply.data.records.map(({ id }) => id)
  }

  return { previous, next, loadNeighbours }
}
