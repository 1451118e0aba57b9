/*
 * Tables of addresses, each with the answer expected from getQueryParam or isUrl.
 */
import { describe, expect, it } from 'vitest'
import { getQueryParam, isUrl } from './addresses'

describe('addresses', () => {
  // "record" must not match the start of "recordId", and "100%", which can't be decoded, comes
  // back as it stands.
  it.each([
    ['https://a.example/?recordId', 'recordId', ''],
    ['https://a.example/?recordId', 'record', null],
    ['/page?a=1&name=a+b%20%E4%B8%AD#end', 'name', 'a b 中'],
    ['/page?ids[]=1', 'ids[]', '1'],
    ['/page?name=100%', 'name', '100%'],
  ])('%s has %s: %j', (address, name, value) => {
    expect(getQueryParam(address, name)).toBe(value)
  })

  // A host needs a dot and takes no blanks.
  it.each([
    ['example.com/path?a=1', true],
    ['HTTPS://my-host.example.com:8080', true],
    ['word', false],
    ['javascript:alert(1)', false],
    ['two words.com', false],
  ])('%s looks like one: %s', (text, expected) => {
    expect(isUrl(text)).toBe(expected)
  })
})
