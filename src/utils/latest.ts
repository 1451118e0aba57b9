/** Only the answer to the latest question counts, and none that is older than a change. What came too late is undefined. */
export function createLatest() {
  let latest = 0
  return {
    async ask<T>(question: Promise<T>): Promise<T | undefined> {
      const mine = ++latest
      const answer = await question
      return mine === latest ? answer : undefined
    },
    /** Something was changed here: what is still under way doesn't know of it. */
    outdate: () => void latest++,
  }
}
