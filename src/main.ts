import { createApp } from 'vue'
import App from './App.vue'
import { routes, tabBarItems } from './pages/routes'
import { startTheme } from './theme/theme'
import { restoreAppLocale } from './locales'
import { findHome, openFirstPage } from './session/start'
import { registerPages } from './platform/start'
import { stores } from './stores'
import './components/basic/icons/iconfont.css'

registerPages({
  routes,
  home: findHome,
  tabs: tabBarItems,
  views: import.meta.glob('./pages/**/*.vue'),
  missing: import.meta.env.DEV ? () => import('./components/basic/MissingPage.vue') : undefined,
})

const app = createApp(App).use(stores)
startTheme()
await Promise.all([restoreAppLocale(), openFirstPage()])
app.mount('#app')
