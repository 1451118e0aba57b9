import { createApp, h } from 'vue'
import {
  goBack,
  openPage,
  pageAddress,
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
  views: { './pages/any.vue': () => import('./NotePage.vue') },
  missing: () => import('./NotePage.vue'),
})

createApp({ render: () => h(PhoneFrame, { appName: 'Test', text: (text: string) => text }) }).mount('#app')
showAddress(startAddress() ?? home)

Object.assign(window, {
  phone: { goBack, openPage, pageAddress, redirectTo, relaunch, showModal, switchTab },
})
