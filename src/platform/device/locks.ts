/** How long it takes at most until another window reads what this one has stored. */
const storageDelay = 100

/** Lets only one window of the app at a time do something. Where browsers can't tell, each goes ahead. */
export async function oneWindowAtATime<T>(name: string, work: () => Promise<T>): Promise<T> {
  // Absent on addresses without encryption.
  const locks = navigator.locks as LockManager | undefined
  if (!locks) return work()
  let leave = () => {}
  await new Promise<void>((begin) => {
    const turn = locks.request(name, () => {
      begin()
      return new Promise<void>((end) => (leave = end))
    })
    // Refused where the browser keeps the app from its storage.
    turn.catch(begin)
  })
  return work().finally(() => setTimeout(leave, storageDelay))
}
