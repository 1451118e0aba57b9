import type { Database } from '../base/database.ts'

type Queue = ReturnType<typeof createQueue>

const queues = new WeakMap<Database, Queue>()

/** Everything that writes records waits in one queue: what is calculated from a record must not be overtaken by its next change. */
export function queueOf(db: Database): Queue {
  const queue = queues.get(db) ?? createQueue()
  queues.set(db, queue)
  return queue
}

/** Does one piece of work after the other. */
function createQueue() {
  let last: Promise<unknown> = Promise.resolve()
  return <Result>(work: () => Promise<Result>): Promise<Result> => {
    const result = last.then(work)
    last = result.catch(() => {})
    return result
  }
}
