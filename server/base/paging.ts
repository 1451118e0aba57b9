import type { Context } from 'hono'
import type { PageResult } from '../../src/api/types/replies.ts'

export interface Paging {
  page: number
  size: number
}

/** Callers that name no page want the whole list. */
const wholeList = 1000
const largestPage = 100_000

export function readPaging({ req }: Context): Paging {
  return {
    page: positive(req.query('page')) ?? 1,
    size: Math.min(positive(req.query('size')) ?? wholeList, largestPage),
  }
}

/** One page of a list that lies ready whole. */
export function takePage<Item>(items: readonly Item[], { page, size }: Paging): PageResult<Item> {
  return { records: items.slice((page - 1) * size, page * size), total: items.length }
}

function positive(text: string | undefined): number | undefined {
  const number = Number(text)
  return Number.isSafeInteger(number) && number > 0 ? number : undefined
}
