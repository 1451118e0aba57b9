// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { beforeAll, expect, test, vi } from 'vitest'
import VqDrawer from '@/components/basic/overlays/VqDrawer.vue'
import { setAppLocale } from '@/locales'
import DateInput from './DateInput.vue'

// Vitest lifts this above the imports, so DateInput already gets the empty component when it loads
// its wheel.
vi.mock('./DateWheel.vue', () => ({ default: {} }))
beforeAll(() => setAppLocale('en-us'))

test('a time outside its limits gives way to the one that the wheel shows', async () => {
  const limits = { earliest: '09:00', latest: '18:00' }
  const input = mount(DateInput, {
    props: { label: 'Opens', placeholder: '', pattern: 'HH:mm', modelValue: '20:15', ...limits },
    global: { stubs: { VqDrawer: true } },
  })
  await input.get('button').trigger('click')
  // Nothing was turned before OK, so the emitted time comes from the limits alone: 20:15 lies
  // behind 18:00 and gives way to it.
  input.getComponent(VqDrawer).vm.$emit('ok')
  await flushPromises()
  expect(input.emitted('update:modelValue')).toEqual([['18:00']])
})
