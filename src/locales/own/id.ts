import type { OwnTexts } from './en-us'

const texts: OwnTexts = {
  'e.auth.fields.email': 'Email',
  'e.auth.fields.phone': 'Nomor Telepon',
}

export default texts
