/** How long it takes at most until another window reads what this one has stored. */
const storageDelay = 100

/** Lets only one window of the app at a time do something. Where browsers can't tell, each goes ahead. */
export function oneWindowAtATime<T>(name: string, work: () => Promise<T>): Promise<T> {
  // Absent on addresses without encryption.
  const locks = navigator.locks as LockManager | undefined
  if (!locks) return work()
  return new Promise((resolve, reject) => {
    const turn = locks.request(name, async () => {
      await work().then(resolve, reject)
      await new Promise((free) => setTimeout(free, storageDelay))
    })
    // A browser that keeps the app from its storage refuses this, too.
    turn.catch(() => work().then(resolve, reject))
  })
}
