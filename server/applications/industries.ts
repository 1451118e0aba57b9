import type { Industry } from '../../src/api/types/organizations.ts'
import type { Language } from '../base/language.ts'

/** The industries an organization can choose from. */
const names: Record<Language, string>[] = [
  { 'en-US': 'Internet', id: 'Internet', 'zh-HK': '互聯網', 'zh-CN': '互联网' },
  { 'en-US': 'Trade', id: 'Perdagangan', 'zh-HK': '貿易', 'zh-CN': '贸易' },
  { 'en-US': 'Retail', id: 'Ritel', 'zh-HK': '零售', 'zh-CN': '零售' },
  { 'en-US': 'Manufacturing', id: 'Manufaktur', 'zh-HK': '製造', 'zh-CN': '制造' },
  { 'en-US': 'Logistics', id: 'Logistik', 'zh-HK': '物流', 'zh-CN': '物流' },
  {
    'en-US': 'Construction and real estate',
    id: 'Konstruksi dan properti',
    'zh-HK': '建築與房地產',
    'zh-CN': '建筑与房地产',
  },
  { 'en-US': 'Finance', id: 'Keuangan', 'zh-HK': '金融', 'zh-CN': '金融' },
  { 'en-US': 'Education', id: 'Pendidikan', 'zh-HK': '教育', 'zh-CN': '教育' },
  { 'en-US': 'Health care', id: 'Kesehatan', 'zh-HK': '醫療', 'zh-CN': '医疗' },
  { 'en-US': 'Food and travel', id: 'Kuliner dan perjalanan', 'zh-HK': '餐飲與旅遊', 'zh-CN': '餐饮与旅游' },
  { 'en-US': 'Professional services', id: 'Jasa profesional', 'zh-HK': '專業服務', 'zh-CN': '专业服务' },
  { 'en-US': 'Public sector', id: 'Sektor publik', 'zh-HK': '公共機構', 'zh-CN': '公共机构' },
  { 'en-US': 'Other', id: 'Lainnya', 'zh-HK': '其他', 'zh-CN': '其他' },
]

/** `description` is the name in the caller's language. In `name` the English one stands behind it, or behind a Chinese one. */
export function industriesIn(language: Language): Industry[] {
  return names.map((name, index) => ({
    id: String(index + 1),
    name: `${name[language === 'en-US' ? 'zh-CN' : language]}/${name['en-US']}`,
    description: name[language],
  }))
}

export const isIndustry = (id: string) => names.some((_, index) => id === String(index + 1))
