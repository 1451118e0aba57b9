import { computed, shallowRef } from 'vue'

/** A second tap does nothing while the first one is at work. */
export function oneAtATime<Input extends unknown[], Result>(work: (...input: Input) => Promise<Result>) {
  const current = shallowRef<Promise<Result>>()

  async function start(...input: Input): Promise<Result | undefined> {
    if (current.value) return undefined
    try {
      return await (current.value = work(...input))
    } finally {
      current.value = undefined
    }
  }

  return Object.assign(start, {
    /** What is at work right now. */
    current: () => current.value,
    /** For the button that shows it. */
    isBusy: computed(() => current.value !== undefined),
  })
}
