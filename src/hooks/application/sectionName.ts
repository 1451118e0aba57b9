import type { Section } from '@/api/types/worksheets'
import { t } from '@/locales'

/** What a section is called where one is chosen. The default one goes by the same name in every application. */
export function sectionName(section: Section | undefined): string {
  return (!section?.defaultFlag && section?.name) || t('app.defaultGroup')
}
