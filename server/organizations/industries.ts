import type { Industry } from '../../src/api/types/organizations.ts'
import type { Language } from '../base/language.ts'

/** Chinese and English names of the industries an organization can choose from. */
const names = [
  ['互联网', 'Internet'],
  ['贸易', 'Trade'],
  ['零售', 'Retail'],
  ['制造', 'Manufacturing'],
  ['物流', 'Logistics'],
  ['建筑与房地产', 'Construction and real estate'],
  ['金融', 'Finance'],
  ['教育', 'Education'],
  ['医疗', 'Health care'],
  ['餐饮与旅游', 'Food and travel'],
  ['专业服务', 'Professional services'],
  ['公共机构', 'Public sector'],
  ['其他', 'Other'],
] as const

/** `description` is the name in one language. */
export function industriesIn(language: Language): Industry[] {
  return names.map(([chinese, english], index) => ({
    id: String(index + 1),
    name: `${chinese}/${english}`,
    description: language.startsWith('zh') ? chinese : english,
  }))
}

export const isIndustry = (id: string) => names.some((_, index) => id === String(index + 1))
