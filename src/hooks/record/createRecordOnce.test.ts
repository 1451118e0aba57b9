// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { changesSince } from './createRecordOnce'

it('a new record that was sent without an answer gets only what was changed since', () => {
  const row = (rowId: string) => ({ rowId, operateType: 'CREATE' })
  const sent = { name: 'Ann', note: 'first', tags: ['a'], lines: [row('kept'), row('gone')] }
  const now = { name: 'Ann', note: null, tags: ['a'], lines: [row('kept')] }
  // `name` and `tags` are equal as JSON and drop out. The row "gone" was sent as CREATE and is
  // absent now, so a DELETE for it is appended to the rows that remain.
  expect(changesSince([sent], now)).toEqual({
    note: null,
    lines: [row('kept'), { rowId: 'gone', operateType: 'DELETE' }],
  })
  // The latest try may have arrived, or only the first.
  expect(changesSince([sent, { ...sent, name: 'Anna' }], sent)).toEqual({ name: 'Ann' })
})
