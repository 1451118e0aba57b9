/*
 * Checks the rules through the module's public functions rather than one by one. The large table
 * runs single values through `validateValue`, where an empty message means that the value passed;
 * a second table fixes the wording in several languages. The remaining tests use whole records,
 * for rules that read other fields, for lists and for the order of failures.
 */
import { expect, test } from 'vitest'
import type { AppLocale } from '../context.ts'
import { validate, validateAll, validateValue } from './index.ts'
import { registerNumberingPlans } from '../numberingPlans.ts'

// Has to run before the phone cases. The shape check used without numbering plans asks for no more
// than 5 to 15 digits, which "+85212" has, yet that number must be refused below.
registerNumberingPlans()

/**
 * Gives the message, or "" when the value passes.
 */
const check = (value: unknown, rules: string | string[], locale: AppLocale = 'en-us') =>
  validateValue(value, rules, { field: 'Title', locale })

/**
 * Fits the mainland pattern once "+86" is cut off. Written without "+", it is valid for CN and
 * refused for HK.
 */
const mobile = '13800138000'

// Rows may look odd until the rule string is taken apart. In "regex:^a{1,3}$" the comma splits the
// argument, so "3}$" arrives as flags, the expression throws and the rule fails. "|" separates
// rules in a string, so a pattern that contains it has to come in a list. Under "min:2" the number
// 3 fails because its text has one character. "rangeDate:~" names no limits and lets any value
// through.
test.each<[rules: string | string[], valid: unknown[], invalid: unknown[]]>([
  ['required', [0, false, 'a', [0]], ['', '  ', null, undefined, [], {}]],
  ['numeric', [12, '-1.5', '2e3', ' 7 ', '0x1F', null, ''], ['12abc', 'Infinity', true]],
  ['numeric|less:0|more:10', [0, '10', null], [11, '-1']],
  ['numeric|between:1,10', [2], [1, 10]],
  ['min:2|max:5', ['ab', 'abcde', ''], ['a', 'abcdef', 3]],
  ['min:', [''], ['abc']],
  ['size:2', ['ab', [1, 2], 12], ['abc']],
  ['integer', [1], ['1', 1.5]],
  ['boolean', ['1', false], ['true']],
  ['in:1,2', [2, '1'], [3]],
  ['regex:^a+$', ['aa'], ['ab']],
  [['regex:^(a|b)$'], ['b'], ['c']],
  ['regex:^a{1,3}$', [], ['aa']],
  ['email', ['ann.lee+a.b@mail.example.com', 'a@b.co.id', null], ['ann@', '.a@b.com', 'a b@c.com', 'a@b.c']],
  ['url', ['see https://example.com/a?b=1', 'http://localhost'], ['example.com']],
  ['uuid', ['0b9e8c1a-3d5f-4a6b-9c7d-1e2f3a4b5c6d'], ['0b9e8c1a-3d5f-6a6b-9c7d-1e2f3a4b5c6d']],
  ['ipv4', ['10.0.0.255'], ['10.0.0.256', '010.0.0.1', '10.0.0', '10.0.0.1.']],
  ['ipv6', ['fe80::1', 'fe80::', '1:2:3:4:5:6:7:8'], ['::1', '1::2::3', '1:2:3', '1:2:3:4:5:6:7:8:9']],
  [
    'phone',
    [`+86${mobile}`, '+85261234567', '123456789012345', '', null],
    ['+8612800138000', '+85212', '1'.repeat(16), 'abc'],
  ],
  ['phone:CN', [mobile], ['12800138000', '61234567']],
  ['phone:HK', ['61234567', '+85261234567', '+628123456789'], [mobile, '1234']],
  ['landline', ['010-12345678', '+85221234567', '1'.repeat(33), ''], ['12', '010 12345678', '1'.repeat(34)]],
  ['creditCard', ['11010519491231002X', '110105-19491231002X'], ['11010519491231002x', '1101051949123100']],
  ['hkCreditCard', ['A123456(7)', 'A123456（7）', 'AB1234567'], ['a123456(7)']],
  ['passport', ['G12345678', 'ea1234567', '141234567'], ['G1234567', 'B12345678']],
  ['hkPassport', ['G12345678', 'P1234567', '141234567'], ['G123456789', 'xG12345678', 'g12345678']],
  ['hkMacaoPass', ['H12345678', 'm1234567890'], ['H123456789']],
  ['taiwanPass', ['12345678', 'T12345678'], ['1234567']],
  ['date', ['2024-02-29', '2024-02-29 10:00:00'], ['2023-02-29', 'room 5']],
  ['time', ['09:05', '23:59:59'], ['9:05', '24:00']],
  ['dateFormat:DD/MM/YYYY', ['31/12/2024'], ['2024-12-31', '32/12/2024']],
  ['afterOrEqual:2024-01-01', ['2024-01-01', '2024-01-02'], ['2023-12-31']],
  ['beforeDate:2024-01-01', ['2024-01-01', '2024-01-01 00:00:01', '2025-06', null], ['2023-12-31 23:59']],
  ['afterDate:2024-12-31', ['2024-12-31 23:59:59', '2024-12-31T10:00:00.000Z'], ['2025-01-01T00:00:00.000Z']],
  ['rangeDate:09:00:00~18:00:00', ['09:00', '18:00:00', ''], ['08:59', '18:00:01']],
  ['rangeDate:22:00~06:00', ['23:10', '06:00'], ['06:01', '21:59']],
  ['rangeDate:~', ['2024-01-01'], []],
])('%s', (rules, valid, invalid) => {
  // Filtering leaves the values that were judged wrongly, so a failing row names them instead of
  // only saying false.
  expect(valid.filter((value) => check(value, rules) !== '')).toEqual([])
  expect(invalid.filter((value) => check(value, rules) === '')).toEqual([])
})

// The first rule that fails supplies the message: null breaks `required` before `numeric` is of
// interest. `maxVal` borrows the wording of `more`, while `in` has none of its own and only says
// that the value is invalid. A rule with an unknown name is passed over here, and `email` after it
// still reports.
test.each<[value: unknown, rules: string, locale: AppLocale, message: string]>([
  [null, 'required|numeric|less:1', 'en-us', 'must be fill Title'],
  ['', 'required|rangeDate:2024-01-01~2024-12-31', 'zh-hk', '必須輸入Title'],
  ['abc', 'max:2', 'en-us', 'Title cannot exceed 2 characters'],
  [101, 'maxVal:100', 'en-us', 'Title cannot exceed 100'],
  ['x', 'numeric', 'zh-cn', 'Title 须为数字'],
  ['x', 'in:a,b', 'id', 'Title tidak valid'],
  [
    '2025-01-01',
    'rangeDate:2024-01-01~2024-12-31',
    'en-us',
    'Title must be between 2024-01-01 and 2024-12-31',
  ],
  ['x', 'unheardOf|email', 'en-us', 'Title must be a valid email'],
  ['x', '', 'en-us', ''],
])('%s against "%s" in %s says "%s"', (value, rules, locale, message) => {
  expect(check(value, rules, locale)).toBe(message)
})

test('fields of a record are judged in order, lists element by element', () => {
  // One contact with a phone, one with an empty phone and one without the key: the last two must
  // both fail, under their own index.
  const data = { name: '', contacts: [{ phone: '1' }, { phone: '' }, {}] }
  const rules = { name: 'unheardOf|required', 'contacts.*.phone': 'required' }
  // An unknown rule is reported without a field and doesn't stop the rules after it.
  expect(validateAll(data, rules, 'en-us').map(({ field, message }) => [field, message])).toEqual([
    [undefined, 'unheardOf is not defined as a validation'],
    ['name', 'must be fill name'],
    ['contacts.1.phone', 'must be fill contacts.1.phone'],
    ['contacts.2.phone', 'must be fill contacts.2.phone'],
  ])
  // Unlike `validateAll`, this gives a single failure and doesn't report the unknown rule that
  // stands before `required`.
  expect(validate(data, rules, 'en-us')).toMatchObject({ field: 'name', validation: 'required' })
  expect(validate({ name: 'a' }, { name: 'Required' }, 'en-us')).toBeNull()
})

// The rules belong to the field `v`; the other keys are there to be read by them. A `mobile` of
// null still counts as present, so `requiredWith` demands a value. Null fails `email` in a record
// unless the field is `nullable`, whereas `validateValue` accepts it in the table above.
test.each([
  [{ v: '', kind: 'A' }, 'requiredIf:kind,A', false],
  [{ v: '', kind: 'B' }, 'requiredIf:kind,A', true],
  [{ v: '', kind: 'A' }, 'requiredUnless:kind,A', true],
  [{ v: '', mobile: null }, 'requiredWith:mobile', false],
  [{ v: '' }, 'requiredWithout:mobile', false],
  [{ v: 'a2', second: 'a1' }, 'same:second', false],
  [{ v: 'a2', second: '' }, 'same:second', true],
  [{ v: 'a', v_confirmation: 'a' }, 'confirmed', true],
  [{ v: null }, 'email', false],
  [{ v: null }, 'nullable|email', true],
])('%o against %s: valid is %s', (data, rules, valid) => {
  expect(validate(data, { v: rules }, 'en-us') === null).toBe(valid)
})
