import { ref } from 'vue'

/** For a drawer that begins anew each time: `openings` is its key, and 0 until it is wanted. */
export function useOpenings() {
  const openings = ref(0)
  const isOpen = ref(false)

  function open() {
    openings.value++
    isOpen.value = true
  }

  return { openings, isOpen, open }
}
