// @vitest-environment happy-dom
import { beforeAll, describe, expect, it } from 'vitest'
import {
  createComponentModel,
  createComponentModels,
  formatValueText,
  type Component,
  type ComponentType,
  type FieldValue,
  type SettingsOf,
} from '@/core/fields'
import { componentTypeList } from '@/core/fields/typeSettings'
import { coreContext, setAppLocale } from '@/locales'
import { codeText } from './barcode/codeText'
import { followReference } from './referenceField/followReference'
import { readChoices } from './select/choices'
import { describeSummary } from './summary/describeSummary'
import { describeValue } from './texts'

/**
 * Builds a field with just what a test needs. `more` is spread last, so it can replace the id
 * "field", which the links of codes below contain.
 */
const field = <Type extends ComponentType>(
  type: Type,
  extra?: SettingsOf<Type>,
  more?: Partial<Component<Type>>,
): Component<Type> => ({ id: 'field', type, extra, ...more })

// Words such as "class", "appendix" and "Unnamed" come from the locale, so the expected texts hold
// in English only.
beforeAll(() => setAppLocale('en-us'))

describe('a value on one line', () => {
  // Values that don't fit their type are in here on purpose: "unknown" as a number and "soon" as a
  // date stay as they are. "+1 (212) 555-0123" loses its country code and separators, but "+12 ask
  // for Ann" is no phone number and keeps everything. Of the two sub-form rows one is deleted, so
  // the count is 1.
  it.each<[ComponentType, FieldValue, object, string]>([
    ['TEXT', '<img src=x onerror=alert(1)>', {}, '<img src=x onerror=alert(1)>'],
    ['RICH_TEXT', '<p>Fragile, <b>this side up</b></p>', {}, 'Fragile, this side up'],
    ['DIGIT', 1234.5, { showCommas: true, point: 2 }, '1,234.50'],
    ['DIGIT', 'unknown', {}, 'unknown'],
    ['DATE', '2024-03-05 09:07:30', { dateFormatter: 'DAY' }, '2024/03/05'],
    ['DATE', '2024-03-05 09:07:30', {}, '2024-03-05 09:07'],
    ['DATE', '2024', { dateFormatter: 'MONTH' }, '2024/01'],
    ['DATE', 'soon', { dateFormatter: 'DAY' }, 'soon'],
    ['DATETIME', '09:07', {}, '09:07'],
    ['RATE', 4, {}, '4 class'],
    ['MEMBER', [{ nickname: 'Ann' }, { name: 'Bo' }], {}, 'Ann、Bo'],
    ['ROLE', [{ id: 1, name: 'Admin' }], {}, 'Admin'],
    ['AREA', { name: '广东省/深圳市', code: '440300' }, {}, '广东省/深圳市'],
    ['TELEPHONE', '+8613800138000', {}, '13800138000'],
    ['TELEPHONE', '+8613800138000', { enableCountryFlag: true }, '+8613800138000'],
    ['TELEPHONE', '+1 (212) 555-0123', {}, '2125550123'],
    ['TELEPHONE', '+12 ask for Ann', {}, '+12 ask for Ann'],
    ['TELEPHONE', '0755 8888', {}, '0755 8888'],
    ['FILE', [{}, {}, {}], {}, '3 appendix'],
    ['SUBFORM', 3, { prefix: 'with' }, 'with 3 child table record'],
    ['SUBFORM', [{ rowId: '1' }, { rowId: '2', operateType: 'DELETE' }], {}, '1 child table record'],
    ['SUBFORM', null, {}, '--'],
    ['REFERENCE_RECORD', [{ title: 'Harbour Trading' }], {}, 'Harbour Trading'],
    ['REFERENCE_RECORD', [{}], {}, 'Unnamed'],
    ['REFERENCE_RECORD', [{}, {}], {}, '2 associate'],
    ['REFERENCE_RECORD', 5, {}, '5'],
    ['LOCATION', { title: 'City Hall', address: '5 Edinburgh Place' }, {}, 'City Hall 5 Edinburgh Place'],
    ['LOCATION', { address: '5 Edinburgh Place' }, {}, '5 Edinburgh Place'],
    ['FORMULA', 0.1234, { showPercent: true, point: 1 }, '12.3%'],
    ['SUMMARY', 0.25, { type: 'AVG', summaryShowType: 'PERCENT', point: 0 }, '25%'],
  ])('%s %j %j', (type, value, extra, expected) => {
    expect(describeValue(value, field(type, extra))).toBe(expected)
  })

  it('shows the last value of a column as the column does', () => {
    const column = field('SINGLE_SELECT', { options: [{ key: 'k1', value: 'Paid' }] }, { id: 'state' })
    // The models are created together because the summary names the sub-form and its column only
    // by their ids, "rows" and "state". The first model, the sub-form's, isn't needed afterwards.
    const [, last] = createComponentModels(
      [
        field('SUBFORM', {}, { id: 'rows', referenceWorksheetComponents: [column] }),
        field('SUMMARY', { type: 'LAST' }, { referenceRecordId: 'rows', referenceComponentId: 'state' }),
      ],
      coreContext,
    )
    // The key "k1" has a label only in the column's options, so this fails if the summary doesn't
    // reach its column.
    expect(describeValue(['k1'], last!)).toBe('Paid')
  })

  it('is written as in the field that it comes from, over whatever many links', () => {
    const share = field('DIGIT', { showPercent: true, point: 1 })
    const near = field('REFERENCE_FIELD', {}, { referenceComponent: share })
    // Two links lie between this field and `share`. The percent format stands only on the last
    // one, so stopping at `near` would lose it.
    const [shown, value] = followReference(field('REFERENCE_FIELD', {}, { referenceComponent: near }), 0.256)
    expect(describeValue(value, shown)).toBe('25.6%')
  })
})

/**
 * Values of the wrong shape for many types: names and titles that are objects themselves, gaps in
 * lists and lists within lists. Turned into a string carelessly, they would read "[object
 * Object]".
 */
const misfits = [
  {},
  { id: 'x' },
  { name: {} },
  { title: {}, address: {} },
  [null],
  [{}],
  [{ title: {} }],
  [['a']],
  5,
]

it.each(componentTypeList)('no value that can’t belong to a $type is shown as an object', ({ type }) => {
  const model = createComponentModel(field(type), coreContext)
  // Each misfit goes through all three ways of writing a value, as they don't share all of their
  // code.
  const texts = misfits.flatMap((value) => [
    describeValue(value, model),
    model.formatString(value),
    formatValueText(model, value),
  ])
  // One search over the joined texts covers them all, and also finds a missing name that was
  // written out as "undefined".
  expect(texts.join('|')).not.toMatch(/\[object|undefined/)
})

describe('a summary on its record’s page', () => {
  // 12345 stays without a separator, although a number field can show one. The share 0.256 is
  // multiplied by 100 before it is rounded to one decimal.
  it.each<[FieldValue, SettingsOf<'SUMMARY'>, string]>([
    [12345, { type: 'SUM' }, '12345'],
    [0.256, { type: 'SUM', summaryShowType: 'PERCENT', point: 1 }, '25.6%'],
    [3, { type: 'COUNT_NON_NULL', suffix: 'items' }, '3 items'],
  ])('%j %j', (value, extra, expected) => {
    expect(describeSummary(value, field('SUMMARY', extra))).toBe(expected)
  })
})

describe('the options of a choice', () => {
  // Only `customOtherFlag` makes an option the "other" one. The key "another" is there to show
  // that a similar key doesn't, and the flagged option has the plain key "x".
  const options = [
    { key: 'a', value: 'Sea', color: '#111' },
    { key: 'b', value: 'Air', color: '#222' },
    { key: 'another', value: 'Rail' },
    { key: 'x', value: 'Other', customOtherFlag: true },
  ]
  const labels = (value: FieldValue) =>
    readChoices(field('MULTIPLE_SELECT', { options }), value).map(({ label }) => label)

  // The labels follow the order of the options, not that of the value, and "gone" is dropped
  // because no option has that key. Two entries with the user's own words both stand for the key
  // "x" and give one label: the last words win, and the second colon in "other:mix 1:2" belongs to
  // them.
  it.each<[FieldValue, string[]]>([
    [
      ['b', 'gone', 'a'],
      ['Sea', 'Air'],
    ],
    ['b', ['Air']],
    [['another'], ['Rail']],
    [['other:by bike', 'other:mix 1:2'], ['mix 1:2']],
    [null, []],
  ])('%j are %j', (value, expected) => {
    expect(labels(value)).toEqual(expected)
  })

  it('come from the field that a stored value belongs to', () => {
    const source = field('SINGLE_SELECT', { options, colorful: true })
    // The "STORAGE" type together with a `referenceComponent` makes readChoices turn to the
    // source. The copy has neither options nor `colorful`, so label and color must both come from
    // there.
    const copy = field('SINGLE_SELECT', { type: 'STORAGE', options: [] }, { referenceComponent: source })
    expect(readChoices(copy, ['a'])).toEqual([{ key: 'a', label: 'Sea', color: '#111' }])
  })
})

describe('the text of a code', () => {
  const record = { recordId: '7', worksheetId: 'orders' }

  // A barcode drops the Chinese characters and keeps "A12", but is invalid if nothing remains, if
  // "é" occurs or if the text is too long. A QR code keeps the whole text. The row id "T_1" of an
  // unsaved row gives no code, and a record link is built from the record, so its value may be
  // null.
  it.each<[object, FieldValue, string, string]>([
    [{ type: 'BARCODE' }, '订单A12', 'number', 'A12'],
    [{ type: 'BARCODE' }, '订单', 'number', 'invalid-data'],
    [{ type: 'BARCODE' }, 'Café 12', 'number', 'invalid-data'],
    [{ type: 'BARCODE' }, 'r1', 'rowId', 'id-r1'],
    [{ type: 'BARCODE' }, 'T_1', 'rowId', ''],
    [{ type: 'BARCODE' }, 12, 'number', ''],
    [{ type: 'BARCODE' }, 'A'.repeat(200), 'number', 'invalid-data'],
    [{ type: 'BARCODE' }, ['k1'], 'size', 'Large'],
    [{ type: 'QR_CODE', dataSourceType: 'FIELD_CONTENT' }, ['k1'], 'size', 'Large'],
    [{ type: 'QR_CODE', dataSourceType: 'FIELD_CONTENT' }, '订单A12', 'number', '订单A12'],
    [{ type: 'QR_CODE', dataSourceType: 'FIELD_CONTENT' }, null, 'number', ''],
    [
      { type: 'QR_CODE', dataSourceType: 'RECORD_LINK' },
      null,
      'rowId',
      '/m/pages/scan-code/redirect?recordId=7&componentId=field&worksheetId=orders',
    ],
  ])('%j %j of %s', (extra, value, referenceComponentId, expected) => {
    const code = field('DATA_BARCODE', extra, { referenceComponentId })
    const size = field('SINGLE_SELECT', { options: [{ key: 'k1', value: 'Large' }] })
    // Only the select needs its field passed along, to turn the key "k1" into "Large". The other
    // values are coded without one.
    const coded = referenceComponentId === 'size' ? size : undefined
    expect(codeText(code, value, record, coded)).toBe(expected)
  })

  it('leads to no record before there is one', () => {
    const link = field('DATA_BARCODE', { type: 'QR_CODE', dataSourceType: 'RECORD_LINK' })
    expect(codeText(link, null, { ...record, recordId: '' })).toBe('')
  })
})
