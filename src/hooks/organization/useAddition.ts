import { useTimeoutFn } from '@vueuse/core'
import { ref } from 'vue'
import { quietly } from '@/api/client/requestFailure'
import { t, type TextKey } from '@/locales'
import { openPage, toast, usePage } from '@/platform'

/**
 * Adds somebody or something to the organization, once however often the user taps, and then shows the contacts. The form
 * stays below them: `clear` empties it, so that nothing is added again from there.
 */
export function useAddition(notice: TextKey, clear: () => void) {
  /** Also while the user reads that it worked. */
  const isSending = ref(false)
  const { onHide, isOnTop } = usePage()
  onHide(() => (isSending.value = false))

  const { start: showContacts } = useTimeoutFn(
    () => {
      if (isOnTop()) openPage('/pages/teams/contacts')
    },
    1500,
    { immediate: false },
  )

  async function send(request: () => Promise<unknown>) {
    if (isSending.value) return
    isSending.value = true
    if (await quietly(request())) {
      toast(t(notice), { icon: 'success' })
      clear()
      showContacts()
    } else {
      isSending.value = false
    }
  }

  return { isSending, send }
}
