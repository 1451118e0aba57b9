/*
 * Checks formulas from end to end: default values, programs, formula fields and the way their
 * numbers are shown. Every case runs against one small record and one fixed context, so results
 * depend neither on the real time nor on a server. Tables of formula and expected value make up
 * most of it; a property test then feeds in random formulas, and the last cases feed in extremely
 * long ones. The property test changes the shared record, so the order of the tests matters to
 * anything that reads `<words>`.
 */
import fc from 'fast-check'
import { describe, expect, test } from 'vitest'
import type { SettingsOf } from '../fields/settings.ts'
import type { Component, FieldValue } from '../fields/types.ts'
import type { FormulaContext } from './context.ts'
import type { FindField } from './fields.ts'
import { formatFormulaValue } from './formatFormulaValue.ts'
import { calcFormulaDefaultValue } from './formulaDefault.ts'
import { calcFormulaComponentValue } from './formulaField.ts'
import { parseFormula } from './parser.ts'

/**
 * The clock, the time zone and the language are fixed here; single tests replace only the part
 * they are about.
 */
const context: FormulaContext = {
  locale: 'en-us',
  // Gives the last part of the key after a space, so "common.time.FOR_DAY" becomes " FOR_DAY".
  // That is why DATEIF is expected to say "7 FOR_DAY".
  translate: (key) => ` ${key.split('.').at(-1)}`,
  // The offset in the text is that of the time zone below, so DATENOW reads 10:20 on a machine in
  // any zone.
  now: () => new Date('2024-03-15T10:20+08:00'),
  timeZone: 'Asia/Hong_Kong',
  // Only m1 has a department; other members get "".
  departmentNameOf: async (id) => (id === 'm1' ? 'Sales' : ''),
}

/**
 * Both options chosen make 1 + 5 = 6, hence 12 for `<score> * 2` and 7 for `SUM(<score>, 1)`.
 */
const options = [
  { key: 'k1', value: 'Low', score: 1 },
  { key: 'k2', value: 'High', score: 5 },
]

/**
 * The keys are the ids that formulas put between < and >. The text of `words` holds quotes and
 * something that looks like a field, to show that a field's value is never parsed as part of the
 * formula. One of the two `lines` is marked as deleted, so the field counts as 1. The value of
 * `total` has more decimals than its `point` allows, which tells reckoning and showing apart.
 */
const fields: Record<string, [Component, FieldValue]> = {
  three: [{ type: 'DIGIT' }, 3],
  zero: [{ type: 'DIGIT' }, 0],
  none: [{ type: 'DIGIT' }, null],
  words: [{ type: 'TEXT' }, 'say "hi" & <three>'],
  day: [{ type: 'DATE', extra: { dateFormatter: 'DAY' } }, '2024-01-31'],
  moment: [{ type: 'DATE', extra: { type: 'DATETIME', dateFormatter: 'SECOND' } }, '2024-01-31 08:05:09'],
  level: [{ type: 'SINGLE_SELECT', extra: { options } }, ['k2']],
  score: [{ type: 'MULTIPLE_SELECT', extra: { options, enableScoreFlag: true } }, ['k1', 'k2']],
  people: [
    { type: 'MEMBER' },
    [
      { id: 'm1', nickname: 'Ann' },
      { id: 'm2', nickname: 'Bo' },
    ],
  ],
  person: [{ type: 'MEMBER' }, [{ id: 'm1', nickname: 'Ann' }]],
  region: [{ type: 'AREA' }, { code: '81', name: 'HK/Central' }],
  total: [{ type: 'FORMULA', extra: { point: 2 } }, 10 / 3],
  lines: [{ type: 'SUBFORM' }, [{ rowId: '1' }, { rowId: '2', operateType: 'DELETE' }]],
  place: [{ type: 'LOCATION' }, { title: 'Pier', address: '1 Harbour Road', x: 114.1, y: 22.3 }],
}

/**
 * Ids that aren't in the record, such as `deleted` and `gone`, give null like a field that was
 * removed.
 */
const find: FindField = ({ fieldId }) => {
  const field = fields[fieldId]
  return field ? { component: field[0], value: field[1] } : null
}

/**
 * Without the program flag the formula goes to the parser, and no runner is needed.
 */
const calcDefault = (formula: string, world = context) => calcFormulaDefaultValue({ formula }, find, world)

describe('formulas of default values', () => {
  // Null is the result of a formula that fails, as with `1 / 0` or an unclosed bracket, while ""
  // is a proper, empty result. A branch of IF that isn't chosen does no harm: `6 / <zero>` stands
  // in one and the result is still "". Numbers are reckoned in full and shortened only as text:
  // `<total> * 3` is 10, where 3.33 * 3 would be 9.99, but `"Total " & <total>` reads 3.33. Adding
  // a month to 31 January ends on the last day of February.
  test.each([
    ['1 + 2 * 3 ^ 2 - -4', 23],
    ['0.1 + 0.2', 0.3],
    ['"a" & 1 + 2', 'a3'],
    ['IF(<three><5, "lo", ">5")', 'lo'],
    ['IF(<three><>3, 1, 2)', 2],
    ['IF(<zero>=0, "", 6 / <zero>)', ''],
    ['<words> & "!"', 'say "hi" & <three>!'],
    ['"<three> pcs, <b>net</b>"', '3 pcs, <b>net</b>'],
    ['<zero> + 1', 1],
    ['<none> + 1', null],
    ['<deleted> + 1', null],
    ['<words> + 1', null],
    ['1 / 0', null],
    ['IFERROR(1 / 0, "none")', 'none'],
    ['SUM(1, 2', null],
    ['constructor("return 1")', null],
    ['', ''],
    ['<moment>', '2024-01-31 08:05'],
    ['<day>', '2024-01-31'],
    ['<level>', 'High'],
    ['<score> * 2', 12],
    ['<people>', 'Ann、Bo'],
    ['COUNTARRAY(<people>)', 2],
    ['IDTODEPT(<people>) & "!"', 'Sales!'],
    ['<total> * 3', 10],
    ['"Total " & <total>', 'Total 3.33'],
    ['NUMBERSTRING(<total>)', 'THREE DOLLARS AND THIRTY-THREE CENTS ONLY'],
    ['<lines>', 1],
    ['<place>', '1 Harbour Road'],
    ['GETPOSITION(<place>, "x")', 114.1],
    ['GETPOSITION(<place>, "x,y")', '114.1,22.3'],
    ['DATEADD(<day>, 1, "M")', '2024-02-29'],
    ['DATESUBTRACT("2024-02-29", 1, "y")', '2023-02-28'],
    ['DATEADD(<none>, 1)', ''],
    ['DATEADD("room 5", 1)', ''],
    ['DATEADD(<day>, 1E15)', ''],
    ['WORKDAY(<day>, 1E9)', null],
    ['DATEIF("2021-3-8", "2021-3-14", 2, "d")', '7 FOR_DAY'],
    ['DATENOW()', '2024-03-15 10:20:00'],
    ['TODAY()', '2024-03-15'],
    ['<day> < TODAY()', true],
    ['YEAR("room 5")', null],
    ['MOD(-5, 5)', 0],
    ['WEEKDAY("2024-03-17")', 7],
    // Where the tests run, summer time begins in between.
    ['WEEKNUM("2027-03-21")', 13],
    ['YEARFRAC("2027-03-12", "2027-03-15", 3) * 365', 3],
    ['TIMEVALUE("18:00")', 0.75],
    ['CONCATENATE("by ", <day>, "/", DATE(2024, 2, 1))', 'by 2024-01-31/2024-02-01'],
    ['LEFT(TODAY(), 7)', '2024-03'],
    ['INCLUDE("abc", "b")', true],
    ['FIND("a-b/c", "-", "/")', 'b'],
    ['ISBLANK(<none>)', true],
    ['COUNTA(<zero>, <none>, "x")', 2],
  ])('%s is %j', async (formula, expected) => {
    // `toBe` compares without any tolerance: 0.30000000000000004 fails for 0.3, -0 fails for 0 in
    // `MOD(-5, 5)`, and the text "3" fails for the number 3.
    expect(await calcDefault(formula)).toBe(expected)
  })

  // These cases catch errors of binary fractions and of signs. In plain JavaScript 4.1 * 100 is
  // 409.99999999999994, which INT would cut to 409 instead of 410, and 1.005 is stored slightly
  // too low to round up to 1.01. Halves go away from zero, so -2.5 becomes -3, and ROUNDUP also
  // goes away from zero, from -1.11 to -1.2. MOD takes the sign of the divisor: -7 and 3 give 2.
  test.each([
    ['100 / 3 * 3', 100],
    ['1 / 3 * 3 = 1', true],
    ['0.1 + 0.2 = 0.3', true],
    ['0.5 - 0.4 - 0.1', 0],
    ['SUM(0.1, 0.2, -0.3) = 0', true],
    ['ROUNDUP(SUM(0.1, 0.2), 2)', 0.3],
    ['ROUND(1.005, 2)', 1.01],
    ['ROUND(-2.5, 0)', -3],
    ['ROUND(1250, -2)', 1300],
    ['ROUNDUP(-1.11, 1)', -1.2],
    ['TRUNC(-4.35, 2)', -4.35],
    ['INT(-1.5)', -2],
    ['INT(4.1 * 100)', 410],
    ['FLOOR(4.35, 0.01)', 4.35],
    ['FLOOR(-2.5, 2)', -4],
    ['FLOOR(2.5, -2)', null],
    ['CEILING(4.35, 0.01)', 4.35],
    ['CEILING(-2.5, -2)', -4],
    ['CEILING.MATH(-5.5, 2)', -4],
    ['FLOOR.MATH(-5.5, 2, 1)', -4],
    ['MROUND(7, 3)', 6],
    ['EVEN(-1.5)', -2],
    ['ODD(0)', 1],
    ['QUOTIENT(0.3, 0.1)', 3],
    ['MOD(-7, 3)', 2],
    ['MOD(7.5, 0)', null],
    ['FIXED(1234.565, 2)', '1,234.57'],
    ['ROUND("x", 1)', null],
    ['ISERROR(1 / 0)', true],
  ])('a spreadsheet, too, says that %s is %j', async (formula, expected) => {
    expect(await calcDefault(formula)).toBe(expected)
  })

  test('rounding leaves every price alone that has cents already', async () => {
    // Goes from 0.01 to 99.99. Dividing whole numbers gives exactly the number that the written
    // price stands for; adding up 0.01 would gather errors.
    const prices = Array.from({ length: 9999 }, (_, index) => (index + 1) / 100)
    for (const formula of [
      'TRUNC(#, 2)',
      'FLOOR(#, 0.01)',
      'CEILING(#, 0.01)',
      'ROUNDUP(#, 2)',
      'ROUNDDOWN(#, 2)',
    ]) {
      // The price goes into the formula as text, so the parser's reading of it is tested as well.
      const results = await Promise.all(
        prices.map((price) => calcDefault(formula.replace('#', String(price)))),
      )
      // Collects the wrong results of a whole formula, so a failure lists them together. A plain
      // `Math.floor(4.35 * 100) / 100` would land here with 4.34.
      expect(results.filter((result, index) => result !== prices[index])).toEqual([])
    }
  })

  // Values that are texts bring their own quotes, and the format gets its quotes below. Within
  // those, a doubled quote stands for a single one, so `""none""` reaches the format as "none" in
  // quotes. Sections between semicolons are for positive numbers, negative ones and zero. The
  // number 45432 is a spreadsheet's count of days and stands for 2024-05-20, while a text that is
  // no date comes back unchanged.
  test.each([
    [5, '000', '005'],
    [-1234567.891, '#,##0.00', '-1,234,567.89'],
    [0.256, '0.0%', '25.6%'],
    [5551234, '000-0000', '555-1234'],
    [-5, '0;(0)', '(5)'],
    [0, '0;-0;""none""', 'none'],
    [3.1, '0.0#', '3.1'],
    [45432, 'yyyy-mm-dd', '2024-05-20'],
    ['"2024-05-20"', 'yyyy-mm', '2024-05'],
    ['"2024-05-20 14:05"', 'mmm d, h:mm AM/PM', 'May 20, 2:05 PM'],
    ['"room 5"', 'yyyy', 'room 5'],
  ])('%s as %s is %s', async (value, format, text) => {
    expect(await calcDefault(`TEXT(${value}, "${format}")`)).toBe(text)
  })

  // Amounts are rounded to cents before they are spelled: 12.999 becomes 13.00 and is read as
  // THIRTEEN, without cents. Indonesian shares the English words. Thirteen digits are one too many
  // for the Chinese numerals and give a message instead, and zero gives an empty text.
  test.each([
    ['en-us', 12.05, 'TWELVE DOLLARS AND FIVE CENTS ONLY'],
    ['en-us', 12.999, 'THIRTEEN ONLY'],
    ['en-us', 1234.5, 'ONE THOUSAND,TWO HUNDRED AND THIRTY-FOUR DOLLARS AND FIFTY CENTS ONLY'],
    ['id', 1_000_019, 'ONE MILLION,NINETEEN ONLY'],
    ['zh-cn', 12, '壹拾贰元整'],
    ['zh-cn', 0.5, '伍角整'],
    ['zh-cn', 100_010_203.04, '壹亿零壹万零贰佰零叁元零肆分'],
    ['zh-cn', -10, '负数壹拾元整'],
    ['zh-hk', 12_000, '壹萬貳仟元整'],
    ['zh-hk', 1_234_567_890_123, '大寫轉換最多支持12位數的金額'],
    ['zh-cn', 0, ''],
  ] as const)('in %s, %d reads %s', async (locale, amount, expected) => {
    expect(await calcDefault(`NUMBERSTRING(${amount})`, { ...context, locale })).toBe(expected)
  })

  test('a program gets field values beside its text, never in it', async () => {
    const setting = { formula: 'return <words> + "<b>" + <three>', customFormulaFlag: true }
    const runs: unknown[] = []
    const result = await calcFormulaDefaultValue(setting, find, context, async (...run) => runs.push(run))
    expect(result).toBe(1)
    // `<b>` matches no field and stays program text. The quotes within the value of `words` appear
    // only in the table of values, so they can't end a string of the program.
    expect(runs).toEqual([
      ['return $fields["words"] + "<b>" + $fields["three"]', { words: 'say "hi" & <three>', three: 3 }],
    ])
    // A program that fails gives "" and doesn't reject.
    expect(await calcFormulaDefaultValue(setting, find, context, () => Promise.reject(new Error()))).toBe('')
  })
})

describe('formula fields', () => {
  const calc = (extra: object) => calcFormulaComponentValue({ type: 'FORMULA', extra }, find, context)

  test.each([
    [{ computeType: 'CUSTOM', custom: '<three> * 2.5' }, 7.5],
    [{ computeType: 'CUSTOM', custom: '<none> + 1', zeroFlag: true }, 1],
    [{ computeType: 'CUSTOM', custom: '<none> + 1', zeroFlag: false }, ''],
    [{ computeType: 'CUSTOM', custom: 'IF(<three>==<zero>, 1, 2)' }, 2],
    [{ computeType: 'CUSTOM', custom: 'SUM(<score>, 1)' }, 7],
    [{ computeType: 'CUSTOM', custom: 'IF(<person>="Ann", 10, 5)' }, 10],
    [{ computeType: 'CUSTOM', custom: '<region> & "!"' }, 'HK/Central!'],
    [{ computeType: 'CUSTOM', custom: '<three> / <zero>' }, null],
    [{ computeType: 'SUM', custom: '<three><none><score>' }, 9],
    [{ computeType: 'AVERAGE', custom: '<three><zero>' }, 1.5],
    [{ computeType: 'SUM', custom: '<none><deleted>' }, 0],
    [{ computeType: 'SUM', custom: 'none' }, ''],
    [{ computeType: 'MAX', custom: '<words><three>' }, 3],
  ])('%j is %j', async ({ custom, ...settings }, expected) => {
    // `custom` is lifted out of the row because the expression belongs in `digitValue`, while the
    // rest are settings of the field itself.
    expect(await calc({ dataType: 'DIGIT', digitValue: { custom }, ...settings })).toBe(expected)
  })

  // The two kinds of date operand: a text written in the settings, and a reference to a field of
  // the record.
  const fixed = (text: string) => ({ type: 'STATIC', value: [{ text }] })
  const field = (componentId: string) => ({ type: 'CUSTOM', extra: [{ componentId }] })

  // From 31 January to 2 February are 2 days, or 3 with the last day included. Steps are taken one
  // after another: 08:05 less `<three>` hours and plus 5 minutes is 05:10. DAYS_TODAY counts up to
  // the fixed clock, so from 09:50 to 10:20 is 0.5 hours. An empty field or a text that is no date
  // gives "".
  test.each([
    [{ computeType: 'DURATION', startValue: field('day'), endValue: fixed('2024-02-02'), unit: 'DAY' }, 2],
    [
      {
        computeType: 'DURATION',
        startValue: field('day'),
        endValue: fixed('2024-02-02'),
        unit: 'DAY',
        format: 'INCLUDE_LAST_DAY',
      },
      3,
    ],
    [{ computeType: 'DURATION', startValue: fixed('09:30'), endValue: fixed('10:15'), unit: 'MINUTE' }, 45],
    [{ computeType: 'DURATION', startValue: field('day'), endValue: field('none'), unit: 'DAY' }, ''],
    [
      { computeType: 'ADD_SUB', startValue: field('day'), calculateValue: { custom: '+1M' }, format: 'DATE' },
      '2024-02-29',
    ],
    [
      {
        computeType: 'ADD_SUB',
        startValue: field('moment'),
        calculateValue: { custom: '-<three>h+5m' },
        format: 'DATETIME',
      },
      '2024-01-31 05:10',
    ],
    [{ computeType: 'ADD_SUB', startValue: fixed('room 5'), calculateValue: { custom: '+1d' } }, ''],
    [{ computeType: 'DAYS_TODAY', startValue: fixed('2024-03-14 10:20'), unit: 'DAY' }, 1],
    [{ computeType: 'DAYS_TODAY', startValue: fixed('2024-03-15 09:50'), unit: 'HOUR' }, 0.5],
    [
      {
        computeType: 'DAYS_TODAY',
        startValue: field('day'),
        unit: 'DAY',
        computeSort: 'DATE_TARGET_MINUS_NOW',
        showMinus: true,
      },
      '',
    ],
  ])('%j is %j', async (settings, expected) => {
    expect(await calc({ dataType: 'DATE', ...settings })).toBe(expected)
  })

  // Commas and percent apply to DIGIT alone, so the DATE formula shows 1234 plainly though both
  // are switched on. Without `point` the number is rounded to a whole one, -2.5 to -3.
  test.each<[SettingsOf<'FORMULA'>, FieldValue, string]>([
    [{ dataType: 'DIGIT', point: 2, showCommas: true }, 1234567.891, '1,234,567.89'],
    [{ dataType: 'DIGIT', point: 1, showCommas: true }, -1234.56, '-1,234.6'],
    [
      { dataType: 'DIGIT', point: 1, showPercent: true, prefix: 'USD', suffix: 'net' },
      0.1234,
      'USD 12.3% net',
    ],
    [{ dataType: 'DIGIT', point: 2 }, 1.005, '1.01'],
    [{ dataType: 'DIGIT' }, -2.5, '-3'],
    [{ dataType: 'DATE', showPercent: true, showCommas: true }, 1234, '1234'],
    [{ dataType: 'DATE' }, '2024-02-29', '2024-02-29'],
  ])('%j shows %j as %s', (extra, value, expected) => {
    expect(formatFormulaValue({ type: 'FORMULA', extra }, value)).toBe(expected)
  })
})

describe('whatever people write', () => {
  // Pieces of formulas, unbalanced brackets and quotes among them. Joined at random they come
  // close enough to real formulas to get past the first character, which random text seldom does.
  const pieces = fc.constantFrom(
    ...[
      '<three>',
      '<words>',
      '<none>',
      '<gone>',
      '"',
      '"x"',
      '(',
      ')',
      ',',
      '+',
      '-',
      '*',
      '/',
      '^',
      '&',
      '<',
      '>',
      '=',
    ],
    ...[
      '1',
      '0',
      '.5',
      '2024-01-31',
      ' ',
      'IF(',
      'SUM(',
      'DATEADD(',
      'ROUND(',
      'MOD(',
      'NUMBERSTRING(',
      'TRUE',
      'é',
      '~',
    ],
  )
  // Traces of a failed calculation that must not reach a user as text. It has no `g` flag, so
  // `test` keeps no position between calls.
  const broken = /NaN|Invalid Date|Infinity|undefined|\[object/
  const formulas = fc.oneof(
    fc.string(),
    fc.array(pieces, { maxLength: 30 }).map((parts) => parts.join('')),
  )

  test('gives a value or nothing, and never a number that is none', async () => {
    // Must be awaited, or the test would end before the runs do and their failures would be
    // missed.
    await fc.assert(
      fc.asyncProperty(formulas, fc.string(), async (formula, words) => {
        // Overwrites the shared record and doesn't put the old text back, so a later test can't
        // rely on the value of `words`.
        fields.words![1] = words
        const results = [
          await calcDefault(formula),
          await calcFormulaComponentValue(
            {
              type: 'FORMULA',
              extra: { dataType: 'DIGIT', computeType: 'CUSTOM', digitValue: { custom: formula } },
            },
            find,
            context,
          ),
        ]
        for (const result of results) {
          // The type of null is "object", so null passes here and undefined doesn't.
          expect(['string', 'number', 'boolean', 'object']).toContain(typeof result)
          // When the input itself holds such a word, the result may rightly repeat it, so those
          // runs skip the check.
          if (!broken.test(formula + words)) expect(String(result)).not.toMatch(broken)
        }
      }),
      { numRuns: 2000 },
    )
  })

  // Nesting and chains this long would overflow the stack of a parser that recurses without a
  // limit. The title has the index only, as the formulas run to hundreds of thousands of
  // characters.
  test.each([
    '('.repeat(100_000),
    'ABS('.repeat(100_000),
    '-'.repeat(100_000) + '1',
    `1${'+1'.repeat(100_000)}`,
  ])('the parser ends on %#', async (formula) => {
    expect(parseFormula(formula)).toBeDefined()
    // Null counts as defined, so giving up is fine; throwing isn't.
    await expect(calcDefault(formula)).resolves.toBeDefined()
  })
})
