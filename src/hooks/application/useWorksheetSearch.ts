import { useTimeoutFn } from '@vueuse/core'
import { shallowRef } from 'vue'
import { quietly } from '@/api/client/requestFailure'
import type { Section } from '@/api/types/worksheets'
import { WorksheetApi } from '@/api/WorksheetApi'
import { usePage } from '@/platform'
import { onContentsChanged } from './contentsEvents'

/**
 * Looks for an application's worksheets by the text in the title bar, once the user stops typing. `found` holds one
 * group without a name, and undefined outside a search.
 */
export function useWorksheetSearch(appId: string) {
  const { titleBar, onSearchInput, onSearchConfirm } = usePage()
  const found = shallowRef<Section[]>()
  let latest = 0

  /** After a failure the list stays as it was. */
  async function search(text: string) {
    const mine = ++latest
    const query = { search: text, applicationId: appId, page: 1, size: 10_000, subWorksheetFlag: false }
    const reply = await quietly(WorksheetApi.getInstance().get(query))
    if (!reply || mine !== latest) return
    found.value = [asSection(reply.data.records)]
  }

  const { start, stop } = useTimeoutFn(search, 800, { immediate: false })
  onSearchInput((text) => start(text))
  onSearchConfirm((text) => text || endSearch())
  onContentsChanged(appId, () => found.value && void search(titleBar.search?.value ?? ''))

  /** Answers that are still under way are dropped. */
  function endSearch() {
    stop()
    latest++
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
