// @vitest-environment happy-dom
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { storage } from '@/platform'
import { forgetPerson } from '@/session/formerPerson'
import { isUsedUp, rememberSubmission } from './submissionLimit'

it('a phone that has sent a form knows so after its user has signed out', () => {
  setActivePinia(createPinia())
  storage.set('userId', 'grace')
  rememberSubmission('once')
  forgetPerson()
  // Shows that signing out did clear something; otherwise the next check would prove little.
  expect(storage.get('userId')).toBe('')
  // ONLY_ONCE disregards the time, so the test needs no fixed clock.
  expect(isUsedUp('once', { submitType: 'ONLY_ONCE' })).toBe(true)
})
