// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import VqField from './VqField.vue'

test('Enter that ends a composed word doesn’t save half a name, and blanks at its ends are dropped', async () => {
  const onConfirm = vi.fn()
  const field = mount(VqField, {
    props: {
      modelValue: '',
      onConfirm,
      'onUpdate:modelValue': (modelValue: string) => field.setProps({ modelValue }),
    },
  })
  const input = field.get('input')
  await input.trigger('keydown', { key: 'Enter', isComposing: true })
  await input.trigger('keydown', { key: 'Enter', keyCode: 229 })
  expect(onConfirm).not.toHaveBeenCalled()

  await input.setValue(' 訂單 ')
  expect(field.props('modelValue')).toBe('訂單')
  await input.trigger('keydown', { key: 'Enter' })
  expect(onConfirm).toHaveBeenCalledOnce()
})
