export { default as texts } from '../en-us.json'
export { default as ownTexts } from '../own/en-us'
export { default as dates } from 'dayjs/locale/en.js'
