/** A second tap does nothing while the first one is at work. */
export function oneAtATime<Input extends unknown[]>(work: (...input: Input) => Promise<void>) {
  let isBusy = false
  return async (...input: Input): Promise<void> => {
    if (isBusy) return
    isBusy = true
    try {
      await work(...input)
    } finally {
      isBusy = false
    }
  }
}
