import type { AppLocale } from '@/core/context'
import type { LegalDocument } from './legalDocuments'

/** Who runs the service, where and with whose help. An operator puts its own values here before it goes public. */
const inWords = {
  'en-us': {
    product: 'Tavly VIRU',
    operator: 'Tavly Technology Co., Ltd.',
    law: 'the law of the People’s Republic of China',
    court: 'the district people’s court at the seat of Tavly Technology Co., Ltd.',
    messenger: 'an outside messaging app',
    cloudProvider: 'our cloud provider',
    dataRegion: 'mainland China',
    pushProvider: 'the notification service of your phone, or of the app that hosts this one',
  },
  id: {
    product: 'Tavly VIRU',
    operator: 'Tavly Technology Co., Ltd.',
    law: 'hukum Republik Rakyat Tiongkok',
    court: 'pengadilan rakyat distrik di tempat kedudukan Tavly Technology Co., Ltd.',
    messenger: 'aplikasi pesan luar',
    cloudProvider: 'penyedia komputasi awan kami',
    dataRegion: 'Tiongkok daratan',
    pushProvider: 'layanan pemberitahuan ponsel Anda, atau dari aplikasi yang memuat aplikasi ini',
  },
  'zh-cn': {
    product: 'Orvel',
    operator: 'Tavly科技有限公司',
    law: '中华人民共和国法律',
    court: 'Tavly科技有限公司所在地的区人民法院',
    messenger: '外部通讯应用',
    cloudProvider: '云服务提供商',
    dataRegion: '中国内地',
    pushProvider: '手机系统或宿主应用的推送服务',
  },
  'zh-hk': {
    product: 'Orvel',
    operator: 'Tavly科技有限公司',
    law: '中華人民共和國法律',
    court: 'Tavly科技有限公司所在地的區人民法院',
    messenger: '外部通訊應用',
    cloudProvider: '雲端服務供應商',
    dataRegion: '中國內地',
    pushProvider: '手機系統或宿主應用的推送服務',
  },
} satisfies Record<AppLocale, object>

const addresses = {
  email: 'support@tavly.example',
  website: 'https://www.tavly.example',
  /** Where the makers of the runtime and of the services used by it publish their terms. */
  runtimeTerms: 'https://runtime.example/terms',
  mapPolicy: 'https://maps.example/privacy',
  pushPolicy: 'https://push.example/privacy',
}

const dates: Record<LegalDocument, { updated: string; effective: string }> = {
  'privacy-policy': { updated: '2022-08-15', effective: '2022-08-15' },
  'service-agreement': { updated: '2022-08-15', effective: '2022-08-15' },
}

/** What the places of a document are filled with, by their names. */
export function factsOf(document: LegalDocument, locale: AppLocale): Record<string, string> {
  const format = new Intl.DateTimeFormat(locale, { dateStyle: 'long', timeZone: 'UTC' })
  const { updated, effective } = dates[document]
  return {
    ...inWords[locale],
    ...addresses,
    updated: format.format(new Date(updated)),
    effective: format.format(new Date(effective)),
  }
}
