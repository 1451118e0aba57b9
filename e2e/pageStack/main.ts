/*
 * Sets up the app that the page stack's test drives: four routes, two of them tabs, which all show
 * the same NotePage. The pages are registered before the frame is mounted, and the first address
 * is shown last. The stack's functions are then put on window.phone, where the test calls them.
 */
import { createApp, h } from 'vue'
import {
  goBack,
  openPage,
  redirectTo,
  relaunch,
  showAddress,
  showModal,
  startAddress,
  switchTab,
  type Route,
} from '@/platform'
import PhoneFrame from '@/platform/chrome/PhoneFrame.vue'
import { registerPages } from '@/platform/start'

const home = '/pages/home'
const routes: Route[] = [
  { path: 'pages/home', titleBar: 'default', title: 'Home', tab: 0, quit: true, pullDownRefresh: true },
  { path: 'pages/other', titleBar: 'default', title: 'Other', tab: 1, quit: true },
  { path: 'pages/note', titleBar: 'default', title: 'Note' },
  { path: 'pages/secret', titleBar: 'default', title: 'Secret', confidential: true },
]

registerPages({
  routes,
  home: () => home,
  tabs: [
    { path: 'pages/home', icon: '', text: 'Home' },
    { path: 'pages/other', icon: '', text: 'Other' },
  ],
  views: Object.fromEntries(routes.map(({ path }) => [`./${path}.vue`, () => import('./NotePage.vue')])),
})

createApp({
  // Texts come back as their own keys, which is why the test looks for a button called
  // "%button.back%".
  render: () => h(PhoneFrame, { appName: 'Test', lang: 'en', text: (text: string) => text }),
}).mount('#app')
// A reload starts again from the address that startAddress() finds; home stands in when it finds
// none.
showAddress(startAddress() ?? home)

/** These pages are the test's own: the app's contracts don't know them. */
const phone = {
  goBack,
  showModal,
  openPage: openPage as (address: string) => { emit(event: string, payload: unknown): void },
  redirectTo: redirectTo as (address: string) => void,
  relaunch: relaunch as (address: string) => void,
  switchTab: switchTab as (address: string) => void,
}
export type Phone = typeof phone

Object.assign(window, { phone })
