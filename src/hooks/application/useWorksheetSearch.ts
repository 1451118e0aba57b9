import { useTimeoutFn } from '@vueuse/core'
import { shallowRef } from 'vue'
import { quietly } from '@/api/client/requestFailure'
import { wholeList } from '@/api/service'
import type { Section } from '@/api/types/worksheets'
import { WorksheetApi } from '@/api/WorksheetApi'
import { usePage } from '@/platform'
import { createLatest } from '@/utils/latest'
import { onContentsChanged } from './contentsEvents'

/**
 * Looks for an application's worksheets by the text in the title bar, once the user stops typing. `found` holds one
 * group without a name, and undefined outside a search.
 */
export function useWorksheetSearch(appId: string) {
  const { titleBar, onSearchInput, onSearchConfirm } = usePage()
  const found = shallowRef<Section[]>()
  const latest = createLatest()

  /** After a failure the list stays as it was. */
  async function search(text: string) {
    const query = { search: text, applicationId: appId, ...wholeList, subWorksheetFlag: false }
    const reply = await latest.ask(quietly(WorksheetApi.getInstance().get(query)))
    if (reply) found.value = [asSection(reply.data.records)]
  }

  const { start, stop } = useTimeoutFn(search, 800, { immediate: false })
  onSearchInput((text) => start(text))
  onSearchConfirm((text) => text || endSearch())
  onContentsChanged(appId, () => found.value && void search(titleBar.search?.value ?? ''))

  /** Answers that are still under way are dropped. */
  function endSearch() {
    stop()
    latest.outdate()
    found.value = undefined
    if (titleBar.search) titleBar.search.value = ''
  }

  return { found, endSearch }
}

const asSection = (worksheets: Section['worksheets']): Section => ({
  id: '-1',
  name: '',
  defaultFlag: true,
  hideFlag: false,
  worksheets,
})
