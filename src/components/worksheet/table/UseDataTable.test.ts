// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { beforeEach, describe, expect, it } from 'vitest'
import { createComponentModels, type Component } from '@/core/fields'
import { coreContext, setAppLocale } from '@/locales'
import { cardFields } from './shownFields'
import UseDataTable from './UseDataTable.vue'

/**
 * The id serves as the name too, so names read from a card can be compared with ids.
 */
const field = (id: string, others: Partial<Component> = {}): Component => ({
  id,
  type: 'TEXT',
  name: id,
  ...others,
})
const fields = createComponentModels(
  [
    field('a'),
    field('line', { type: 'DIVIDER' }),
    field('b'),
    field('c', { readable: false }),
    field('d'),
    field('e'),
  ],
  coreContext,
)
/**
 * `rowId` differs from `id` and title, so a mix-up of the two ids would show in the test of chosen
 * cards.
 */
const records = ['A', 'B', 'C'].map((title) => ({
  id: title,
  rowId: `row ${title}`,
  title,
  fields: { a: '<b>a</b>' },
}))

beforeEach(() => setAppLocale('en'))

/**
 * The given props come last and replace the default records and fields.
 */
function show(props: object) {
  const wrapper = mount(UseDataTable, { props: { records, fields: cardFields(fields, []), ...props } })
  // A card is found by its text, which has to begin with the title; the tap goes to the first
  // button inside it.
  const tap = (title: string) =>
    wrapper
      .findAll('article')
      .find((card) => card.text().startsWith(title))!
      .find('button')
      .trigger('click')
  return { wrapper, tap }
}

describe('record cards', () => {
  // The divider and the unreadable "c" take none of the three places: with "a" hidden, "e" moves
  // up.
  it.each([
    ['the first three fields that can be read', [], ['a', 'b', 'd']],
    ['without those that are withheld', ['a'], ['b', 'd', 'e']],
  ])('show %s', (_, hidden, names) => {
    const { wrapper } = show({ fields: cardFields(fields, hidden) })
    const shown = wrapper.find('article').findAll('.name')
    expect(shown.map((name) => name.text())).toEqual(names)
  })

  it('report taps, except on the one that stands for the record being edited, and show what is chosen', async () => {
    // `toWayProduce` marks the record being edited. The copy keeps the `rowId` of A, which isn't
    // among the chosen ones.
    const own = { ...records[0]!, id: 'D', title: 'D', toWayProduce: true }
    const { wrapper, tap } = show({ records: [...records, own], chosenRowIds: new Set(['row B']) })
    await tap('D')
    await tap('C')
    // One event in the list, with record C, also proves that the earlier tap on D reported
    // nothing.
    expect(wrapper.emitted('open')).toEqual([[records[2]]])
    expect(wrapper.findAll('[aria-pressed=true] strong').map((card) => card.text())).toEqual(['B'])
  })
})
