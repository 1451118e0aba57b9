/*
 * Checks how a form works out its calculated fields and defaults, both when it opens and while
 * somebody edits it. `open` lays a form over a plain object of values, and its `type` plays the
 * user: it writes one value and waits for what follows from it. `fill` puts a single field among a
 * fixed set of others, runs the defaults and returns what the field got. Lookups are answered by
 * `source`, of which a test can replace single answers to make them slow, failing or countable.
 * The groups go from chains of fields, through tables of templates, fixed entries and formulas, to
 * values from another worksheet.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { FilterCondition } from '../conditions/index.ts'
import { WorksheetModel, type Component, type DefaultValueEntry, type FieldValues } from '../fields/index.ts'
import { keptBack } from '../fields/notHere.ts'
import { WorksheetFormDefaultValue, type DefaultValueSource } from './index.ts'

const context = {
  locale: 'en-us' as const,
  translate: (key: string) => key,
  // The offset is that of the time zone below, so the expected local time reads 10:20 wherever the
  // tests run.
  now: () => new Date('2024-03-15T10:20:30+08:00'),
  timeZone: 'Asia/Hong_Kong',
}

const source: DefaultValueSource = {
  currentUser: { id: 'm1', nickname: 'Ann', departments: [{ id: 'd1', name: 'Sales' }] },
  // No records and no columns by default: a test that looks values up in another worksheet brings
  // its own answers.
  findRecords: async () => [],
  findComponents: async () => [],
  // Only m1 belongs to a department, so a mix-up of members would show as an empty list.
  findDepartments: async (memberId) => (memberId === 'm1' ? [{ id: 'd1', name: 'Sales' }] : []),
  getDepartmentTree: async () => ({ id: 'root', name: 'All', children: [{ id: 'd1', name: 'Sales' }] }),
  findArea: async (address) => (address === 'Central' ? { code: 'HK', name: 'Hong Kong' } : null),
}

/** A form with the given fields and values. `type` names what changed, in order. */
function open(components: Component[], values: FieldValues = {}, answers: Partial<DefaultValueSource> = {}) {
  // Holds only what the form sets by itself. `type` writes to `values` directly, so the field that
  // was typed in doesn't appear here.
  const changes: string[] = []
  // Values with an `id` stand for a saved record of which only a part is at hand; without one the
  // record is new.
  const defaults = new WorksheetFormDefaultValue({
    registry: new WorksheetModel({ components }, context).registry,
    form: {
      get: (id) => values[id],
      set(id, value) {
        values[id] = value
        changes.push(id)
      },
    },
    source: { ...source, ...answers },
    context,
    isSaved: 'id' in values,
    isPartial: 'id' in values,
  })
  return {
    values,
    changes,
    defaults,
    async type(id: string, value: unknown) {
      // The old value has to be kept before it is overwritten, because `followChange` compares
      // against it and the form already gives the new one.
      const before = { [id]: values[id] }
      values[id] = value
      await defaults.followChange([id], before)
    },
  }
}

const formula = (id: string, custom: string): Component => ({
  id,
  type: 'FORMULA',
  extra: { computeType: 'CUSTOM', digitValue: { custom } },
})

/**
 * The empty `extra` matters: without it the template would be taken literally, with `<wanted>`
 * left in the text.
 */
const custom = (
  id: string,
  type: Component['type'],
  template: string,
  rest: Partial<Component> = {},
): Component => ({
  id,
  type,
  ...rest,
  defaultValue: { type: 'CUSTOM', custom: template, extra: [] },
})

describe('the cascade', () => {
  test('rows and their sum follow a field of the record around them', async () => {
    // Counts only the rows whose kind equals the field `wanted` of the record around them.
    const filters: FilterCondition[] = [
      {
        componentId: 'kind',
        componentType: 'TEXT',
        filterType: 'EQUAL',
        value: { type: 'CUSTOM', custom: '<wanted>' },
      },
    ]
    const order = open(
      [
        { id: 'rate', type: 'DIGIT' },
        { id: 'wanted', type: 'TEXT' },
        {
          id: 'lines',
          type: 'SUBFORM',
          referenceWorksheetComponents: [
            formula('amount', '<price> * <rate>'),
            custom('label', 'TEXT_COMB', 'for <wanted>'),
            { id: 'price', type: 'DIGIT' },
          ],
        },
        {
          id: 'total',
          type: 'SUMMARY',
          referenceRecordId: 'lines',
          referenceComponentId: 'amount',
          extra: { type: 'SUM', selectRecordFilters: filters },
        },
      ],
      {
        wanted: 'a',
        lines: [
          { rowId: '1', price: 10, kind: 'a' },
          { rowId: '2', price: 5, kind: 'b' },
        ],
      },
    )
    // The price of each row times 3 gives 30 and 15. The total counts only kind 'a', hence 30.
    await order.type('rate', 3)
    expect(order.values.lines).toMatchObject([{ amount: 30 }, { amount: 15 }])
    expect(order.values.total).toBe(30)
    // No amount changes here, only the filter: now the row of kind 'b' counts, with its 15.
    await order.type('wanted', 'b')
    expect(order.values.total).toBe(15)
    expect(order.values.lines).toMatchObject([{ label: 'for b' }, { label: 'for b' }])
  })

  // The amounts make the total, and the total makes the shares in the same rows. That is no
  // circle, as long as dependencies are followed by column and not by subform.
  test('rows know their share of the sum, whatever has changed and wherever the fields stand', async () => {
    const columns: Component[] = [
      { id: 'price', type: 'DIGIT' },
      formula('amount', '<price> * <double>'),
      formula('share', '<amount> / <total> * 100'),
    ]
    const sumOf = (id: string, referenceComponentId: string): Component => ({
      id,
      type: 'SUMMARY',
      referenceRecordId: 'lines',
      referenceComponentId,
      extra: { type: 'SUM' },
    })
    // The fields stand against the order in which they depend on each other: `rate` comes last but
    // feeds `double`, then `amount`, then `total`, then `share`, then `whole`.
    const order = open(
      [
        sumOf('total', 'amount'),
        sumOf('whole', 'share'),
        { id: 'lines', type: 'SUBFORM', referenceWorksheetComponents: columns },
        formula('double', '<rate> * 2'),
        { id: 'rate', type: 'DIGIT' },
      ],
      { rate: 3, lines: [{ rowId: '1', fields: { price: 10, share: 50 } }] },
    )
    // The rate 3 doubles to 6, so the amount is 10 * 6 = 60. That is the whole total, and the
    // stored share of 50 gives way to 100.
    await order.defaults.calcComputedFields()
    expect(order.values).toMatchObject({ total: 60, lines: [{ amount: 60, share: 100 }] })
    // The new row brings the total to 60 + 180 = 240, which also changes the share of the row that
    // was there before: 60 / 240 is 25%.
    await order.type('lines', [...(order.values.lines as object[]), { rowId: '2', price: 30, amount: 180 }])
    expect(order.values).toMatchObject({ total: 240, whole: 100, lines: [{ share: 25 }, { share: 75 }] })
    // Now `double` is 2, the amounts are 20 and 60, and the total is 80. The shares stay 25 and
    // 75.
    await order.type('rate', 1)
    expect(order.values).toMatchObject({ total: 80, lines: [{ amount: 20, share: 25 }, { amount: 60 }] })
    // Each share now divides 0 by 0, and the sum of the shares still has to be 0.
    await order.type('rate', 0)
    expect(order.values).toMatchObject({ total: 0, whole: 0 })
  })

  test('an order follows its lines, its date and its customer', async () => {
    const order = open([
      formula('due', '<total> + <tax>'),
      formula('tax', '<total> * 0.05'),
      {
        id: 'total',
        type: 'SUMMARY',
        referenceRecordId: 'lines',
        referenceComponentId: 'amount',
        extra: { type: 'SUM' },
      },
      {
        id: 'lines',
        type: 'SUBFORM',
        referenceWorksheetComponents: [formula('amount', '<price> * <count>')],
      },
      { id: 'city', type: 'REFERENCE_FIELD', referenceRecordId: 'customer', referenceComponentId: 'city' },
      { id: 'customer', type: 'REFERENCE_RECORD' },
      custom('label', 'TEXT', 'To <city>: <due>'),
      {
        id: 'payBy',
        type: 'DATE',
        extra: { dateFormatter: 'DAY' },
        defaultValue: { type: 'FORMULA', formula: 'DATEADD(<date>, 1, "M")' },
      },
      { id: 'date', type: 'DATE', extra: { dateFormatter: 'DAY' } },
    ])
    // The row marked as deleted doesn't count: 100 + 20.5 = 120.5. The tax of 6.025 is rounded to
    // 6.03, and 126.53 is due.
    await order.type('lines', [
      { rowId: '1', amount: 100 },
      { rowId: '2', amount: 20.5 },
      { rowId: '3', amount: 7, operateType: 'DELETE' },
    ])
    await order.type('customer', [{ rowId: 'c1', fields: { city: 'Macau' } }])
    // A month after 31 January is the last day of February, the 29th in the leap year 2024.
    await order.type('date', '2024-01-31')
    expect(order.values).toMatchObject({
      total: 120.5,
      tax: 6.03,
      due: 126.53,
      label: 'To Macau: 126.53',
      payBy: '2024-02-29',
    })

    // An emptied date also empties what was worked out from it, instead of leaving the old day.
    await order.type('date', null)
    expect(order.values.payBy).toBe('')
    // The first four follow the lines, the next two the customer and the last two the date. `due`
    // reads both `total` and `tax`, yet is set once, after both are known.
    expect(order.changes).toEqual(['total', 'tax', 'due', 'label', 'city', 'label', 'payBy', 'payBy'])

    // A text that isn't a number leaves the sum empty, not 0.
    await order.type('lines', [{ rowId: '1', amount: 'on request' }])
    expect(order.values.total).toBe('')
  })

  test('what reads a field that is kept back can’t be worked out, nor what reads that', async () => {
    // The field itself is known, but its value may not be read.
    const cost: Component = { id: 'cost', type: 'DIGIT', readable: false }
    const fields: Component[] = [
      cost,
      { id: 'count', type: 'DIGIT' },
      formula('worth', '<cost> * <count>'),
      custom('note', 'TEXT', 'Made in <town~maker>, <count> times'),
      custom('label', 'TEXT', '<count>: <note>'),
      custom('origin', 'TEXT', '<count> by <maker>'),
      { id: 'lines', type: 'SUBFORM', referenceWorksheetComponents: [cost] },
      {
        id: 'sum',
        type: 'SUMMARY',
        referenceRecordId: 'lines',
        referenceComponentId: 'cost',
        extra: { type: 'SUM' },
      },
      {
        id: 'dear',
        type: 'SUMMARY',
        referenceRecordId: 'lines',
        referenceComponentId: 'RECORDS',
        extra: { selectRecordFilters: [{ componentId: 'cost', filterType: 'NOT_EMPTY' }] },
      },
      {
        id: 'maker',
        type: 'REFERENCE_RECORD',
        referenceWorksheetComponents: [{ id: 'town', type: 'TEXT', titleFlag: true, readable: false }],
      },
    ]
    // The `id` makes this a saved record, so a value that is absent may exist elsewhere and can't
    // be taken for empty.
    const record = open(fields, { id: 'saved', count: 2, maker: [{ rowId: 'm' }] })
    await record.type('count', 3)
    await record.type('lines', [{ rowId: '1' }])
    // `worth` reads the cost directly and `note` reads a town through its maker. `label` only
    // reads `note`, and `origin` shows the maker, whose title is the unreadable town. `dear` meets
    // the cost in its filter alone.
    for (const id of ['worth', 'note', 'label', 'origin', 'sum', 'dear'])
      expect(record.values[id], id).toBe(keptBack)

    // A row without its order: `rateOfOrder` isn't among the fields, so the product can't be known
    // either.
    const rowAlone = open([{ id: 'count', type: 'DIGIT' }, formula('worth', '<count> * <rateOfOrder>')], {
      id: 'saved',
    })
    await rowAlone.type('count', 3)
    expect(rowAlone.values.worth).toBe(keptBack)

    // In a new record the cost is at hand in the form, readable or not: 20 * 3 = 60.
    const fresh = open(fields, { cost: 20 })
    await fresh.type('count', 3)
    expect(fresh.values.worth).toBe(60)
  })

  // The run as a whole has to reject, so that the caller learns of it, but not before the fields
  // that need no lookup are filled.
  test('a lookup that fails leaves the other defaults of a new record in place', async () => {
    // The failing field stands between the others, so stopping at the first error would leave
    // `note` empty.
    const form = open(
      [
        custom('area', 'AREA', '<city>'),
        custom('city', 'TEXT', 'Macau'),
        custom('team', 'DEPARTMENT', '<owner>'),
        { id: 'owner', type: 'MEMBER' },
        custom('note', 'TEXT', 'Hello'),
      ],
      { owner: [{ id: 'm1' }] },
      { findDepartments: () => Promise.reject(new Error('offline')) },
    )
    await expect(form.defaults.runAllDefaultValues()).rejects.toThrow('offline')
    expect(form.values).toMatchObject({ city: 'Macau', note: 'Hello' })
  })

  test('two fields that default to each other end up equal', async () => {
    // Each field is the default of the other, a true circle that would never end if a change came
    // back to where it started.
    const pair = open([custom('a', 'TEXT', '<b>'), custom('b', 'TEXT', '<a>')])
    await pair.type('a', 'x')
    await pair.type('b', 'y')
    expect(pair.values).toEqual({ a: 'y', b: 'y' })
    // One change for each time something was typed: the typed field itself isn't set again.
    expect(pair.changes).toEqual(['b', 'a'])
  })

  test('a change recalculates 800 fields and no more, at once', async () => {
    // A hundred more than the limit, so that the cut at 800 shows.
    const dependents = Array.from({ length: 900 }, (_, index) => formula(`f${index}`, '<a> + 1'))
    const many = open([{ id: 'a', type: 'DIGIT' }, ...dependents])
    const times: number[] = []
    for (const value of [1, 2, 3, 4, 5]) {
      // `cpuUsage` counts in microseconds; dividing by 1000 gives milliseconds.
      const start = process.cpuUsage()
      await many.type('a', value)
      times.push(process.cpuUsage(start).user / 1000)
    }
    // The limit holds for each change anew: five changes set 5 * 800 = 4000 values.
    expect(many.changes).toHaveLength(5 * 800)
    // Milliseconds of work, which a busy machine doesn't stretch as it does the clock's.
    expect(Math.min(...times)).toBeLessThan(100)
  })

  test('a slow answer to an earlier change never replaces a later one, nor what the user typed since', async () => {
    // Keeps the lookups open, so that the test decides when and in which order they are answered.
    const answers: ((name: string) => void)[] = []
    const form = open(
      [custom('area', 'AREA', '<city>'), { id: 'city', type: 'TEXT' }, custom('label', 'TEXT', 'To <area>')],
      {},
      {
        findArea: () => new Promise((answer) => answers.push((name) => answer({ code: name, name }))),
      },
    )
    const changes = [form.type('city', 'old')]
    // The first lookup must be on its way before the next change, or there would be no old answer
    // to come late.
    await vi.waitUntil(() => answers.length === 1)
    changes.push(form.type('city', 'new'))
    await vi.waitUntil(() => answers.length === 2)
    // The later question is answered first. The answer to 'old' then arrives last and must be
    // ignored.
    answers[1]!('new')
    answers[0]!('old')
    await Promise.all(changes)
    expect(form.values.area).toEqual({ code: 'new', name: 'new' })

    const late = form.type('city', 'late')
    await vi.waitUntil(() => answers.length === 3)
    // Emptying a field counts as typing too: the answer that comes afterwards may not fill it
    // again.
    await form.type('area', null)
    answers[2]!('late')
    await late
    expect(form.values.area).toBeNull()

    const slow = form.type('city', 'slow')
    await vi.waitUntil(() => answers.length === 4)
    // Here the area is still wanted but the label isn't. The answer arrives and is set, and the
    // cascade stops before the text that was typed meanwhile.
    await form.type('label', 'typed')
    answers[3]!('slow')
    await slow
    expect(form.values).toMatchObject({ area: { name: 'slow' }, label: 'typed' })
  })

  test('a saved record gets its computed fields, in its rows as well', async () => {
    const columns = [{ id: 'price', type: 'DIGIT' as const }, formula('amount', '<price> * <rate>')]
    // `note` has a default that isn't filled in. Only a run of the defaults would do that, not the
    // calculation of the computed fields.
    const record = open(
      [
        custom('note', 'TEXT', 'unasked'),
        {
          id: 'sum',
          type: 'SUMMARY',
          referenceRecordId: 'lines',
          referenceComponentId: 'amount',
          extra: { type: 'SUM' },
        },
        {
          id: 'average',
          type: 'SUMMARY',
          referenceRecordId: 'lines',
          referenceComponentId: 'amount',
          extra: { type: 'AVG', point: 2 },
        },
        { id: 'lines', type: 'SUBFORM', referenceWorksheetComponents: columns },
        { id: 'rate', type: 'DIGIT' },
      ],
      {
        rate: 2,
        lines: [
          { rowId: '1', price: 10 },
          { rowId: '2', fields: { price: 5 } },
          { rowId: '3', price: 5 },
        ],
      },
    )
    // Twice each price gives 20, 10 and 10, together 40, and 40 / 3 is 13.33 with two digits. The
    // second row keeps its price under `fields` and is read like the others.
    await record.defaults.calcComputedFields()
    expect(record.values).toMatchObject({
      sum: 40,
      average: 13.33,
      lines: [{ amount: 20 }, { amount: 10 }, { amount: 10 }],
    })
    // `lines` is missing because the amounts are written into the rows that are there; the form
    // isn't handed a new list.
    expect(record.changes).toEqual(['sum', 'average'])
  })
})

const options = [
  { key: 'k1', value: 'Low', score: 1 },
  { key: 'k2', value: 'High', score: 5 },
]
/**
 * The scores run against the texts: 'g3' has the text '3' but the score 1. Matching options by
 * score instead of text would end up at 'g1'.
 */
const grades = [
  { key: 'g1', value: '1', score: 3 },
  { key: 'g2', value: '2', score: 2 },
  { key: 'g3', value: '3', score: 1 },
]
/**
 * Both the name and the address hold characters that have to be escaped in HTML.
 */
const file = { id: 'f1', name: 'a<b>.pdf', url: { original: 'https://files.example/a"b.pdf' } }

/** The fields that the defaults under test refer to. */
const origins: Component[] = [
  { id: 'typed', type: 'DIGIT' },
  { id: 'number', type: 'DIGIT', extra: { point: 2, showCommas: true, unit: 'kg' } },
  { id: 'share', type: 'DIGIT', extra: { point: 0, showPercent: true } },
  { id: 'story', type: 'TEXT', extra: { multiline: true } },
  { id: 'written', type: 'TEXT' },
  { id: 'level', type: 'SINGLE_SELECT', extra: { options, enableScoreFlag: true } },
  { id: 'grade', type: 'SINGLE_SELECT', extra: { options: grades } },
  { id: 'moment', type: 'DATE', extra: { type: 'DATETIME', dateFormatter: 'MINUTE' } },
  { id: 'people', type: 'MEMBER' },
  { id: 'files', type: 'FILE' },
  { id: 'lines', type: 'SUBFORM', referenceWorksheetComponents: [{ id: 'item', type: 'TEXT' }] },
]
/**
 * The second file has an address that isn't a web address and gets no link. The first row is
 * deleted, so `<item~lines>` finds 'Tea'. `typed` is a text, as a number is while it stands in a
 * form.
 */
const originValues = {
  typed: '2024',
  number: 1234.5,
  share: 0.256,
  story: 'one\ntwo <b>',
  written: '25.000',
  level: ['k2'],
  grade: ['g3'],
  moment: '2024-03-01 08:05',
  people: [
    { id: 'm1', nickname: 'Ann' },
    { id: 'm2', nickname: 'Bo' },
  ],
  files: [file, { ...file, url: { original: 'javascript:alert(1)' } }],
  createdAt: '2024-03-01 08:05:09',
  lines: [
    { rowId: '1', operateType: 'DELETE', item: 'gone' },
    { rowId: '2', item: 'Tea' },
  ],
}

async function fill(component: Omit<Component, 'id'>, answers: Partial<DefaultValueSource> = {}) {
  // The values are copied for each call, because the form writes the target into the object it is
  // given.
  const form = open([{ ...component, id: 'target' }, ...origins], { ...originValues }, answers)
  await form.defaults.runAllDefaultValues()
  return form.values.target
}

describe('the kinds of default value', () => {
  // Only `Date` is replaced. Timers keep running, and what reads the clock directly gets the same
  // moment as `context.now`.
  beforeEach(() => void vi.useFakeTimers({ now: context.now(), toFake: ['Date'] }))
  afterEach(() => void vi.useRealTimers())

  // Each row gives a template, the type and settings of the target, and the result. Between
  // fields, the number loses its comma and its unit but keeps its digits: '1234.50'. In a field
  // without digits it is rounded to '1235', and in five stars it stops at 5. A number never
  // becomes a day, not even '2024'. Of several people or options, a field for one keeps the first.
  test.each<[string, Component['type'], object, unknown]>([
    ['<number> <share>', 'TEXT', {}, '1234.50 0.26'],
    ['<story>', 'TEXT', {}, 'onetwo <b>'],
    ['<story>', 'MAIL', {}, 'onetwo <b>'],
    ['<story>', 'TEXT', { multiline: true }, 'one\ntwo <b>'],
    ['<story>', 'RICH_TEXT', {}, 'one\ntwo &lt;b&gt;'],
    ['<files>', 'RICH_TEXT', {}, '<a href="https://files.example/a&quot;b.pdf">a&lt;b&gt;.pdf</a>'],
    ['<item~lines>, <deleted>', 'TEXT', {}, 'Tea, '],
    ['<createdAt>', 'TEXT', {}, '2024-03-01 08:05:09'],
    ['<number>', 'DIGIT', { point: 0 }, '1235'],
    ['<level>', 'DIGIT', { point: 0 }, '5'],
    ['<story>', 'DIGIT', {}, ''],
    ['<written>', 'DIGIT', { point: 2 }, '25.00'],
    ['<number>', 'RATE', { star: 5 }, 5],
    ['<moment>', 'DATE', { dateFormatter: 'DAY' }, '2024-03-01'],
    ['<number>', 'DATE', { dateFormatter: 'DAY' }, ''],
    ['<typed>', 'DATE', { dateFormatter: 'DAY' }, ''],
    ['<moment>', 'DATETIME', { type: 'MINUTES' }, '08:05'],
    ['<number>', 'DATETIME', { type: 'MINUTES' }, ''],
    ['<people>', 'MEMBER', {}, [originValues.people[0]]],
    ['<people>', 'MEMBER', { multiple: true }, originValues.people],
    ['<people>', 'DEPARTMENT', {}, [{ id: 'd1', name: 'Sales' }]],
    ['<level>', 'SINGLE_SELECT', { options: [{ key: 'other', value: 'High' }] }, ['other']],
    ['<grade>', 'SINGLE_SELECT', { options: grades }, ['g3']],
    ['Low,High', 'SINGLE_SELECT', { options }, ['k1']],
  ])('the template "%s" in %s %j', async (template, type, extra, expected) => {
    const defaultValue = { type: 'CUSTOM' as const, custom: template, extra: [] }
    // Undefined and '' count alike here: both leave the field empty.
    expect((await fill({ type, extra, defaultValue })) ?? '').toEqual(expected)
  })

  // Each row gives the type and settings of the field, the fixed entry and the result. The '0' at
  // the end makes sure that a zero isn't taken for a missing default.
  test.each<[Component['type'], object, DefaultValueEntry, unknown]>([
    ['DATE', { dateFormatter: 'MINUTE' }, { text: 'CURRENT_TIME' }, '2024-03-15 10:20'],
    ['DATETIME', { type: 'MINUTES' }, { text: 'CURRENT_TIME' }, '10:20'],
    ['MEMBER', {}, { text: 'CURRENT_USER' }, [{ id: 'm1', nickname: 'Ann' }]],
    [
      'MEMBER',
      {},
      { text: 'm2', fields: { targetId: 'm2', targetName: 'Bo' } },
      [{ id: 'm2', nickname: 'Bo' }],
    ],
    ['DEPARTMENT', {}, { text: 'CURRENT_USER_DEPARTMENT' }, [{ id: 'd1', name: 'Sales', children: [] }]],
    ['AREA', {}, { text: 'HK', fields: { targetName: 'Hong Kong' } }, { code: 'HK', name: 'Hong Kong' }],
    ['DIGIT', {}, { text: '0' }, '0'],
  ])('a fixed %s %j of %j', async (type, extra, entry, expected) => {
    expect(await fill({ type, extra, defaultValue: { type: 'STATIC', value: [entry] } })).toEqual(expected)
  })

  // A text that is no date or number gives '', and so does a formula that can't be read. The
  // difference 100 - 99.9 isn't exact in binary and has to come out as '0.10'. A percentage with
  // one digit keeps three: a third is 33.3%, stored as '0.333'. For options, 1234.5 is over 1000,
  // so the text "High" leads to its key 'k2'.
  test.each<[Component['type'], object, string, unknown]>([
    ['DATE', { dateFormatter: 'DAY' }, '"soon"', ''],
    ['DIGIT', {}, '"soon"', ''],
    ['DIGIT', {}, 'DATEIF("2024-03-01", "2024-03-08")', '7'],
    ['DIGIT', { point: 2 }, '100 - 99.9', '0.10'],
    ['DIGIT', { point: 1, showPercent: true }, '1 / 3', '0.333'],
    ['DEPARTMENT', {}, '"Sales,Gone"', [{ id: 'd1', name: 'Sales' }]],
    ['SINGLE_SELECT', { options }, 'IF(<number> > 1000, "High", "Low")', ['k2']],
    ['TEXT', {}, '1 +', ''],
  ])('a %s %j from the formula %s', async (type, extra, text, expected) => {
    const value = await fill({ type, extra, defaultValue: { type: 'FORMULA', formula: text } })
    expect(value ?? '').toEqual(expected)
  })
})

describe('values from another worksheet', () => {
  // Compares the column `code` of the other worksheet with a template filled in from this form.
  const where = (template: string, spliceType: 'AND' | 'OR' = 'AND'): FilterCondition => ({
    componentId: 'code',
    componentType: 'TEXT',
    filterType: 'EQUAL',
    spliceType,
    value: { type: 'CUSTOM', custom: template },
  })
  const dynamic = (conditions: FilterCondition[], rest = {}) => ({
    type: 'DYNAMIC' as const,
    dynamic: { targetWorksheetId: 'w2', conditions, targetComponentId: 'price', ...rest },
  })
  // Gives the same two records whatever is asked, so the tests judge the question by the arguments
  // of the call.
  const findRecords = vi.fn<DefaultValueSource['findRecords']>(async () => [
    { rowId: 'r1', fields: { price: 12.5, name: 'Tea' } },
    { rowId: 'r2', fields: { price: 3, name: 'Cup' } },
  ])
  const answers = {
    findRecords,
    findComponents: async (): Promise<Component[]> => [
      { id: 'price', type: 'DIGIT', extra: { point: 2 } },
      { id: 'name', type: 'TEXT' },
    ],
  }
  // `mockClear` returns the mock, which is a function, and Vitest would call a function returned
  // from this hook as its clean-up. `void` prevents that.
  beforeEach(() => void findRecords.mockClear())

  test('the first record that matches gives the value', async () => {
    expect(
      await fill({ type: 'DIGIT', extra: { point: 1 }, defaultValue: dynamic([where('<story>')]) }, answers),
    ).toBe('12.5')
    // The question goes out with the template already replaced by the text of the field, line
    // break included.
    expect(findRecords.mock.calls[0]).toMatchObject([
      'w2',
      [{ value: { type: 'STATIC', value: [{ text: originValues.story }] } }],
      1,
    ])
  })

  test('a condition on an empty field asks for nothing, unless another one may do', async () => {
    // Both conditions must hold, and the second compares with the target, which is still empty. So
    // no record can be asked for.
    await fill({ type: 'DIGIT', defaultValue: dynamic([where('<story>'), where('<target>')]) }, answers)
    // With 'OR' the empty condition is dropped, but here nothing remains to ask.
    await fill({ type: 'DIGIT', defaultValue: dynamic([where('<target>', 'OR')]) }, answers)
    expect(findRecords).not.toHaveBeenCalled()

    await fill(
      { type: 'DIGIT', defaultValue: dynamic([where('<story>', 'OR'), where('<target>', 'OR')]) },
      answers,
    )
    // The empty condition is left out of the question, and the filled one goes alone.
    expect(findRecords.mock.calls[0]?.[1]).toHaveLength(1)
  })

  test('the same question isn’t asked again: its answer may have been changed by hand', async () => {
    const isLarge = { type: 'FORMULA' as const, formula: 'IF(<count> > 10, "bulk", "single")' }
    // `extra` names the field that this lookup depends on.
    const rate = { ...dynamic([where('<size>')]), extra: [{ componentId: 'size' }] }
    const form = open(
      [
        { id: 'count', type: 'DIGIT' },
        { id: 'size', type: 'TEXT', defaultValue: isLarge },
        { id: 'rate', type: 'DIGIT', defaultValue: rate },
        custom('note', 'TEXT', 'A <size> order'),
      ],
      {},
      answers,
    )
    await form.type('count', 20)
    // The user overrules the 13 that was looked up, and then the text that was put together.
    await form.type('rate', '7')
    await form.type('note', 'typed')
    // From 20 to 30 the size stays "bulk". Since it doesn't change, what depends on it isn't
    // touched, and the typed values survive.
    await form.type('count', 30)
    expect([form.values.rate, form.values.note, findRecords.mock.calls.length]).toEqual(['7', 'typed', 1])
    // At 1 the size turns to "single", which is a new question: the typed 7 gives way to 12.5,
    // rounded to '13'.
    await form.type('count', 1)
    expect([form.values.rate, findRecords.mock.calls.length]).toEqual(['13', 2])
  })

  test('nor is it while the lookup before it is slow, or has failed at first', async () => {
    // Two lookups in a row: the count finds the size, and the size finds the rate.
    const by = (id: string) => ({ ...dynamic([where(`<${id}>`)]), extra: [{ componentId: id }] })
    const form = open(
      [
        { id: 'count', type: 'DIGIT' },
        { id: 'size', type: 'TEXT', defaultValue: by('count') },
        { id: 'rate', type: 'DIGIT', defaultValue: by('size') },
      ],
      {},
      answers,
    )
    await form.type('count', 20)
    await form.type('rate', '7')
    // Both counts lead to the size '12.50' again, so the rate has no reason to be looked up anew,
    // although its size was uncertain for a while.
    await Promise.all([form.type('count', 3), form.type('count', 30)])
    expect(form.values.rate).toBe('7')
    // Rejects one call only; the retry gets the usual answer.
    findRecords.mockRejectedValueOnce(new Error('offline'))
    await expect(form.type('count', 4)).rejects.toThrow('offline')
    await form.defaults.retry()
    // After the retry the size is what it was before the failure, so the typed rate stays, and
    // nothing is left pending.
    expect([form.values.rate, form.defaults.pending]).toEqual(['7', {}])
  })

  test('nor does it give way to what was on its way when it was typed', async () => {
    const form = open(
      [
        { id: 'count', type: 'DIGIT' },
        {
          id: 'price',
          type: 'TEXT',
          defaultValue: { ...dynamic([where('<count>')]), extra: [{ componentId: 'count' }] },
        },
        custom('note', 'TEXT', 'Costs <price>'),
      ],
      {},
      answers,
    )
    // The steps start without waiting for each other, so the note is typed while the first price
    // is still being looked up.
    const steps = [form.type('count', 1), form.type('note', 'typed'), form.type('count', 2)]
    await Promise.all(steps)
    expect([form.values.price, form.values.note]).toEqual(['12.50', 'typed'])
    // Each count is a question of its own, even though the answers are the same.
    expect(findRecords).toHaveBeenCalledTimes(2)
  })

  // An empty `rowId` stands for a record that has no id yet. There is nothing to look up by, so
  // the rate stays undefined.
  test.each([
    ['saved', 'c1', '12.5'],
    ['not saved yet', '', undefined],
  ])('a new record looks up by the one that it was opened from, which is %s', async (_, rowId, rate) => {
    const condition = { ...where('<client>'), componentType: 'REFERENCE_RECORD' as const }
    const { defaults, values } = open(
      [
        { id: 'client', type: 'REFERENCE_RECORD' },
        { id: 'rate', type: 'DIGIT', extra: { point: 1 }, defaultValue: dynamic([condition]) },
      ],
      { client: [{ rowId, toWayProduce: true }] },
      answers,
    )
    // Names the field that was filled in when the form was opened.
    await defaults.runAllDefaultValues(['client'])
    expect(values.rate).toBe(rate)
  })

  test('rows are placed whole, each with an id of its own', async () => {
    // Only `cost` is taken from the other worksheet. `fee` has no source and stays empty.
    const mappers = [{ sourceComponentId: 'cost', targetComponentId: 'price' }]
    const rows = await fill(
      {
        type: 'SUBFORM',
        referenceWorksheetComponents: [
          { id: 'cost', type: 'DIGIT', extra: { point: 2 } },
          formula('double', '<cost> * 2'),
          { id: 'fee', type: 'DIGIT' },
          formula('fees', '<fee> * 2'),
        ],
        defaultValue: dynamic([where('<story>')], { mappers }),
      },
      answers,
    )
    // The formulas of the rows are worked out as well: 12.5 * 2 = 25, and the empty fee counts as
    // 0.
    expect(rows).toMatchObject([
      { cost: '12.50', double: 25, fees: 0, operateType: 'CREATE' },
      { cost: '3.00', double: 6, fees: 0, operateType: 'CREATE' },
    ])
    const ids = (rows as { rowId: string }[]).map(({ rowId }) => rowId)
    expect(ids).toEqual([expect.stringMatching(/^T_/), expect.stringMatching(/^T_/)])
    // Two equal ids would pass the patterns above, but shrink the set to one.
    expect(new Set(ids).size).toBe(2)
  })

  test('links are new and carry the values of their records', async () => {
    const link = { type: 'REFERENCE_RECORD' as const, defaultValue: dynamic([where('<story>')]) }
    // Two records are found, but a field for a single link takes the first. The name stands on the
    // link itself, no longer under `fields`.
    expect(await fill(link, answers)).toEqual([
      expect.objectContaining({ rowId: 'r1', name: 'Tea', operateType: 'CREATE' }),
    ])
    expect(await fill({ ...link, referenceRecordType: 'MULTIPLE' }, answers)).toHaveLength(2)
  })
})
