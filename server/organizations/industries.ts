import type { Industry } from '../../src/api/types/organizations.ts'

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

export const industries: Industry[] = names.map(([chinese, english], index) => ({
  id: String(index + 1),
  name: `${chinese}/${english}`,
  description: `${chinese}/${english}`,
}))

export const isIndustry = (id: string) => industries.some((industry) => industry.id === id)
