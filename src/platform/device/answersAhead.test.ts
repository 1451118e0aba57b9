/*
 * Checks that an answer kept ahead goes out once, and only to the same question, while it is fresh
 * and nothing has been changed.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { keepAhead, takeAhead } from './answersAhead'
import type { HttpRequest } from './http'

/**
 * The undefined `search` doesn't count, so a request with `{ page: 1 }` alone asks the same.
 */
const request = {
  url: '/records',
  data: { page: 1, search: undefined },
  header: { authorization: 'Bearer a' },
}
const answer = Promise.resolve({ statusCode: 200 })

beforeEach(() => {
  // Must come before `keepAhead`, which notes the time: 31 seconds on the fake clock then exceed
  // the limit of 30.
  vi.useFakeTimers()
  vi.stubGlobal('window', {})
  keepAhead(request, answer)
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('gives an answer once, to whoever asks the same', () => {
  expect(takeAhead({ ...request, data: { page: 1 }, method: 'GET' })).toBe(answer)
  expect(takeAhead(request)).toBeUndefined()
})

it.each<[string, () => unknown, HttpRequest?]>([
  ['somebody else', () => {}, { ...request, header: { authorization: 'Bearer b' } }],
  ['another page', () => {}, { ...request, data: { page: 2 } }],
  ['whoever has changed something', () => takeAhead({ url: '/records/1', method: 'PUT' })],
  ['whoever comes late', () => vi.advanceTimersByTime(31_000)],
])('gives nothing to %s', (_, happens, asked = request) => {
  happens()
  expect(takeAhead(asked)).toBeUndefined()
})
