export { default as texts } from '../zh-hk.json'
export { default as ownTexts } from '../own/zh-hk'
export { default as dates } from 'dayjs/locale/zh-hk.js'
