// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { accountName } from './accountName'

// "85261234501" has eleven digits and so could be a local number too. Beside 852 it stays whole
// because the numbering plan doesn't know it as a number dialled within that region.
test.each([
  ['61234501', '852', '85261234501'],
  ['+852 6123-4501', '86', '85261234501'],
  ['85261234501', '852', '85261234501'],
  ['６１２３４５０１', '852', '85261234501'],
  ['0812-3456-7890', '62', '62081234567890'],
  ['0086 138 0013 8000', '852', '8613800138000'],
  // In India, numbers may begin as the dial code does.
  ['9123456789', '91', '919123456789'],
  ['grace@harbour.example', '852', 'grace@harbour.example'],
])('the server knows %s, typed beside +%s, as %s', async (typed, mobilePrefix, name) => {
  expect(await accountName(typed, mobilePrefix)).toBe(name)
})
