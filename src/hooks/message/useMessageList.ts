import { takeWhile } from 'es-toolkit'
import { ref } from 'vue'
import { OrganizationApi } from '@/api/OrganizationApi'
import type { MessageRecord } from '@/api/types/messages'
import type { PageResult } from '@/api/types/replies'
import { useMessageStore } from '@/stores/message'
import { usePagedList } from '../usePagedList'

const size = 10
const readFlags = { allMessage: null, unread: false, read: true }

/** The messages of a tab, page by page. What was ticked as read leaves the list. */
export function useMessageList() {
  const api = OrganizationApi.getInstance()
  const store = useMessageStore()
  const ticked = ref(new Set<string>())
  const findKnown = () => new Set([...items.value.map(({ id }) => id), ...ticked.value])

  async function ask(page: number) {
    const query = { page, size, type: store.actTab, readFlag: readFlags[store.msType] }
    return (await api.getMessages(query)).data
  }

  /**
   * Those that were read since are no longer among the server's unread ones, and new ones may have come: what follows in the
   * list can stand on a page that was loaded before.
   */
  async function loadFollowing(): Promise<PageResult<MessageRecord>> {
    const known = findKnown()
    const unread = items.value.filter(({ readFlag }) => !readFlag)
    const passed = store.msType === 'unread' ? unread.length : known.size
    for (let page = Math.floor(passed / size) + 1; ; page++) {
      const data = await ask(page)
      const records = data.records.filter(({ id }) => !known.has(id))
      const isLast = page * size >= data.total
      // The list may show more than the server counts: of the total, only whether there is more matters.
      const shown = items.value.length + records.length
      if (records.length || isLast) return { records, total: isLast ? shown : shown + 1 }
    }
  }

  const { items, reload, ...list } = usePagedList<MessageRecord>(loadFollowing, { followsMoves: true })

  function startAnew() {
    ticked.value.clear()
    return reload()
  }

  return {
    ...list,
    items,
    /** Puts what has come since on top, and leaves the others as they are. */
    async addNew() {
      const shown = items.value
      const { records } = await ask(1)
      // It may be the list of another tab or organization by now.
      if (items.value !== shown) return
      const known = findKnown()
      const fresh = takeWhile(records, ({ id }) => !known.has(id))
      // There may be more of them on further pages.
      if (fresh.length === size) return startAnew()
      items.value = [...fresh, ...items.value]
      list.total.value += fresh.length
    },
    reload: startAnew,
    /** The message stays in its place, also among unread ones. */
    showAsRead(id: string) {
      items.value = items.value.map((message) =>
        message.id === id ? { ...message, readFlag: true } : message,
      )
    },
    remove(id: string) {
      ticked.value.add(id)
      // The list may show another tab by now.
      const others = items.value.filter((message) => message.id !== id)
      list.total.value -= items.value.length - others.length
      items.value = others
    },
  }
}
