/*
 * Answers two overlapping loads in reverse order and checks that the earlier one changes nothing.
 */
import { expect, it } from 'vitest'
import { useLoader } from './useLoader'

it('keeps to the latest question, whatever arrives last', async () => {
  const answers = new Map<string, (answer: string) => void>()
  const { data, load } = useLoader((name: string) => new Promise<string>((tell) => answers.set(name, tell)))
  // Both questions are asked at once, so both resolvers are in the map.
  const loads = [load('first'), load('second')]
  answers.get('second')!('new')
  answers.get('first')!('old')
  expect(await Promise.all(loads)).toEqual([false, true])
  expect(data.value).toBe('new')
})
