/*
 * Checks takeNewOptions on a single dropdown field that all the calls share, so an option added by
 * one call is already known to the next.
 */
import { expect, it } from 'vitest'
import { optionsOf } from '../../../src/core/fields/options.ts'
import type { Component } from '../../../src/core/fields/types.ts'
import { takeNewOptions } from './newOptions.ts'

const typed = (key: string, value: string) => ({ key, value, position: 2, color: '#FAB302' })

it('the same words are one option, whoever typed them, and however often they come', () => {
  const options = [
    { key: 'red', value: 'Red' },
    { key: 'gone', value: 'Teal', deletedFlag: true },
  ]
  const field: Component = { type: 'SINGLE_SELECT', extra: { present: 'DROPDOWN', addOption: true, options } }
  const take = (...value: unknown[]) => takeNewOptions(field, value)

  expect(take(typed('1', 'Red'))).toEqual({ value: ['red'], hasNew: false })
  // The deleted "Teal" isn't matched, so key 2 joins as a new option. " Teal " is trimmed, finds
  // key 2, and the repeated key is dropped.
  expect(take(typed('2', 'Teal'), typed('3', ' Teal '))).toEqual({ value: ['2'], hasNew: true })
  expect(take(typed('4', 'Teal'), 'red')).toEqual({ value: ['2', 'red'], hasNew: false })
  expect(optionsOf(field).map(({ key }) => key)).toEqual(['red', 'gone', '2'])
})
