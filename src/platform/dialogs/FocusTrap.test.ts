// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import FocusTrap from './FocusTrap.vue'

test('Escape closes a dialog, unless it only gives up a composed word', async () => {
  const dialog = mount(FocusTrap, { slots: { default: '<input>' }, attachTo: document.body })
  const input = dialog.get('input')
  // The same key as below; only the number 229 marks it as part of composing.
  await input.trigger('keydown', { key: 'Escape', keyCode: 229 })
  expect(dialog.emitted('close')).toBeUndefined()
  await input.trigger('keydown', { key: 'Escape' })
  expect(dialog.emitted('close')).toHaveLength(1)
  // Left open, it would belong to no page and cover both mains in the next test.
  dialog.unmount()
})

test('what lies below a dialog is out of reach until it closes', () => {
  document.body.innerHTML = `
    <section class="page"><main></main><div class="page-overlays"></div></section>
    <section class="page"><main></main><div class="page-overlays"></div></section>
    <div class="dialogs"><p role="status"></p></div>`
  // The first match is taken, so drawer and menu both belong to the first page.
  const open = (place: string, id: string) =>
    mount(FocusTrap, { attrs: { id }, attachTo: document.querySelector(place)! })
  const covered = () => Array.from(document.querySelectorAll('[inert]'), ({ id, tagName }) => id || tagName)

  const drawer = open('.page .page-overlays', 'drawer')
  expect(covered()).toEqual(['MAIN'])
  const menu = open('.page .page-overlays', 'menu')
  expect(covered()).toEqual(['MAIN', 'drawer'])
  const question = open('.dialogs', 'question')
  // The question stands in no page, so it covers the second page's main too, listed last in
  // document order. The toast's element stays reachable.
  expect(covered()).toEqual(['MAIN', 'drawer', 'menu', 'MAIN'])

  question.unmount()
  menu.unmount()
  // The drawer is on top again, while its own page's main stays covered.
  expect(covered()).toEqual(['MAIN'])
  drawer.unmount()
  expect(covered()).toEqual([])
})
