import type { OwnTexts } from './en-us'

const texts: OwnTexts = {
  'e.auth.fields.email': '郵箱',
  'e.auth.fields.phone': '手機號碼',
}

export default texts
