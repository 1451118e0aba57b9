/** Gives the same numbers in every run, so that whoever looks for something in the demo knows that it is there. */
export function createRandom(seed: number) {
  let state = seed

  function next(): number {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }

  return {
    between: (lowest: number, highest: number) => lowest + Math.floor(next() * (highest - lowest + 1)),
    pick: <T>(list: readonly T[]): T => list[Math.floor(next() * list.length)]!,
    /** True so often: 0.2 in one of five cases. */
    chance: (share: number) => next() < share,
  }
}

export type Random = ReturnType<typeof createRandom>
