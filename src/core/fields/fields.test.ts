/*
 * Pins down how field definitions become models, and what these models do with values: show them
 * as text, check them, give defaults and prepare them for the server. Most tests are tables whose
 * rows go through one shared expectation. The helper `field` writes a bare definition, and `model`
 * completes it under a fixed context, so that results depend neither on the clock nor on the time
 * zone of the machine.
 */
import { describe, expect, test } from 'vitest'
import type { CoreContext } from '../context.ts'
import {
  createComponentModel,
  formatValueText,
  optionsOf,
  settingsOf,
  toSubmitValue,
  writeNewWords,
  WorksheetModel,
} from './index.ts'
import { ReferenceFieldComponentModel, SubFormComponentModel } from './models/linked.ts'
import { textToDepartment } from './models/people.ts'
import { SelectComponentModel } from './models/select.ts'
import { readRichText } from './richText.ts'
import type { SettingsOf } from './settings.ts'
import type { Component, ComponentType, FieldValue } from './types.ts'

/**
 * The clock stands at midnight in Hong Kong, which is still 16:00 of 4 March in UTC. A date worked
 * out in the wrong zone is therefore off by a day.
 */
const context: CoreContext = {
  locale: 'en-us',
  // Brackets show which words came through the translation, as in "4 [common.star]".
  translate: (key) => `[${key}]`,
  now: () => new Date('2024-03-05T00:00+08:00'),
  timeZone: 'Asia/Hong_Kong',
}

/**
 * The id is the type in small letters, so two fields of one type in a worksheet need ids of their
 * own. `more` is spread last and can replace the id, as well as add defaults or columns.
 */
const field = (type: ComponentType, extra: SettingsOf = {}, more: Partial<Component> = {}): Component => ({
  id: type.toLowerCase(),
  type,
  name: 'Field',
  extra,
  ...more,
})

const model = (...args: Parameters<typeof field>) => createComponentModel(field(...args), context)

/**
 * Red is the default, and Other has no score. Tests count on the order Red, Blue, Other and on the
 * scores 3 and 4.
 */
const colours = {
  options: [
    { key: 'r', value: 'Red', score: 3, defaultFlag: true },
    { key: 'b', value: 'Blue', score: 4 },
    { key: 'o', value: 'Other', customOtherFlag: true },
  ],
}

const people = [
  { id: 'm1', nickname: 'Ann' },
  { id: 'm2', nickname: 'Bo' },
]

test('a definition is completed with what it leaves out', () => {
  // One setting is given, one is null, and the others are left out, to tell the three apart:
  // `commonCountries` keeps its null, while `type` and `defaultCountry` are filled in.
  const telephone = model('TELEPHONE', { allowCountries: ['HK'], commonCountries: null })
  expect(telephone).toMatchObject({ readable: true, editable: true, required: false, key: 'telephone' })
  expect(telephone.extra).toMatchObject({
    type: 'MOBILE',
    defaultCountry: ['CN'],
    allowCountries: ['HK'],
    commonCountries: null,
  })

  // Changes the list inside one model. The next telephone must still start with CN alone, so
  // models can't share the arrays of their defaults.
  settingsOf(telephone, 'TELEPHONE')?.defaultCountry?.push('ID')
  const { defaultCountry, allowCountries } = settingsOf(model('TELEPHONE'), 'TELEPHONE') ?? {}
  expect(defaultCountry).toEqual(['CN'])
  // As many as the table of dial codes has lines; adding a country there calls for a new number
  // here.
  expect(allowCountries).toHaveLength(217)
  // Here null gives way to the default, unlike `commonCountries` above.
  expect(model('REFERENCE_RECORD', { allowCreateRecord: null }).extra).toMatchObject({
    allowCreateRecord: true,
  })
  // A type that nobody knows yet still gets a model, and doesn't block a form even when it is
  // required and empty.
  expect(
    createComponentModel({ type: 'FUTURE' as ComponentType, required: true }, context).validate(null),
  ).toBe('')
})

// Columns are the name of the case, type, settings, value and expected text. Percentages are kept
// as shares: 0.256 with one decimal reads 25.6%, and 0.1234 reads 12.3%. An empty suffix differs
// from a missing one, as it hides the unit. Options follow the order of the definition, so b and r
// give "Red,Blue", and a key without an option drops out.
test.each<[string, ComponentType, SettingsOf, FieldValue, string]>([
  ['rounds and groups', 'DIGIT', { point: 2, showCommas: true, unit: 'kg' }, 1234.5, '1,234.50 kg'],
  ['an empty suffix displaces the unit', 'DIGIT', { point: 0, unit: 'kg', suffix: '' }, '7', '7'],
  ['shares in percent', 'DIGIT', { point: 1, showPercent: true, prefix: 'up' }, 0.256, 'up 25.6%'],
  ['no digits, no number', 'DIGIT', {}, 'n/a', ''],
  [
    'formula',
    'FORMULA',
    { point: 1, showPercent: true, prefix: 'USD', suffix: 'net' },
    0.1234,
    'USD 12.3% net',
  ],
  ['formula without fixed decimals', 'FORMULA', { point: null, showCommas: true }, 1234.5, '1,234.5'],
  ['formula that gives a text', 'FORMULA', { point: 2 }, 'n/a', 'n/a'],
  ['calculated date', 'FORMULA', { dataType: 'DATE', computeType: 'ADD_SUB' }, '2024-03-05', '2024-03-05'],
  ['share of rows', 'SUMMARY', { type: 'COUNT_NON_NULL', summaryShowType: 'PERCENT' }, 0.07, '7%'],
  ['month', 'DATE', { dateFormatter: 'MONTH' }, '2024-03-05 10:00', '2024-03'],
  ['no date', 'DATE', {}, 'room 5', ''],
  ['options in their own order', 'MULTIPLE_SELECT', colours, ['b', 'r', 'gone'], 'Red,Blue'],
  ['people', 'MEMBER', {}, people, 'Ann,Bo'],
  ['files', 'FILE', {}, [{ id: '1', name: 'a.pdf' }], 'a.pdf'],
  ['stars', 'RATE', {}, 4, '4 [common.star]'],
  ['links', 'REFERENCE_RECORD', {}, [{ rowId: '1', title: 'A' }, { rowId: '2' }], 'A,[e.worksheet.unnamed]'],
  ['nothing', 'TEXT', {}, null, ''],
])('text of a value: %s', (_, type, extra, value, text) => {
  expect(model(type, extra).formatString(value)).toBe(text)
})

// Links leave their words and pictures nothing, even with a ">" inside an attribute.
// "&constructor;" stays as it is, because a lookup of entities must not hit what objects inherit.
// The 2,000 characters of a picture's data don't push "Kettle" out, yet a link that begins after
// 990 letters is gone. Lines wrap by 80 characters: 16 times "word " makes 80, so the last 4 of
// the 20 words go to the next line.
test.each([
  [
    '<p>Dear <a href="https://x.test">Ann</a><img src="a>b.png"></p><p>hi &amp; bye</p>',
    'Dear Ann\nhi & bye',
  ],
  ['<h2>News</h2><ul><li><p>one</p></li><li>two</li></ul>', 'NEWS\n * one\n * two'],
  ['</h1>&constructor;<table><tr><td>a</td><td>b</td></tr></table>', '&constructor;\na b'],
  ['<p>10<sup>3</sup> l of H<sub>2</sub>O</p>', '10³ l of H2O'],
  [`<img src="data:image/png;base64,${'A'.repeat(2000)}">Kettle`, 'Kettle'],
  ['1 < 2<script>alert(1)</script><!-- no -->', '1 < 2'],
  [`${'a'.repeat(990)}<a href="https://x.test">cut`, 'a'.repeat(990)],
  [`${'word '.repeat(20)}`, `${'word '.repeat(16).trim()}\n${'word '.repeat(4).trim()}`],
])('the words of a rich text: %s', (html, text) => {
  expect(model('RICH_TEXT').formatString(html)).toBe(text)
})

test('a rich text is read in full where somebody prints it, also one of megabytes in a single line', () => {
  // Texts and pictures come as separate pieces in their order. The numbering goes on after the
  // picture, the name of the picture is decoded, and the heading keeps its small letters, which
  // `formatString` turns into capitals.
  expect(readRichText('<h2>News</h2><ol><li>one<img src="a" alt="Q&amp;A"><li>two</ol>')).toEqual([
    'News\n 1. one',
    { address: 'a', name: 'Q&A' },
    ' 2. two',
  ])
  // Each round leaves the 8 characters of "one two ", so 100,000 rounds make 800,000, less the
  // space at the end.
  expect(readRichText('one <b>two</b> '.repeat(100_000))[0]).toHaveLength(799_999)
})

describe('validation', () => {
  // The setting holds a pattern and its message as JSON in a text, not as an object.
  const digits = JSON.stringify({ regex: '^\\d+$', errorInfo: 'digits only' })
  // Both days belong to the allowed range: 10 March passes below, 11 March doesn't.
  const limits = { startTime: '2024-03-05', endTime: '2024-03-10' }

  // Some limits have no effect on their own: "a" passes a `minWord` of 2, and 1 passes a
  // `minValue` of 5 until `allowDigitRange` is set. Limits may be texts or numbers. With
  // percentages they apply to what is shown: "0.5" counts as 50 and passes, "1.5" counts as 150
  // and exceeds 100. A pattern without a message gets a general one, and broken JSON means no
  // pattern.
  test.each<[ComponentType, SettingsOf, FieldValue, string]>([
    ['TEXT', { minWord: '2', maxWord: '5' }, 'abcdef', 'Field cannot exceed 5 characters'],
    ['TEXT', { minWord: 2 }, 'a', ''],
    ['TEXT', { regex: digits }, '12a', 'digits only'],
    ['TEXT', { regex: '{"regex":"^a"}' }, '12a', 'Field is invalid'],
    ['TEXT', { regex: '{broken' }, '12a', ''],
    ['DIGIT', { minValue: 0, maxValue: '10' }, 0, ''],
    ['DIGIT', { minValue: 0, maxValue: '10' }, 11, 'Field cannot exceed 10'],
    ['DIGIT', { minValue: 5 }, 1, ''],
    ['DIGIT', { minValue: 5, allowDigitRange: true }, 1, 'Field must be at least 5'],
    ['DIGIT', { minValue: 1, maxValue: 100, showPercent: true }, '0.5', ''],
    ['DIGIT', { minValue: 1, maxValue: 100, showPercent: true }, '1.5', 'Field cannot exceed 100'],
    ['TELEPHONE', {}, '13800138000', ''],
    ['TELEPHONE', {}, '12800138000', 'Field must be the correct mobile number'],
    ['TELEPHONE', { type: 'LANDLINE' }, '021-12345678', ''],
    ['MAIL', {}, 'nobody', 'Field must be a valid email'],
    [
      'CERTIFICATE',
      { certificateType: 'HK_PASSPORT' },
      'X1',
      'Field must be the correct China Hong Kong passport number',
    ],
    ['DATE', { enableStartTime: true, enableEndTime: true }, '2024-03-10', ''],
    ['DATE', { enableEndTime: true }, '2024-03-01', ''],
  ])('%s %o: %o', (type, extra, value, message) => {
    // The same limits go to each case, and a date's settings say which end counts. With
    // `enableEndTime` alone, 1 March passes although the range starts on the 5th.
    expect(model(type, extra).validate(value, limits)).toBe(message)
  })

  test('date limits refuse what lies outside', () => {
    // One day beyond either end is enough to be refused. The wording is left open; only an empty
    // message would mean that the date passed.
    const date = model('DATE', { enableStartTime: true, enableEndTime: true })
    expect(date.validate('2024-03-11', limits)).not.toBe('')
    expect(date.validate('2024-03-04', limits)).not.toBe('')
  })

  // What counts as empty depends on the type: 0 for a rating, an empty list for options, and for a
  // sub-form also a single row that is marked as deleted.
  test.each<[ComponentType, SettingsOf, FieldValue]>([
    ['TEXT', { regex: digits, minWord: '2' }, ''],
    ['DIGIT', { minValue: -5, maxValue: 5 }, null],
    ['TELEPHONE', {}, ''],
    ['DATE', { enableStartTime: true }, null],
    ['RATE', {}, 0],
    ['MULTIPLE_SELECT', colours, []],
    ['SUBFORM', {}, [{ rowId: '1', operateType: 'DELETE' }]],
  ])('an empty %s is missed only where it is required and can be filled in', (type, extra, value) => {
    const component = model(type, extra)
    // Without `required`, the other rules stay silent on an empty value, here a pattern, a
    // shortest length and a range.
    expect(component.validate(value, limits)).toBe('')
    expect(component.validate(value, { ...limits, required: true })).toBe('must be fill Field')
    // Nobody could fill in a locked field, so `required` gives way.
    expect(component.validate(value, { ...limits, required: true, editable: false })).toBe('')
  })
})

test('a new record starts with the defaults that need no calculation', () => {
  // A default can stand in the field itself or, as a list, in its settings. These two helpers
  // write one form each.
  const fixed = (custom: string): Partial<Component> => ({ defaultValue: { type: 'CUSTOM', custom } })
  const fromSettings = (entry: object) => ({ defaultValue: [{ custom: [entry] }] })
  const worksheet = new WorksheetModel(
    {
      components: [
        field('TEXT', {}, fixed('hello')),
        field(
          'MAIL',
          {},
          { defaultValue: { type: 'CUSTOM', custom: '<text>', extra: [{ componentId: 'text' }] } },
        ),
        field('TELEPHONE', { defaultCountry: ['HK'] }, fixed('21234567')),
        field('DIGIT', fromSettings({ staticValue: '5' })),
        field('SINGLE_SELECT', colours),
        field('MEMBER', fromSettings({ memberId: 'm1', staticValue: 'Ann' })),
        field('SUMMARY', { type: 'SUM' }),
        field(
          'SUBFORM',
          {},
          { referenceWorksheetComponents: [field('TEXT', {}, fixed('row')), field('SUMMARY')] },
        ),
      ],
    },
    context,
  )
  // The mail address refers to the text field, so it has to be calculated and starts as null. The
  // telephone number gains the 852 of its default country, the digit stays the text "5", and the
  // option comes from `defaultFlag` without any default of its own. A sum starts at 0, not at
  // null.
  expect(worksheet.initDefaultFormValue()).toEqual({
    text: 'hello',
    mail: null,
    telephone: '+85221234567',
    digit: '5',
    single_select: ['r'],
    member: [{ id: 'm1', nickname: 'Ann' }],
    summary: 0,
    subform: null,
  })
  // Relies on the sub-form being the last component above.
  const subForm = worksheet.components.at(-1) as SubFormComponentModel
  // A row takes the defaults of its columns. Its summary has no kind of calculation set and starts
  // as null, unlike the sum above.
  expect(subForm.newRow()).toEqual({ text: 'row', summary: null })
})

test('a title is the text of the title field', () => {
  const title = { titleFlag: true }
  const worksheet = new WorksheetModel(
    { components: [field('TEXT'), field('DIGIT', { point: 1 }, title)] },
    context,
  )
  // A 0 is a title too, written with the decimal of its field. The text field is passed over,
  // since it isn't flagged.
  expect(worksheet.getRecordTitleValue({ digit: 0, text: 'no' })).toBe('0.0')
  expect(worksheet.getRecordTitleValue({ digit: null })).toBe('')
  // Without a flagged field there is no title; the first text doesn't step in.
  expect(
    new WorksheetModel({ components: [field('TEXT')] }, context).getRecordTitleValue({ text: 'a' }),
  ).toBe('')
})

// The summary finds the column through the ids of sub-form and column, while the reference field
// carries the definition itself. Either way the format comes from `day`.
test('fields of another worksheet are shown as that worksheet shows them', () => {
  const day = field('DATE', { dateFormatter: 'DAY' }, { id: 'day' })
  const worksheet = new WorksheetModel(
    {
      components: [
        field('SUBFORM', {}, { id: 'lines', referenceWorksheetComponents: [day] }),
        field('SUMMARY', { type: 'EARLY' }, { referenceRecordId: 'lines', referenceComponentId: 'day' }),
        field('REFERENCE_FIELD', {}, { referenceComponent: day }),
      ],
    },
    context,
  )
  expect(worksheet.components[2]).toBeInstanceOf(ReferenceFieldComponentModel)
  // Leaves out the sub-form. The time of 10:00 disappears because the column shows days.
  expect(
    worksheet.components.slice(1).map((component) => component.formatString('2024-03-05 10:00')),
  ).toEqual(['2024-03-05', '2024-03-05'])
})

test('selects find options by key, label or score, and add scores up', () => {
  const select = model('MULTIPLE_SELECT', { ...colours, enableScoreFlag: true }) as SelectComponentModel
  // Key, label and score lead to the same option, the score as a number or as a text. An unknown
  // name and an empty one find nothing.
  expect(['b', 'Blue', 4, '4', 'none', ''].map((name) => select.getOption(name)?.key)).toEqual([
    ...['b', 'b', 'b', 'b'],
    ...[undefined, undefined],
  ])
  // Red's 3 and Blue's 4; Other has no score and adds nothing.
  expect(select.getScore(['r', 'b', 'o'])).toBe(7)
  // Scores don't count until `enableScoreFlag` is set, even where the options have them.
  expect((model('SINGLE_SELECT', colours) as SelectComponentModel).getScore(['r'])).toBeUndefined()
})

test('departments are found by name, first branch first', () => {
  // Sales exists twice: below North, and next to it one level higher. The search goes down the
  // first branch before it looks at the next, so id 2 wins over id 3.
  const tree = {
    id: '0',
    name: 'All',
    children: [
      { id: '1', name: 'North', children: [{ id: '2', name: 'Sales' }] },
      { id: '3', name: 'Sales' },
    ],
  }
  expect(textToDepartment('Sales', tree)).toEqual({ id: '2', name: 'Sales' })
  expect(textToDepartment('Sales', null)).toBeUndefined()
})

describe('what the server takes', () => {
  // The last two columns are the value in the form and what is sent. People and files shrink to
  // ids, links to their `rowId`, but images stay objects. 02:30 in UTC is sent as 10:30, the time
  // in Hong Kong. An empty date becomes null, which differs from undefined, the result for a
  // formula and for a sub-form that holds null. A 0 is sent as it is.
  test.each<[ComponentType, SettingsOf, FieldValue, FieldValue]>([
    ['MEMBER', {}, people, ['m1', 'm2']],
    ['FILE', {}, ['f1', { id: 'f2' }], ['f1', 'f2']],
    ['IMAGE', {}, [{ id: 'f2' }], [{ id: 'f2' }]],
    ['REFERENCE_RECORD', {}, [{ id: '1', rowId: 'r1' }], ['r1']],
    ['DATE', { dateFormatter: 'MINUTE' }, '2024-03-05T02:30:00.000Z', '2024-03-05 10:30'],
    ['DATE', {}, '', null],
    ['SINGLE_SELECT', colours, ['other:a:b'], ['other:a:b']],
    ['SINGLE_SELECT', colours, ['another text'], ['another text']],
    ['FORMULA', {}, 5, undefined],
    ['SUBFORM', {}, null, undefined],
    ['DIGIT', {}, 0, 0],
  ])('%s %o: %o', (type, extra, value, submitted) => {
    expect(toSubmitValue(model(type, extra), value, context)).toEqual(submitted)
  })

  test('words typed into a dropdown become options, each with its own colour and place; a key never does', () => {
    const options = [{ key: 'r', value: 'Red', color: '#FA6F32', position: 4 }]
    const select = model('MULTIPLE_SELECT', { options, present: 'DROPDOWN', addOption: true })
    // Marks the words as typed. The unmarked entry below passes unchanged although no option has
    // its key, while the typed "Red" turns into the key of the option with that label.
    const typed = ['Red', 'another', 'green'].map(writeNewWords)
    // Places count on from the highest one taken: 4 is followed by 5 and 6.
    expect(toSubmitValue(select, ['a key of tomorrow', ...typed], context)).toEqual([
      'a key of tomorrow',
      'r',
      expect.objectContaining({ value: 'another', color: '#FAB302', position: 5 }),
      expect.objectContaining({ value: 'green', color: '#6FD102', position: 6 }),
    ])
    // Submitting leaves the field's own options as they were.
    expect(optionsOf(select)).toHaveLength(1)
  })

  test('dates in the rows of a sub-form take their stored form', () => {
    const dates = [field('DATE', {}, { id: 'due' }), field('DATE', {}, { id: 'only', unique: true })]
    const subForm = model('SUBFORM', {}, { referenceWorksheetComponents: dates })
    // 16:00 of 4 March in UTC is midnight of the 5th in Hong Kong, hence the expected day. The new
    // row also gets null for the unique date that it lacks, whereas the updated row gains nothing.
    // `note` has no column and is kept.
    const rows = [
      { rowId: 'T_1', operateType: 'CREATE', due: '2024-03-04T16:00:00.000Z', note: 'a' },
      { rowId: '2', operateType: 'UPDATE' },
    ]
    expect(toSubmitValue(subForm, rows, context)).toEqual([
      { rowId: 'T_1', operateType: 'CREATE', due: '2024-03-05', only: null, note: 'a' },
      { rowId: '2', operateType: 'UPDATE' },
    ])
  })
})

// This text differs from that of `formatString`: people are joined by "、" instead of a comma, and
// a 0 gives nothing.
test.each<[ComponentType, FieldValue, string]>([
  ['MEMBER', people, 'Ann、Bo'],
  ['SINGLE_SELECT', ['b'], 'Blue'],
  ['REFERENCE_RECORD', [{ title: 'A' }, { title: 'B' }], 'A,B'],
  ['AREA', {}, ''],
  ['DIGIT', 0, ''],
  ['DIGIT', 5, '5'],
])('a value that stands as a title: %s %o', (type, value, text) => {
  // Takes the bare definition, without model or context. The options are passed for all types, but
  // matter to the select alone.
  expect(formatValueText(field(type, colours), value)).toBe(text)
})
