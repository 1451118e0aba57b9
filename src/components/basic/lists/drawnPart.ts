import { computed, ref, watch } from 'vue'

/** More than fits on two screens. */
const step = 60

/**
 * The beginning of a list of thousands that is there whole, at first as far as what is chosen in it. It grows when the user
 * comes near its end. Another list to choose from begins anew; one that is only shown stays as long as it was.
 */
export function useDrawnPart<Item>(all: () => readonly Item[], isChosen?: (item: Item) => boolean) {
  const enough = () => (isChosen ? all().findIndex(isChosen) : 0) + step
  const length = ref(enough())
  if (isChosen) watch(all, () => (length.value = enough()))

  return {
    drawn: computed(() => all().slice(0, length.value)),
    drawMore: () => void (length.value += step),
  }
}
