import { getClientConfig } from '@/config/clientConfig'
import type { AppLocale } from '@/core/context'
import { languages } from '@/core/languages'
import type { LegalDocument } from './legalDocuments'

const settings = {
  'privacy-policy': 'VITE_PRIVACY_POLICY',
  'service-agreement': 'VITE_SERVICE_AGREEMENT',
} as const satisfies Record<LegalDocument, string>

/** Where the operator has published its own copy in this language; empty without one. */
export function publishedAddress(document: LegalDocument, locale: AppLocale): string {
  return getClientConfig(`${settings[document]}_${languages[locale].settingKey}_URL`)
}
