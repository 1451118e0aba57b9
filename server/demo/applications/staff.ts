/*
 * Builds two linked worksheets, one with a file for each employee and one with the equipment
 * handed to them. Both come from the same `people` list, and the links between them rest on
 * arithmetic with the index, not on a lookup. Values that depend on others, such as the yearly
 * salary or the equipment total, are written into the records ready-made, because `seedWorksheet`
 * stores what it gets and computes no field. A change to a formula in the field definitions
 * therefore needs the same change in the records.
 */
import type { Dayjs } from 'dayjs'
import type { FieldValues } from '../../../src/core/fields/types.ts'
import { contract, parcelPictures, signature } from './files.ts'
import { option, rowIdOf, type DemoWorksheet } from './worksheet.ts'

/**
 * The keys are the permitted values for the city in `people`, so the compiler rejects an unknown
 * one. `x` is the longitude and `y` the latitude, which is negative south of the equator, as in
 * Jakarta. A further city also needs its own branch at `region`, where whatever isn't `jakarta`
 * gets the Hong Kong district.
 */
const places = {
  central: {
    title: 'Harbour Trading',
    address: '18 Des Voeux Road Central, Hong Kong',
    x: 114.1586,
    y: 22.2819,
  },
  jakarta: {
    title: 'Kantor Jakarta',
    address: 'Jl. Jend. Sudirman 52, Jakarta Selatan',
    x: 106.8106,
    y: -6.2255,
  },
}

/**
 * The id is that of the account and ends up in the `member` field and in the equipment numbers.
 * The order matters, since staff number, department, picture, salary and equipment rows all follow
 * from the index. The department list below has five entries to match these five people, so
 * whoever adds a person has to add a department there too.
 */
const people: [id: string, name: string, city: keyof typeof places, birthday: string, document: string][] = [
  ['grace', 'Grace Chan', 'central', '1984-02-29', 'A123456(3)'],
  ['budi', 'Budi Santoso', 'jakarta', '1990-08-17', 'B7654321'],
  ['xiaoming', '李小明', 'central', '1995-11-03', 'C2345678'],
  ['chikeung', '黃志強', 'central', '1979-06-21', 'D345678(9)'],
  ['priya', 'Priya Shah', 'central', '1992-01-31', 'E4567890'],
]

/** One file for each employee, with a field of every type, and the things that were handed to them. */
export function staffWithEquipment(today: Dayjs): [staff: DemoWorksheet, equipment: DemoWorksheet] {
  // Two rows for each person, in the order of `people`, which is what the `equipment` links below
  // count on: the person at index 2 owns rows 5 and 6. Adding a third thing would shift those
  // numbers. The id within `number` keeps the values distinct, as the field is marked unique. The
  // values 7800 and 50 add up to the 7850 in `equipmentValue`.
  const things = people.flatMap(([id]): FieldValues[] => [
    { thing: 'Laptop', number: `NB-${id}`, value: 7800, since: '2022-03-01' },
    { thing: '门禁卡', number: `K-${id}`, value: 50, since: '2021-07-15' },
  ])
  // For index 2 this gives `HT3`, a salary of 18500 + 2 × 2750.5 = 24001 and a yearly 24001 × 13 =
  // 312013, the same sum as the formula field describes. `number`, `label` and `code` have to
  // agree, because the label combines the number with the name and the badge encodes the number.
  // In `languages`, the part before the colon is the key of the option with `customOtherFlag`, and
  // the rest is free text. The phone number gets one digit from the index, so its length holds for
  // up to nine people.
  const records = people.map(([id, name, city, birthday, document], index): FieldValues => ({
    number: `HT${index + 1}`,
    label: `HT${index + 1} · ${name}`,
    name,
    photo: [parcelPictures[index]],
    member: [id],
    department: [['sales-team'], ['office-team'], ['warehouse-team'], ['warehouse-team'], ['export-team']][
      index
    ],
    birthday,
    startsAt: index % 2 ? '08:30' : '09:00',
    contractKind: [index ? 'permanent' : 'partner'],
    languages: index % 2 ? ['zh', 'en'] : ['en', 'id', 'other:Cantonese opera'],
    salary: 18500 + index * 2750.5,
    satisfaction: (index % 5) + 1,
    email: `${id}@harbour.example`,
    phone: `+8526123450${index + 1}`,
    document,
    region:
      city === 'jakarta'
        ? { code: '31.74', name: 'DKI Jakarta/Jakarta Selatan' }
        : { code: '810101', name: '香港特别行政区/香港岛/中西区' },
    workplace: places[city],
    customer: [rowIdOf('customers', index + 3)],
    equipment: [rowIdOf('equipment', index * 2 + 1), rowIdOf('equipment', index * 2 + 2)],
    equipmentValue: 7850,
    yearly: (18500 + index * 2750.5) * 13,
    about: `<p><b>${name}</b> has been with us for <i>years</i>.</p><p>工作认真 👍</p>`,
    contract: [contract],
    signature: [signature],
    code: `HT${index + 1}`,
    since: today.subtract(index + 2, 'year').format('YYYY-MM'),
  }))

  // The staff come first and the equipment second, as `seedWorksheets` unpacks them in that order.
  // `seedWorksheet` prefixes the keys of `fields` but leaves the definitions themselves untouched,
  // so references within them, like `staff-number` or `<staff-salary>*13`, are spelled out in
  // full. Renaming a field means changing these strings as well. The `HT` rule and its start at 1
  // match the numbers in the records, and the counter is stored with 5 as the last number used.
  // The equipment has no section because its rows belong to the sub-form.
  return [
    {
      id: 'staff',
      name: 'Staff 员工档案',
      icon: 'zhengjian',
      section: 'leave-main',
      fields: {
        label: {
          type: 'TEXT_COMB',
          name: 'File',
          titleFlag: true,
          defaultValue: {
            type: 'CUSTOM',
            custom: '<staff-number> · <staff-name>',
            extra: [{ componentId: 'staff-number' }, { componentId: 'staff-name' }],
          },
        },
        number: {
          type: 'SERIAL_NUMBER',
          name: 'Staff no.',
          extra: {
            rules: [
              { type: 'TEXT', text: 'HT' },
              { type: 'COUNTER', start: 1 },
            ],
          },
        },
        name: { type: 'TEXT', name: 'Name', required: true },
        photo: { type: 'IMAGE', name: 'Photo', extra: { multiple: false } },
        member: { type: 'MEMBER', name: 'Account' },
        department: { type: 'DEPARTMENT', name: 'Department' },
        role: { type: 'ROLE', name: 'Team roles' },
        birthday: { type: 'DATE', name: 'Birthday', extra: { dateFormatter: 'DAY' } },
        since: { type: 'DATE', name: 'With us since', extra: { dateFormatter: 'MONTH' } },
        startsAt: { type: 'DATETIME', name: 'Starts at', extra: { type: 'MINUTES' } },
        work: {
          type: 'DIVIDER',
          name: 'Work',
          extra: { showTitle: true, value: '<p>What was <b>agreed</b></p>' },
        },
        contractKind: {
          type: 'SINGLE_SELECT',
          name: 'Contract',
          extra: {
            present: 'LIST',
            options: [option('permanent', 'Permanent'), option('partner', 'Partner')],
          },
        },
        languages: {
          type: 'MULTIPLE_SELECT',
          name: 'Languages',
          extra: {
            colorful: true,
            options: [
              option('en', 'English', '#268BFB'),
              option('zh', '中文', '#FB4B51'),
              option('id', 'Bahasa Indonesia', '#FAB302'),
              option('other', 'Other', '#B3B3B3', { customOtherFlag: true }),
            ],
          },
        },
        salary: {
          type: 'DIGIT',
          name: 'Monthly salary',
          extra: { point: 2, showCommas: true, prefix: 'HK$' },
        },
        yearly: {
          type: 'FORMULA',
          name: 'Yearly salary',
          extra: {
            dataType: 'DIGIT',
            computeType: 'CUSTOM',
            digitValue: { custom: '<staff-salary>*13' },
            point: 2,
            showCommas: true,
            prefix: 'HK$',
          },
        },
        satisfaction: { type: 'RATE', name: 'Content' },
        email: { type: 'MAIL', name: 'Email' },
        phone: { type: 'TELEPHONE', name: 'Mobile', extra: { type: 'MOBILE', defaultCountry: ['HK'] } },
        document: {
          type: 'CERTIFICATE',
          name: 'Identity card',
          extra: { certificateType: 'HK_IDENTITY_CARD' },
        },
        region: { type: 'AREA', name: 'Region' },
        workplace: { type: 'LOCATION', name: 'Workplace' },
        customer: {
          type: 'REFERENCE_RECORD',
          name: 'Favourite customer',
          referenceWorksheetId: 'customers',
          referenceRecordType: 'SINGLE',
          referenceShowComponentIds: ['customers-name'],
          extra: { present: 'CARD' },
        },
        customerCategory: {
          type: 'REFERENCE_FIELD',
          name: 'Their kind',
          referenceRecordId: 'staff-customer',
          referenceComponentId: 'customers-category',
        },
        code: {
          type: 'DATA_BARCODE',
          name: 'Badge',
          referenceComponentId: 'staff-number',
          extra: { type: 'QR_CODE' },
        },
        equipment: {
          type: 'SUBFORM',
          name: 'Equipment',
          referenceWorksheetId: 'equipment',
          referenceShowComponentIds: [
            'equipment-thing',
            'equipment-number',
            'equipment-value',
            'equipment-photo',
            'equipment-receipt',
          ],
        },
        equipmentValue: {
          type: 'SUMMARY',
          name: 'Value of the equipment',
          referenceRecordId: 'staff-equipment',
          referenceComponentId: 'equipment-value',
          extra: { type: 'SUM', point: 0, showCommas: true, prefix: 'HK$' },
        },
        about: { type: 'RICH_TEXT', name: 'About' },
        contract: { type: 'FILE', name: 'Signed contract' },
        signature: { type: 'SIGNATURE', name: 'Signature' },
      },
      views: [
        { name: 'All staff' },
        { name: 'Birthdays', type: 'CALENDAR', extra: { startDateComponentId: 'staff-birthday' } },
      ],
      records,
    },
    {
      id: 'equipment',
      name: 'Equipment',
      icon: 'shebei',
      fields: {
        thing: { type: 'TEXT', name: 'Thing', titleFlag: true, required: true },
        number: { type: 'TEXT', name: 'Number', unique: true },
        value: { type: 'DIGIT', name: 'Value', extra: { point: 0, showCommas: true } },
        since: { type: 'DATE', name: 'Handed over', extra: { dateFormatter: 'DAY' } },
        photo: { type: 'IMAGE', name: 'Photo', extra: { multiple: false } },
        receipt: { type: 'FILE', name: 'Receipt' },
      },
      records: things,
    },
  ]
}
