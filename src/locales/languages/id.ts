export { default as texts } from '../id.json'
export { default as ownTexts } from '../own/id'
export { default as dates } from 'dayjs/locale/id.js'
