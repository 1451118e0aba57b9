export { default as texts } from '../zh-cn.json'
export { default as ownTexts } from '../own/zh-cn'
export { default as dates } from 'dayjs/locale/zh-cn.js'
