import { shallowRef, watch } from 'vue'
import { quietly } from '@/api/client/requestFailure'
import { t } from '@/locales'
import { toast } from '@/platform'

/**
 * A list that the user puts in order. It shows the new order at once, and the one that holds when the server refuses.
 * `save` also tells those who show the same list, whatever comes of it: only the answer may have been lost.
 */
export function useSavedOrder<Item extends { id: string }>(
  list: () => readonly Item[],
  save: (ids: string[]) => Promise<unknown>,
) {
  const items = shallowRef(list())
  let isSaving = false
  // What is loaded meanwhile doesn't know of the latest order.
  watch(list, (loaded) => isSaving || (items.value = loaded))

  /** One order goes out at a time, or a slow line might bring the latest one first. */
  async function sort(next: readonly Item[]) {
    items.value = next
    if (isSaving) return
    isSaving = true
    let sent: readonly Item[]
    let isSaved: true | undefined
    do {
      sent = items.value
      isSaved = await quietly(save(sent.map(({ id }) => id)).then(() => true as const))
    } while (items.value !== sent)
    isSaving = false
    if (isSaved) toast(t('common.moveSuccessful'), { icon: 'success' })
    else items.value = list()
  }

  return { items, sort }
}
