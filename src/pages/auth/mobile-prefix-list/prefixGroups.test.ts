// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { setAppLocale } from '@/locales'
import { listFieldPrefixes, listSignInPrefixes } from './prefixGroups'

// Each row holds a locale, the script that a whole name must be written in, and some names in the
// order expected.
it.each([
  ['en', /^[^\p{Script=Han}]+$/u, ['China Hong Kong', 'China Taiwan', 'Cambodia', 'Canada']],
  ['id', /^[^\p{Script=Han}]+$/u, ['Kamboja', 'Korea Selatan', 'Kanada']],
  ['zh-Hans', /^\p{Script=Han}+$/u, ['中国大陆', '中国香港', '中国澳门', '中国台湾']],
  ['zh-Hant', /^\p{Script=Han}+$/u, ['中國大陸', '中國香港', '中國澳門', '中國台灣']],
])(
  'in %s, countries have the names of that language, in the order of their list',
  async (language, writing, some) => {
    await setAppLocale(language)
    const names = (await listSignInPrefixes()).flatMap(({ items }) => items.map(({ name }) => name))
    expect(names.filter((name) => !writing.test(name))).toEqual([])
    // Filtering keeps the order of the list, so this fails on a missing, repeated or misplaced
    // name. In English, China Hong Kong has to come before Cambodia, which alphabetical order
    // would reverse.
    expect(names.filter((name) => some.includes(name))).toEqual(some)
  },
)

it('a telephone field offers its common countries first', async () => {
  await setAppLocale('zh-Hant')
  const groups = await listFieldPrefixes(
    JSON.stringify({ commonCountries: ['HK'], allowCountries: ['HK', 'DE'] }),
  )
  // Hong Kong appears twice: a common country keeps its place under its own letter as well.
  expect(groups.map(({ letter, items }) => [letter, items.map(({ name }) => name)])).toEqual([
    ['#', ['中國香港']],
    ['D', ['德國']],
    ['Z', ['中國香港']],
  ])
  // Null must count as no common countries; as a filter, null would let every country through.
  const [first] = await listFieldPrefixes(JSON.stringify({ commonCountries: null, allowCountries: ['DE'] }))
  expect(first!.letter).toBe('D')
})
