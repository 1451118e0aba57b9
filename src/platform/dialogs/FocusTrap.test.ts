// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import FocusTrap from './FocusTrap.vue'

test('Escape closes a dialog, unless it only gives up a composed word', async () => {
  const dialog = mount(FocusTrap, { slots: { default: '<input>' }, attachTo: document.body })
  const input = dialog.get('input')
  await input.trigger('keydown', { key: 'Escape', keyCode: 229 })
  expect(dialog.emitted('close')).toBeUndefined()
  await input.trigger('keydown', { key: 'Escape' })
  expect(dialog.emitted('close')).toHaveLength(1)
})
