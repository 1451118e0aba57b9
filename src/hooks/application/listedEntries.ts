import type { Section, SectionItem } from '@/api/types/worksheets'

/** The worksheets and custom pages of a section that its user sees: hidden ones are for administrators. */
export function listedEntries({ worksheets }: Section, isAdmin: boolean): SectionItem[] {
  return worksheets.filter(({ hide }) => isAdmin || !hide)
}
