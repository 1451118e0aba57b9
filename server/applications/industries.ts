/*
 * Keeps a fixed list of industries in four languages, hands it out for one language and checks ids
 * against it. An id is the place in the list, counted from 1: Internet is '1' and Other is '13'. A
 * stored id keeps its meaning only while the entries keep their places, so a new one belongs at
 * the end.
 */
import type { Industry } from '../../src/api/types/organizations.ts'
import type { AppLocale } from '../../src/core/context.ts'

/** The industries an organization can choose from. */
const names: Record<AppLocale, string>[] = [
  { 'en-us': 'Internet', id: 'Internet', 'zh-hk': '互聯網', 'zh-cn': '互联网' },
  { 'en-us': 'Trade', id: 'Perdagangan', 'zh-hk': '貿易', 'zh-cn': '贸易' },
  { 'en-us': 'Retail', id: 'Ritel', 'zh-hk': '零售', 'zh-cn': '零售' },
  { 'en-us': 'Manufacturing', id: 'Manufaktur', 'zh-hk': '製造', 'zh-cn': '制造' },
  { 'en-us': 'Logistics', id: 'Logistik', 'zh-hk': '物流', 'zh-cn': '物流' },
  {
    'en-us': 'Construction and real estate',
    id: 'Konstruksi dan properti',
    'zh-hk': '建築與房地產',
    'zh-cn': '建筑与房地产',
  },
  { 'en-us': 'Finance', id: 'Keuangan', 'zh-hk': '金融', 'zh-cn': '金融' },
  { 'en-us': 'Education', id: 'Pendidikan', 'zh-hk': '教育', 'zh-cn': '教育' },
  { 'en-us': 'Health care', id: 'Kesehatan', 'zh-hk': '醫療', 'zh-cn': '医疗' },
  { 'en-us': 'Food and travel', id: 'Kuliner dan perjalanan', 'zh-hk': '餐飲與旅遊', 'zh-cn': '餐饮与旅游' },
  { 'en-us': 'Professional services', id: 'Jasa profesional', 'zh-hk': '專業服務', 'zh-cn': '专业服务' },
  { 'en-us': 'Public sector', id: 'Sektor publik', 'zh-hk': '公共機構', 'zh-cn': '公共机构' },
  { 'en-us': 'Other', id: 'Lainnya', 'zh-hk': '其他', 'zh-cn': '其他' },
]

/** `description` is the name in the caller's language. In `name` the English one stands behind it, or behind a Chinese one. */
export function industriesIn(language: AppLocale): Industry[] {
  // Trade reads '贸易/Trade' in `name` for 'en-us', which borrows the 'zh-cn' name, and
  // 'Perdagangan/Trade' for 'id'.
  return names.map((name, index) => ({
    id: String(index + 1),
    name: `${name[language === 'en-us' ? 'zh-cn' : language]}/${name['en-us']}`,
    description: name[language],
  }))
}

/**
 * Compares text with text: '2' and '13' pass, while '0', '14' and '02' don't.
 */
export const isIndustry = (id: string) => names.some((_, index) => id === String(index + 1))
