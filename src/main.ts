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
})

const app = createApp(App).use(stores)
startTheme()
// Without an `await`: the build keeps a module that waits at its top level apart from those it belongs with.
void Promise.all([restoreAppLocale(), openFirstPage()]).then(() => app.mount('#app'))
