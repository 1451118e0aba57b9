import type { OwnTexts } from './en-us'

const texts: OwnTexts = {
  'e.auth.fields.email': '邮箱',
  'e.auth.fields.phone': '手机号码',
}

export default texts
