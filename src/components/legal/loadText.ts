/*
 * Picks the lazy loader for one document in one language by its path, runs it through fetchPart
 * and returns the raw text.
 */
import type { AppLocale } from '@/core/context'
import { fetchPart } from '@/utils/latePart'
import type { LegalDocument } from './legalDocuments'

/** Each document comes when it is opened. */
const texts = import.meta.glob<{ default: string }>('./documents/*/*.txt', { query: '?raw' })

export async function loadText(document: LegalDocument, locale: AppLocale): Promise<string> {
  return (await fetchPart(texts[`./documents/${document}/${locale}.txt`]!)).default
}
