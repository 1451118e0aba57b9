import { RequestFailure } from '@/api/client/requestFailure'
import type { AppLocale } from '@/core/context'
import { t } from '@/locales'
import { sendRequest } from '@/platform'
import type { LegalDocument } from './legalDocuments'

/** The documents' files. Each is fetched when it is opened. */
const files = import.meta.glob<string>('./documents/*/*.txt', {
  query: '?url',
  import: 'default',
  eager: true,
})

export async function loadText(document: LegalDocument, locale: AppLocale): Promise<string> {
  const url = files[`./documents/${document}/${locale}.txt`]!
  const { statusCode, data } = await sendRequest({ url, dataType: 'text' })
  if (statusCode !== 200)
    throw new RequestFailure(statusCode ?? 0, { message: t('codeMessage.serviceError') })
  return data as string
}
