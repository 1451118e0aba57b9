/*
 * Checks how a sub-form's rows change when one is saved, deleted or sent back from its own page,
 * and how they are merged once the record was loaded anew. The first table calls saveRow and
 * deleteRow directly. The later tests go through takeBack or mergeRows, which compare three
 * states: the rows as they were opened, the rows as changed here and the rows as they are now. The
 * fields are bare objects with just a type and columns, cast to a model.
 */
import { expect, test } from 'vitest'
import type { ComponentModel, SubFormRow } from '@/core/fields'
import { readValue } from '@/core/fields/records'
import { mergeRows } from '@/hooks/form/sharedLists'
import { deleteRow, saveRow, takeBack } from './rows'

/**
 * Without an `operateType` a row counts as saved, so saveRow marks its change as "UPDATE" and
 * deleteRow keeps it as a deletion.
 */
const saved: SubFormRow = { rowId: 'a', price: 5 }
const added: SubFormRow = { rowId: 'T_1', price: 7, operateType: 'CREATE' }

// The second and third entries are worked out while the table is built, before a test runs. All
// cases share `saved` and `added`, so saveRow and deleteRow must return new rows instead of
// changing these.
test.each<[what: string, rows: SubFormRow[], expected: SubFormRow[]]>([
  ['a row is added', saveRow([saved], added), [saved, added]],
  [
    'a saved row is changed in its place',
    saveRow([saved, added], { ...saved, price: 6 }),
    [{ rowId: 'a', price: 6, operateType: 'UPDATE' }, added],
  ],
  [
    'a saved row that others have deleted meanwhile is still a change',
    saveRow([added], { ...saved, price: 6 }),
    [added, { rowId: 'a', price: 6, operateType: 'UPDATE' }],
  ],
  [
    'a new row stays new when it is changed',
    saveRow([saved, added], { ...added, price: 8 }),
    [saved, { ...added, price: 8 }],
  ],
  [
    'a saved row stays, so that the server deletes it',
    deleteRow([saved, added], 'a'),
    [{ ...saved, operateType: 'DELETE', recordId: 'a' }, added],
  ],
  ['a new row just goes', deleteRow([saved, added], 'T_1'), [saved]],
])('%s', (_, rows, expected) => expect(rows).toEqual(expected))

// Both sides added a tag to "x", so the merged list has "mine" and "theirs". The price was only
// changed by others: it isn't repeated beside `fields`, where their 6 stands.
test('a row comes back with what others have done to it while it was open', () => {
  const columns = [
    { id: 'tags', type: 'MULTIPLE_SELECT' },
    { id: 'price', type: 'DIGIT' },
  ]
  const field = { type: 'SUBFORM', referenceWorksheetComponents: columns } as unknown as ComponentModel
  const before = [{ rowId: 'a', fields: { tags: ['x'], price: 5 } }]
  const renewed = [{ rowId: 'a', fields: { tags: ['x', 'theirs'], price: 6 } }]
  const sent = { rowId: 'a', tags: ['x', 'mine'], fields: { tags: ['x', 'mine'], price: 5 } }
  expect(takeBack(sent, field, before, renewed)).toEqual([
    { ...renewed[0], tags: ['x', 'mine', 'theirs'], operateType: 'UPDATE' },
  ])
})

test('a row comes back with the figures that the record around it has worked out while it was open', () => {
  // The formula names a discount that is no column of the row, so the amount can change without
  // any change to the row itself.
  const columns = [
    { id: 'item', type: 'TEXT' },
    { id: 'quantity', type: 'DIGIT' },
    { id: 'amount', type: 'FORMULA', extra: { digitValue: { custom: '<quantity>*10*(1-<discount>)' } } },
  ]
  const field = { type: 'SUBFORM', referenceWorksheetComponents: columns } as unknown as ComponentModel
  const opened: SubFormRow[] = [
    { rowId: 'T_1', operateType: 'CREATE', item: 'x', quantity: 1, amount: 10 },
    { rowId: 'a', fields: { item: 'x', quantity: 1, amount: 10 } },
  ]
  // An amount of 5 is what a discount of one half makes of 1 * 10. The new array also keeps
  // takeBack from its short way for rows that are still the same.
  const rows = opened.map((row) => ({ ...row, amount: 5 }))
  // The new row holds its values itself, the saved one holds them in `fields`; both must give the
  // same answers.
  for (const [place, row] of opened.entries()) {
    const answer = (changes: object) => takeBack({ ...row, ...changes }, field, opened, rows)[place]
    // The amount doesn't depend on the item, so the record's newer 5 replaces the 10 that the page
    // sent.
    expect(answer({ item: 'y' })).toMatchObject({ item: 'y', amount: 5 })
    expect(answer({ quantity: 3, amount: 15 })).toMatchObject({ quantity: 3, amount: 15 })
    // Half the price for twice as many
    expect(readValue(answer({ quantity: 2, amount: 10 }), 'amount')).toBe(10)
  }
})

// Null means emptied and becomes an empty string, while undefined means left to the server and
// must survive the merge. Only toStrictEqual tells an undefined `total` from a missing one.
test('a column that was emptied stays empty in a row that is loaded anew, and one that was left to the server stays left', () => {
  const columns = ['price', 'total'].map((id) => ({ id, type: 'DIGIT' }))
  const field = { type: 'SUBFORM', referenceWorksheetComponents: columns } as unknown as ComponentModel
  const stored = [{ rowId: 'a', fields: { price: 5 } }]
  const changed = { rowId: 'a', operateType: 'UPDATE' as const, price: null, total: undefined }
  expect(mergeRows(field, stored, [changed], stored)[0]).toStrictEqual({
    ...stored[0],
    ...changed,
    price: '',
  })
})

test('a new row that was saved while it was open is changed and deleted under its new name', () => {
  const columns = [{ id: 'price', type: 'DIGIT' }]
  const field = { type: 'SUBFORM', referenceWorksheetComponents: columns } as unknown as ComponentModel
  const renewed = [{ rowId: 'b', fields: { price: 7 } }]
  // The page still sends the row as "T_1". The merge has to recognise it in "b", which holds the
  // same price of 7.
  const answer = (changes: object) => takeBack({ ...added, ...changes }, field, [added], renewed)
  expect(answer({ price: 8 })).toEqual([{ ...renewed[0], price: 8, operateType: 'UPDATE' }])
  const deletion = { ...renewed[0], operateType: 'DELETE', recordId: 'b' }
  expect(answer({ operateType: 'DELETE' })).toEqual([deletion])

  // Or the record came back only then.
  expect(mergeRows(field, [added], [{ ...added, price: 8 }], renewed)).toEqual(answer({ price: 8 }))
  // A new row that is deleted here leaves no trace in the list. Its absence alone must turn the
  // row saved meanwhile into a deletion.
  expect(mergeRows(field, [added], [], renewed)).toEqual([deletion])
})

test('a row stays that the server has kept in the place of a looked-up one that says the same', () => {
  const columns = [{ id: 'price', type: 'DIGIT' }]
  const field = { type: 'SUBFORM', referenceWorksheetComponents: columns } as unknown as ComponentModel
  const stored = [{ rowId: 'a', fields: { price: 5 } }]
  const former: SubFormRow[] = [
    { rowId: 'T_1', operateType: 'CREATE', price: 5 },
    { rowId: 'a', operateType: 'DELETE' },
  ]
  // Copies with equal content, so the rows can't be matched by identity.
  const recalculated = former.map((row) => ({ ...row }))
  // For arrays toMatchObject also compares the length: neither "T_1" nor the deletion of "a" may
  // remain beside the kept row.
  expect(mergeRows(field, former, recalculated, stored)).toMatchObject([
    { rowId: 'a', operateType: 'UPDATE' },
  ])
})
