import { range } from 'es-toolkit'
import type { PageResult } from './types/replies'

/** All of a list, however many pages of this size that are. */
export async function findAll<T>(size: number, find: (page: number) => Promise<PageResult<T>>): Promise<T[]> {
  // The first page tells how many there are. The others needn't wait for each other.
  const first = await find(1)
  const others = await Promise.all(range(2, Math.ceil(first.total / size) + 1).map(find))
  return [first, ...others].flatMap(({ records }) => records)
}
