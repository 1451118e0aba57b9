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
    const names = records.map((record) => {
      const [first] = [read(record)].flat() as ({ nickname: string } | string)[]
      return typeof first === 'object' ? first.nickname : first
    })
    return names.filter((name, index) => name !== names[index - 1])
  }
  expect(await namesIn('ASC')).toEqual(expected)
  expect(await namesIn('DESC')).toEqual(expected.toReversed())
})
