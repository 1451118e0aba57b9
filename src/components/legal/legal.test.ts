// @vitest-environment happy-dom
import { countBy } from 'es-toolkit'
import { afterEach, expect, it, vi } from 'vitest'
import type { AppLocale } from '@/core/context'
import { readBlocks } from './blocks'
import { factsOf } from './facts'
import type { LegalDocument } from './legalDocuments'

/**
 * Eager and raw: the texts are at hand as plain strings, keyed by their relative paths.
 */
const texts = import.meta.glob<string>('./documents/*/*.txt', {
  query: '?raw',
  import: 'default',
  eager: true,
})

/**
 * How many lines of each kind a document has. A kind that isn't listed must not occur: one item
 * line in a policy would fail the comparison.
 */
const policy = { title: 1, heading: 14, paragraph: 156, notice: 1, date: 2 }
const agreement = { title: 1, heading: 15, paragraph: 52, item: 25, date: 2 }

it.each<[LegalDocument, AppLocale, object]>([
  // Only here does the list of outside software name the push service, in four lines.
  ['privacy-policy', 'zh-cn', { ...policy, paragraph: 160 }],
  ['privacy-policy', 'zh-hk', policy],
  ['privacy-policy', 'en-us', policy],
  ['privacy-policy', 'id', policy],
  ['service-agreement', 'zh-cn', agreement],
  ['service-agreement', 'zh-hk', agreement],
  ['service-agreement', 'en-us', agreement],
  ['service-agreement', 'id', agreement],
])('the %s in %s is whole', (document, locale, counts) => {
  const facts = factsOf(document, locale)
  const text = texts[`./documents/${document}/${locale}.txt`]!
  const blocks = readBlocks(text, facts)
  expect(countBy(blocks, ({ kind }) => kind)).toEqual(counts)
  expect(blocks.slice(-2).map(({ kind }) => kind)).toEqual(['date', 'date'])

  // Taken from the raw text, because readBlocks fills an unknown place with nothing, and the gap
  // wouldn't show in the blocks. The pattern also catches names that readBlocks wouldn't replace,
  // such as one with a hyphen.
  const places = [...text.matchAll(/\{(.*?)\}/g)].map(([, name]) => name!)
  expect(places.filter((name) => !facts[name])).toEqual([])
  // The last block that mentions the email address marks the contact section, so the block before
  // it should be that section's numbered heading.
  const contact = blocks.findLastIndex((block) => block.text.includes(facts.email!))
  expect(blocks[contact - 1]?.text).toMatch(document === 'privacy-policy' ? /^十三、/ : /^十五、/)
})

afterEach(() => vi.unstubAllEnvs())

it('shows a published copy only in its own language', async () => {
  vi.stubEnv('VITE_PRIVACY_POLICY_CN_URL', 'https://site.example/cn')
  vi.stubEnv('VITE_SERVICE_AGREEMENT_ID_URL', 'https://site.example/id')
  // Imported only after the variables are stubbed, so that the module can't load with the earlier
  // ones.
  const { publishedAddress } = await import('./publishedAddress')
  expect(publishedAddress('privacy-policy', 'zh-cn')).toBe('https://site.example/cn')
  // The copy for zh-cn must not stand in for zh-hk.
  expect(publishedAddress('privacy-policy', 'zh-hk')).toBe('')
  expect(publishedAddress('service-agreement', 'id')).toBe('https://site.example/id')
  expect(publishedAddress('privacy-policy', 'id')).toBe('')
})
