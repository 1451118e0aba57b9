/** The app's texts in its four languages. */
export { getAppLocale, getRuntimeLocale, getSystemLocale, restoreAppLocale, setAppLocale } from './appLocale'
export { chromeText } from './chromeTexts'
export { coreContext } from './coreContext'
export { t, translate } from './i18n'
export type { TextKey } from './textKeys'
