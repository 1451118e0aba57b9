import { expect, it } from 'vitest'
import { readChoices, readSettings } from './buildSettings'

it('reads addresses as a site’s own, and takes nothing for one that isn’t', () => {
  const { VITE_ENDPOINT_DEFAULT: main, VITE_ENDPOINT_AUTH: signIn } = readSettings({
    VITE_ENDPOINT_DEFAULT: 'https://main.example/',
    VITE_ENDPOINT_AUTH: '',
  })
  expect([main, signIn]).toEqual(['https://main.example', 'https://main.example'])
  expect(() => readSettings({ VITE_ENDPOINT_AUTH: 'auth.example' })).toThrow('auth.example')

  // Only the first "=" ends the name, so the one in "a=b" stays in the address.
  expect(readChoices('Test = https://test.example/, Live=https://live.example/a=b')).toEqual([
    { name: 'Test', address: 'https://test.example' },
    { name: 'Live', address: 'https://live.example/a=b' },
  ])
  expect(() => readSettings({ VITE_SERVERS: 'Test=test.example' })).toThrow('test.example')
})
