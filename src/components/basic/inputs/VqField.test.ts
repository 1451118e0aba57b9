// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import VqField from './VqField.vue'
import VqSearchBar from './VqSearchBar.vue'

test('a word counts while a keyboard composes it, and is left alone until that is done', async () => {
  const field = mount(VqField, {
    props: {
      modelValue: '',
      'onUpdate:modelValue': (text: string) => field.setProps({ modelValue: text.toUpperCase() }),
    },
  })
  const input = field.get('input')
  input.element.value = 'len'
  // Setting the element's value sends no event by itself, so the input event has to be triggered
  // by hand.
  await input.trigger('input', { isComposing: true })
  expect(field.props('modelValue')).toBe('LEN')
  // The model is already in capitals, but writing it back now would disturb the word being
  // composed.
  expect(input.element.value).toBe('len')

  await input.trigger('compositionend')
  // Only the end of the composition brings the parent's version into the element.
  expect(input.element.value).toBe('LEN')
})

test('a search finds while a word is being composed', async () => {
  const search = mount(VqSearchBar)
  const input = search.get('input')
  await input.trigger('compositionstart')
  input.element.value = 'Ord'
  await input.trigger('input', { isComposing: true })
  // Exactly one update is expected, sent before any compositionend.
  expect(search.emitted('update:modelValue')).toEqual([['Ord']])
})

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
  // Browsers report key code 229 for a key that the input method handles itself, so this Enter
  // only accepts the word.
  await input.trigger('keydown', { key: 'Enter', keyCode: 229 })
  expect(onConfirm).not.toHaveBeenCalled()

  await input.setValue(' 訂單 ')
  expect(field.props('modelValue')).toBe('訂單')
  // As Android's keyboards send it.
  await input.trigger('keydown', { key: 'Enter', keyCode: 13, isComposing: true })
  // Here the code is 13, so it confirms although isComposing is set.
  expect(onConfirm).toHaveBeenCalledOnce()
})
