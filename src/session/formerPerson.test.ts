// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { personalStores } from './formerPerson'

const modules = import.meta.glob<object>(['../stores/*.ts', '!**/*.test.ts'], { eager: true })
const idsOf = (values: unknown[]) =>
  values.flatMap((value) => (Object(value).$id as string | undefined) ?? [])

// Store files are found by pattern, so a new store fails this test until it joins
// `personalStores`, which `forgetStores` resets, or the two names kept here.
it('leaves the next person no store but the token and the theme', () => {
  const all = Object.values(modules).flatMap((module) => idsOf(Object.values(module)))
  expect(all.sort()).toEqual([...idsOf(personalStores), 'config', 'theme'].sort())
})
