import { expect, it } from 'vitest'
import { RequestFailure } from '@/api/client/requestFailure'
import { lookUp } from './lookups'

it.each([
  [400, 'nothing found'],
  [403, 'nothing found'],
  [404, 'nothing found'],
  [401, 'asked again'],
  [408, 'asked again'],
  [429, 'asked again'],
  [500, 'asked again'],
])('a lookup that ends with %i counts as %s', async (status, expected) => {
  const answer = lookUp(Promise.reject(new RequestFailure(status, {})))
  expect(await answer.then(() => 'nothing found').catch(() => 'asked again')).toBe(expected)
})
