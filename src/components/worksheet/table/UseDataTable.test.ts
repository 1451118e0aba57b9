// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { beforeEach, describe, expect, it } from 'vitest'
import type { Worksheet } from '@/api/types/worksheets'
import type { Component } from '@/core/fields'
import { setAppLocale } from '@/locales'
import { openPages, topPage } from '@/platform'
import { createPage } from '@/platform/pages/page'
import { pageKey } from '@/platform/pages/usePage'
import { registerPages } from '@/platform/start'
import UseDataTable from './UseDataTable.vue'

const list = { path: 'list', titleBar: 'none' } as const
const record = { path: 'pages/worksheets/worksheet-form/index', titleBar: 'none' } as const

const field = (id: string, others: Partial<Component> = {}): Component => ({
  id,
  type: 'TEXT',
  name: id,
  ...others,
})
const worksheet = {
  id: 'orders',
  applicationId: 'shop',
  name: 'Orders',
  components: [
    field('a'),
    field('line', { type: 'DIVIDER' }),
    field('b'),
    field('c', { readable: false }),
    field('d'),
    field('e'),
  ],
  views: [{ id: 'view', name: 'View', type: 'TABLE', components: [{ componentId: 'a', hideFlag: true }] }],
} as unknown as Worksheet
const records = ['A', 'B', 'C'].map((title) => ({
  id: title,
  rowId: `row ${title}`,
  title,
  fields: { a: '<b>a</b>' },
}))

beforeEach(async () => {
  await setAppLocale('en')
  registerPages({ routes: [list, record], home: () => '/list', tabs: [], views: {} })
})

function show(props: object) {
  const wrapper = mount(UseDataTable, {
    props: { worksheet, records, ...props },
    global: { provide: { [pageKey as symbol]: createPage(list, '/list') } },
  })
  const tap = (title: string) =>
    wrapper
      .findAll('article')
      .find((card) => card.text().startsWith(title))!
      .find('button')
      .trigger('click')
  const chosen = () => wrapper.findAll('[aria-pressed=true] strong').map((card) => card.text())
  return { wrapper, tap, chosen }
}

describe('record cards', () => {
  it.each([
    ['the first three fields that can be read', {}, ['a', 'b', 'd']],
    ['without those that the view hides', { fromType: 'worksheetTable', viewId: 'view' }, ['b', 'd', 'e']],
    ['only titles for a view that is gone', { fromType: 'worksheetTable', viewId: 'gone' }, []],
    [
      'without those that the host field withholds',
      {
        isCellEditor: true,
        element: { type: 'REFERENCE_RECORD', childPermission: { b: { readable: false } } },
      },
      ['a', 'd', 'e'],
    ],
  ])('show %s', (_, props, names) => {
    const { wrapper } = show(props)
    expect(
      wrapper
        .find('article')
        .findAll('.name')
        .map((name) => name.text()),
    ).toEqual(names)
  })

  it.each([
    ['one at a time', 'SINGLE', [['A'], ['B'], []]],
    ['several in the order of the taps', 'MULTIPLE', [['A'], ['A', 'B'], ['A']]],
  ])('are chosen %s; a second tap takes one back', async (_, referenceRecordType, steps) => {
    const { tap, chosen } = show({
      mode: 'select',
      element: { type: 'REFERENCE_RECORD', referenceRecordType },
    })
    const taps = []
    for (const title of ['A', 'B', 'B']) {
      await tap(title)
      taps.push(chosen())
    }
    expect(taps).toEqual(steps)
  })

  it('open the record, except for the one that stands for the record being edited', async () => {
    const { tap } = show({
      viewId: 'view',
      records: [...records, { ...records[0], id: 'D', title: 'D', toWayProduce: true }],
    })
    await tap('D')
    expect(openPages).toHaveLength(0)
    await tap('B')
    expect(topPage.value?.query).toEqual({
      appId: 'shop',
      worksheetId: 'orders',
      recordId: 'B',
      viewId: 'view',
      worksheetName: 'Orders',
      shareType: '',
      shareId: '',
    })
  })
})
