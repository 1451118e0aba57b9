import { computed, ref, watch } from 'vue'

/** More than fits on two screens. */
const step = 60

/** The beginning of a list of thousands that is there whole. It grows when the user comes near its end. */
export function useDrawnPart<Item>(all: () => readonly Item[]) {
  const length = ref(step)
  watch(all, () => (length.value = step))

  return {
    drawn: computed(() => all().slice(0, length.value)),
    drawMore: () => void (length.value += step),
  }
}
