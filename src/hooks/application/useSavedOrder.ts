import { shallowRef, watch } from 'vue'
import { quietly } from '@/api/client/requestFailure'
import { t } from '@/locales'
import { toast } from '@/platform'

/**
 * A list that the user puts in order. It shows the new order at once, and the old one again when the server refuses.
 * `save` also tells those who show the same list.
 */
export function useSavedOrder<Item extends { id: string }>(
  list: () => readonly Item[],
  save: (ids: string[]) => Promise<unknown>,
) {
  const items = shallowRef(list())
  watch(list, (loaded) => (items.value = loaded))

  async function sort(next: readonly Item[]) {
    const before = items.value
    items.value = next
    const isSaved = await quietly(save(next.map(({ id }) => id)).then(() => true))
    if (!isSaved) {
      if (items.value === next) items.value = before
      return
    }
    toast(t('common.moveSuccessful'), { icon: 'success' })
  }

  return { items, sort }
}
