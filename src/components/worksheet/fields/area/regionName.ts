import type { Region } from '@/api/types/worksheets'
import { getAppLocale } from '@/locales'

const keys: Record<string, keyof Region['locale']> = { 'zh-hk': 'zh_HK', 'en-us': 'en_US' }

/** In the user's language, as far as the regions have names in it. */
export const regionName = ({ locale }: Region) => locale[keys[getAppLocale()] ?? 'zh_CN']
