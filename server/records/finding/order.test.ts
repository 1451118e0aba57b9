/*
 * Checks the order of records from outside: a demo server is seeded with views that have a sort, a
 * user signs in, and the list is read through the API. The expected names are therefore what a
 * client would see, after both sorting and presenting.
 */
import { expect, test } from 'vitest'
import type { WorksheetRecord } from '../../../src/api/types/worksheets.ts'
import { seedDemo } from '../../demo/seed.ts'
import { startDemo } from '../../testClient.ts'
import { addView } from '../../worksheets/views.ts'

const base = '/worksheet/api/v1/t/worksheets/orders/records'

test.each<[field: string, read: (record: WorksheetRecord) => unknown, expected: unknown[]]>([
  [
    'orders-status',
    ({ fields }) => fields['orders-status'],
    ['draft', 'confirmed', 'packed', 'shipped', 'paid'],
  ],
  ['orders-seller', ({ fields }) => fields['orders-seller'], ['Grace Chan', 'Priya Shah']],
  [
    'createdBy',
    ({ fields }) => fields.createdBy,
    ['Budi Santoso', 'Grace Chan', 'Priya Shah', '黃志強', '李小明'],
  ],
])('records are ordered by what people read in %s', async (field, read, expected) => {
  const demo = startDemo({
    seed(platform) {
      seedDemo(platform)
      for (const direction of ['ASC', 'DESC']) {
        addView(platform.db, 'orders', { id: direction, name: direction, sort: `${field},${direction}` })
      }
    },
  })
  const grace = await demo.signIn('grace', 'harbour')
  const namesIn = async (viewId: string) => {
    const { records } = (await grace(`GET ${base}?viewId=${viewId}`)).body.data as {
      records: WorksheetRecord[]
    }
    // People arrive as objects with a nickname and choices as plain strings, alone or in a list.
    // Only the first is compared, as in the sorting itself.
    const names = records.map((record) => {
      const [first] = [read(record)].flat() as ({ nickname: string } | string)[]
      return typeof first === 'object' ? first.nickname : first
    })
    // Drops a name that equals the one before it. A name that came back later would stay in twice
    // and fail the test, so this also proves that equal values stand together.
    return names.filter((name, index) => name !== names[index - 1])
  }
  expect(await namesIn('ASC')).toEqual(expected)
  // A plain reversal fits only while each listed order has a value here, since blanks stand last
  // in both directions.
  expect(await namesIn('DESC')).toEqual(expected.toReversed())
})

test('a choice in somebody’s own words stands where its option does', async () => {
  const demo = startDemo({
    seed(platform) {
      seedDemo(platform)
      addView(platform.db, 'visits', { id: 'last', name: 'Last first', sort: 'visits-result,DESC' })
    },
  })
  const grace = await demo.signIn('grace', 'harbour')
  const visits = base.replace('orders', 'visits')
  await grace(`PUT ${visits}/visits-3`, { fields: { 'visits-result': ['other:Moved away'] } })
  const { records } = (await grace(`GET ${visits}?viewId=last`)).body.data
  expect(records[0].id).toBe('visits-3')
})
