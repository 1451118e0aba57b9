/** A second tap does nothing while the first one is at work. */
export function oneAtATime<Input extends unknown[], Result>(work: (...input: Input) => Promise<Result>) {
  let isBusy = false
  return async (...input: Input): Promise<Result | undefined> => {
    if (isBusy) return undefined
    isBusy = true
    try {
      return await work(...input)
    } finally {
      isBusy = false
    }
  }
}
