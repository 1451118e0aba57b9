import type { Context } from 'hono'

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

function positive(text: string | undefined): number | undefined {
  const number = Number(text)
  return Number.isSafeInteger(number) && number > 0 ? number : undefined
}
