import { getClientConfig } from '@/config/clientConfig'
import type { AppLocale } from '@/core/context'
import type { LegalDocument } from './legalDocuments'

const settings = {
  'privacy-policy': 'VITE_PRIVACY_POLICY',
  'service-agreement': 'VITE_SERVICE_AGREEMENT',
} as const satisfies Record<LegalDocument, string>

const languages = { 'en-us': 'EN', id: 'ID', 'zh-cn': 'CN', 'zh-hk': 'HK' } as const satisfies Record<
  AppLocale,
  string
>

/** Where the operator has published its own copy in this language; empty without one. */
export function publishedAddress(document: LegalDocument, locale: AppLocale): string {
  return getClientConfig(`${settings[document]}_${languages[locale]}_URL`)
}
