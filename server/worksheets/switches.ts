import type { Catalogue } from './catalogue.ts'
import type { StoredWorksheet } from './stored.ts'

/** Functions of a worksheet are there for everybody, for administrators only, or for nobody. The last word counts. */
export function isSwitchedOn(event: string, worksheet: StoredWorksheet, catalogue: Catalogue): boolean {
  const config = worksheet.switches.findLast((entry) => entry.event === event)
  return !config || (config.enable && (config.scope === 'ALL' || catalogue.isAdministrator(worksheet)))
}
