// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { createComponentModel, type ComponentModel } from '@/core/fields'
import { coreContext, setAppLocale } from '@/locales'
import Editor from './Editor.vue'

beforeEach(() => setAppLocale('en-us'))

/**
 * `point` is the number of decimals that the field keeps. Each call mounts an editor of its own,
 * so nothing typed in one reaches another.
 */
function open(point: number, modelValue = '') {
  const field = createComponentModel({ id: 'a', name: 'Size', type: 'DIGIT', extra: { point } }, coreContext)
  // The handler gives each change back as a prop, as a form would. Without it `modelValue` would
  // stay at its first value, and the results below with it.
  const editor = mount(Editor, {
    props: {
      field: field as ComponentModel<'DIGIT'>,
      modelValue,
      'onUpdate:modelValue': (number: string) => editor.setProps({ modelValue: number }),
    },
  })
  const input = editor.get('input')
  return {
    input,
    /** What the form holds, what the input shows when it is left, and what it said before. */
    async type(text: string) {
      await input.trigger('focusin')
      await input.setValue(text)
      // The hint has to be read before the input is left, since it belongs to the text as typed
      // and not to the rounded one.
      const understood = editor.find('output')
      const hint = understood.exists() ? understood.text() : ''
      await input.trigger('focusout')
      return [editor.props('modelValue'), input.element.value, hint]
    },
  }
}

test('decimals begin behind the phone’s own sign; what is read in another way than it stands is said', async () => {
  expect(await open(2).type('1.250')).toEqual(['1.25', '1.25', ''])
  // "0,125" can't be thousands, so its comma counts as the decimal sign. The hint shows the number
  // before rounding, 0.125, while two decimals leave 0.13.
  expect(await open(2).type('0,125')).toEqual(['0.13', '0.13', '= 0.125'])
  expect(await open(2).type('HK$ 25,000')).toEqual(['25000.00', '25000.00', '= 25000'])
})

test('a phone that writes a comma before decimals shows and reads them so, however often', async () => {
  vi.spyOn(navigator, 'language', 'get').mockReturnValue('id-ID')
  const size = open(3, '0.5')
  expect(size.input.element.value).toBe('0,5')
  expect(await size.type('1,234')).toEqual(['1.234', '1,234', ''])
  // Typed into the same editor as before: the comma that it wrote itself must not turn into a
  // thousands sign on the second round.
  expect(await size.type('1,235')).toEqual(['1.235', '1,235', ''])
  // Here the point parts thousands, so the same digits as above are a thousand times as much.
  expect(await size.type('1.235')).toEqual(['1235.000', '1235,000', '= 1235'])
  expect(await size.type('1.2.3')).toEqual(['1.2.3', '1.2.3', ''])
})

test('in a field without decimals, thousands are thousands, whichever sign parts them', async () => {
  for (const language of ['en-US', 'id-ID']) {
    vi.spyOn(navigator, 'language', 'get').mockReturnValue(language)
    const read = ['90,000', '90.000', '1.234.567', '-3', '1.5', '0.125', '1e3'].map((text) =>
      open(0).type(text),
    )
    const numbers = (await Promise.all(read)).map(([number]) => number)
    // "1.5" and "0.125" don't part into thousands, so they are decimals and get rounded, to 2 and
    // 0.
    expect(numbers).toEqual(['90000', '90000', '1234567', '-3', '2', '0', '1000'])
  }
})
