/*
 * Follows reports from records to a finished drawing. The first tests compute figures from the
 * shared records below, and the next check how figures and auxiliary lines are written. The later
 * ones skip the computing: they hand made-up series to `createChartInput` and an option builder,
 * then either call the formatters in the option directly or let the library draw it as SVG and
 * read the texts from that.
 */
import { init } from 'echarts'
import { expect, test } from 'vitest'
import type { ConditionContext } from '../conditions/types.ts'
import type { Component } from '../fields/types.ts'
import { getAuxiliaryLines } from './auxiliaryLines.ts'
import { computeReport } from './computeReport.ts'
import {
  createChartInput,
  formatMagnitude,
  optionBuilders,
  ReportAxis,
  ReportDisplaySetUp,
  ReportModel,
  type ChartSeries,
} from './index.ts'

/**
 * One field for each way in which records are grouped here. The last option of "state" takes
 * answers in people's own words, which is why "other:later" is counted under "else" below.
 */
const components: Component[] = [
  { id: 'amount', type: 'DIGIT' },
  { id: 'day', type: 'DATE', extra: { dateFormatter: 'DAY' } },
  {
    id: 'state',
    type: 'MULTIPLE_SELECT',
    extra: {
      options: [
        { key: 'open', value: 'Open' },
        { key: 'paid', value: 'Paid' },
        { key: 'else', value: 'Other', customOtherFlag: true },
      ],
    },
  },
  { id: 'seller', type: 'MEMBER' },
  { id: 'region', type: 'AREA' },
  { id: 'place', type: 'LOCATION' },
  { id: 'stars', type: 'RATE' },
]
/**
 * A fixed time, zone and language keep the results the same wherever and whenever the tests run.
 */
const context: ConditionContext = {
  components,
  now: () => new Date('2024-05-15T00:00+08:00'),
  timeZone: 'Asia/Hong_Kong',
  locale: 'en-us',
}
/**
 * The figures expected below depend on these details: the second record has two states, and names
 * the first one's region in another language but with the same code. Its amount and the third's
 * are 0.1 and 0.2, whose plain sum in floating point isn't exactly 0.3. The last record is empty
 * throughout, and so tests the category "".
 */
const records = [
  {
    amount: 10,
    day: '2024-04-30',
    state: ['paid'],
    seller: ['ann'],
    region: { code: '81', name: 'Hong Kong' },
    place: { title: 'Pier 7', address: 'Central' },
    stars: 4,
  },
  {
    amount: 0.1,
    day: '2024-05-01',
    state: ['open', 'paid'],
    seller: ['ben'],
    region: { code: '81', name: '香港' },
    place: { title: null, address: 'Central' },
    stars: 0,
  },
  { amount: 0.2, day: '2024-05-31', state: ['other:later'], seller: ['ben'] },
  { amount: null, day: null, state: null, seller: [] },
]
const sum = new ReportAxis({ componentId: 'amount', calculationType: 'SUM' })

/** Each series as its figures by category. */
function compute(report: Partial<ReportModel>) {
  // A `report` with its own `axesY` replaces the sum. The null of a report that can't be computed
  // becomes undefined here, as the last two cases expect.
  const map = computeReport(new ReportModel({ axesY: [sum], ...report }), records, context)
  return map?.map(({ value }) => Object.fromEntries(value.map(({ x, v }) => [x, v])))
}
const by = (componentId: string, others: Partial<ReportAxis> = {}) =>
  new ReportAxis({ componentId, ...others })

// Null and 0 differ in these cases: a sum over no records is null, a count of them is 0. Where two
// categories have no order of their own, the larger comes first, so "ben" with two records stands
// before "ann" with one.
test.each<[name: string, report: Partial<ReportModel>, expected: object[] | undefined]>([
  [
    'by month, in order, those without a date last',
    { axesX: by('day', { dateFormatter: 'MONTH' }) },
    [{ '2024-04': 10, '2024-05': 0.3, '': null }],
  ],
  ['without empty ones', { axesX: by('seller', { statsNullFlag: false }) }, [{ ann: 10, ben: 0.3 }]],
  ['one region in two languages', { axesX: by('region', { statsNullFlag: false }) }, [{ 'Hong Kong': 10.1 }]],
  ['by place', { axesX: by('place', { statsNullFlag: false }) }, [{ 'Pier 7 Central': 10, Central: 0.1 }]],
  ['by rating, which no star is none of', { axesX: by('stars') }, [{ 4: 10, '': 0.3 }]],
  [
    'a record counts for each of its choices',
    { axesX: by('state'), axesY: [new ReportAxis()] },
    [{ open: 1, paid: 2, else: 1, '': 1 }],
  ],
  [
    'all together, in several ways',
    { axesY: [sum, new ReportAxis({ componentId: 'amount', calculationType: 'MAX' })] },
    [{ '': 10.3 }, { '': 10 }],
  ],
  [
    'in parts',
    { axesX: by('seller', { statsNullFlag: false }), group: by('state', { statsNullFlag: false }) },
    [
      { ann: null, ben: 0.1 },
      { ann: 10, ben: 0.1 },
      { ann: null, ben: 0.2 },
    ],
  ],
  [
    'as counts, which can be 0',
    { axesX: by('seller', { statsNullFlag: false }), group: by('day'), axesY: [new ReportAxis()] },
    [
      { ben: 0, ann: 1 },
      { ben: 1, ann: 0 },
      { ben: 1, ann: 0 },
    ],
  ],
  ['with a field that is gone', { axesX: by('deleted') }, undefined],
  ['of a field that is gone', { axesY: [by('deleted', { calculationType: 'SUM' })] }, undefined],
])('figures %s', (_, report, expected) => {
  const figures = compute(report)
  expect(figures).toEqual(expected)
  // `toEqual` ignores the order of keys, but the order of categories matters in a chart, so the
  // keys are compared once more as lists.
  expect(figures?.map((series) => Object.keys(series))).toEqual(
    expected?.map((series) => Object.keys(series)),
  )
})

// All dated records fall in 2024. "open" has 0.1, "paid" 10 + 0.1 and "else" 0.2, which makes a
// whole of 10.4. The first two together are thus 10.2 of 10.4; the record with two states counts
// twice in the whole as well.
test('shares add up to a whole', () => {
  const displaySetUp = new ReportDisplaySetUp({ displayType: 'PERCENTAGE' })
  const [open, paid] = compute({
    axesX: by('day', { dateFormatter: 'YEAR' }),
    group: by('state'),
    displaySetUp,
  })!
  expect(Number(open!['2024']) + Number(paid!['2024'])).toBeCloseTo((10.2 / 10.4) * 100)
})

// The magnitude is applied before rounding: 1234567 in units of ten thousand is 123.4567, and
// reads 123.46 with two decimals. A prefix stands before the minus sign, and null reads as zero.
test.each<[value: number | null, settings: Partial<ReportDisplaySetUp>, text: string]>([
  [1234567, { numberMagnitude: 'TEN_THOUSAND', dot: 2, unit: '万' }, '123.46万'],
  [1234567, { dot: 0 }, '1,234,567'],
  [-1234567.891, { dot: 1, unit: '$', fixType: 'PREFIX' }, '$-1,234,567.9'],
  [0.5, { numberMagnitude: 'PERCENTAGE', dot: undefined }, '50'],
  [null, { dot: 2 }, '0.00'],
])('%o with %o reads %s', (value, displaySetUp, text) => {
  expect(formatMagnitude(value, { displaySetUp })).toBe(text)
})

/**
 * Points are given in the order in which the chart shows them, which `dataIndex` and the legend's
 * places refer to.
 */
const series = (key: string, ...points: [x: string, v: number | null][]): ChartSeries => ({
  key,
  dot: 2,
  value: points.map(([x, v]) => ({ x, v })),
})

// "amount" is the second axis and the second series, so a line that took the wrong series would
// lie at 1. The disabled copy must leave no line, since the match also compares the lengths.
test('an average lies across the series that it is made of', () => {
  const line = {
    enableFlag: true,
    name: 'Average',
    showContents: ['NAME', 'VALUE'],
    calculationType: 'AVG' as const,
    componentValue: { type: 'CUSTOM' as const, custom: '<amount>' },
  }
  // The same line twice, once switched off.
  const displaySetUp = new ReportDisplaySetUp({ auxiliaryLines: [line, { ...line, enableFlag: false }] })
  const average = (...amounts: number[]) => {
    const points = amounts.map((amount): [string, number] => [String(amount), amount])
    const map = [series('other', ['a', 1]), series('amount', ...points)]
    return getAuxiliaryLines({ axesY: [by('x'), by('amount')], displaySetUp }, map)
  }
  expect(average(10, 20, 30)).toMatchObject([{ yAxis: 20, label: { formatter: 'Average 20' } }])
  // 50 / 3 keeps its decimals for the position, and only the label is cut to two.
  expect(average(10, 20, 20)).toMatchObject([
    { yAxis: 16.6666666666667, label: { formatter: 'Average 16.67' } },
  ])
})

/** What a chart writes, asked as the library asks. */
function texts(report: Partial<ReportModel>, map: ChartSeries[], valueMap: Record<string, object> = {}) {
  const model = new ReportModel({ axesX: by('who'), ...report })
  const input = createChartInput(
    { map, valueMap: valueMap as Record<string, Record<string, string>>, report: model },
    () => 'Null',
  )
  // The library's own types allow much more than is written here.
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  const option = optionBuilders[model.type]!(input) as any
  // The formatters are called with just the properties that these tests need. The legend gets the
  // place of a category as a text, not its name.
  return {
    option,
    label: (value: unknown, dataIndex = 0) => option.series[0].label.formatter({ value, dataIndex }),
    legend: (place: number) => option.legend.formatter(String(place)),
    tooltip: () => option.tooltip.formatter({ seriesIndex: 0, dataIndex: 0, percent: 25 }),
  }
}

test('zero is a dash or a number, as the designer chose', () => {
  const labelOf = (emptyDisplayType: 'DASH' | 'ZERO') =>
    texts({ axesY: [new ReportAxis({ emptyDisplayType })] }, [series('s', ['a', 0])]).label('0.00')
  expect([labelOf('DASH'), labelOf('ZERO')]).toEqual(['—', '0.00'])
})

// The legend keeps 15 signs of a long name and the label 10, each followed by dots. A key that
// `valueMap` lacks and an empty key both read "Null". The tooltip is HTML, so names are escaped
// there, but not in the legend.
test('categories have the names that people know, however long or odd these are', () => {
  const names = { who: { a: 'Abcdefghijklmnopqrst', b: '<b>Ben</b>', c: 'Exactly14Signs' } }
  const map = [series('', ['b', 1.5], ['a', 2], ['c', 3], ['deleted', 4], ['', 5])]
  const pie = texts({ type: 'PIE' }, map, names)
  expect([0, 1, 3, 4].map(pie.legend)).toEqual(['<b>Ben</b>', 'Abcdefghijklmno...', 'Null', 'Null'])
  expect(pie.label(3, 2)).toBe('Exactly14S...\n3.00')
  expect(pie.tooltip()).toBe('&lt;b&gt;Ben&lt;/b&gt;  1.50')
  expect(texts({ type: 'BAR' }, map, names).tooltip()).toContain('&lt;b&gt;Ben&lt;/b&gt;：1.50')
})

test('only horizontal bars are stacked', () => {
  const displaySetUp = new ReportDisplaySetUp({ displayType: 'STACKED' })
  const stackOf = (type: 'BAR' | 'HORIZONTAL_BAR') =>
    texts({ type, displaySetUp }, [series('s', ['a', 1])]).option.series[0].stack
  expect([stackOf('HORIZONTAL_BAR'), stackOf('BAR')]).toEqual(['Ad', undefined])
})

/** What stands in a drawn chart, as wide as on a phone. */
function draw(report: Partial<ReportModel>, ...points: [x: string, v: number | null][]) {
  // Server-side rendering gives the SVG as a string and needs no page, only an explicit size.
  const chart = init(null, null, { renderer: 'svg', ssr: true, width: 308, height: 270 })
  chart.setOption(texts(report, [series('s', ...points)]).option)
  const drawn = [...chart.renderToSVGString().matchAll(/>([^<>]+)<\/text>/g)].map(([, text]) => text)
  chart.dispose()
  return drawn
}

// Steps such as 0.2 and 0.4 between 0 and 1 would be rounded to whole numbers and repeat them.
test('a scale of whole numbers says each only once', () => {
  const displaySetUp = new ReportDisplaySetUp({ dot: 0 })
  expect(draw({ type: 'BAR', displaySetUp }, ['a', 1])).toEqual(['0', '1', 'a'])
})

// Figures of 10 and 12 alone would end the scale far below 95. A 100 among the texts shows that
// the goal was taken into account.
test.each(['BAR', 'LINE'] as const)('the scale of a %s chart reaches up to a goal', (type) => {
  const value = { type: 'STATIC' as const, value: [{ text: '95' }] }
  const goal = { enableFlag: true, name: 'Goal', showContents: ['NAME'], componentValue: value }
  const displaySetUp = new ReportDisplaySetUp({ dot: 0, auxiliaryLines: [goal] })
  expect(draw({ type, displaySetUp }, ['a', 10], ['b', 12])).toEqual(expect.arrayContaining(['100', 'Goal']))
})

// With the category without a date there are 31, of which 12 are shown, so the latest begin at
// place 19. That empty category must not keep the others from counting as periods.
test('of many periods the latest are shown first, of many names the first', () => {
  const count = 30
  const firstShown = (nameOf: (place: number) => string) => {
    const points = Array.from({ length: count }, (_, place): [string, number] => [nameOf(place), 1])
    return texts({ type: 'BAR' }, [series('s', ...points, ['', 1])]).option.dataZoom[0].startValue
  }
  expect(firstShown((place) => `${2000 + place}-05`)).toBe(count + 1 - 12)
  expect(firstShown((place) => `Name ${place}`)).toBe(0)
})

// Covers an empty chart, a single category and far more than fit, with long names and with figures
// that are huge, tiny, negative or absent.
test.each([0, 1, 500])('%i categories can be drawn, whatever their names and figures', (count) => {
  const figures = [-1e12, 0, null, 0.001, 1e15]
  const points = Array.from({ length: count }, (_, index): [string, number | null] => [
    `${index} ${'long '.repeat(20)}`,
    figures[index % figures.length]!,
  ])
  for (const type of ['BAR', 'LINE', 'PIE', 'HORIZONTAL_BAR'] as const) {
    const chart = init(null, null, { renderer: 'svg', ssr: true, width: 308, height: 270 })
    const displaySetUp = new ReportDisplaySetUp({ numberLabelFlag: true, legendPositionFlag: true })
    chart.setOption(texts({ type, displaySetUp }, [series('s', ...points), series('t', ...points)]).option)
    const drawing = chart.renderToSVGString()
    // A failed calculation would not throw, but end up as such a word in the coordinates or texts.
    expect(drawing).not.toMatch(/NaN|undefined/)
    chart.dispose()
  }
})
