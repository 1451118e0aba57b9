import type { WorksheetSwitchConfig } from '../../src/api/types/worksheets.ts'
import type { Component } from '../../src/core/fields/types.ts'
import type { BusinessRule } from '../../src/core/rules/businessRules.ts'
import type { Database } from '../base/database.ts'

export interface StoredWorksheet {
  id: string
  applicationId: string
  /** Null for a worksheet that holds the rows of a sub-form. */
  sectionId: string | null
  /** Its place in the section. */
  position: number
  name: string
  icon: string
  hide: boolean
  /** By itself or with its section. */
  isHidden: boolean
  /** As their designer made them; what they refer to is found in the other worksheets. */
  components: Component[]
  businessRules: BusinessRule[]
  switches: WorksheetSwitchConfig[]
}

type Row = Omit<StoredWorksheet, 'hide' | 'isHidden' | 'components' | 'businessRules' | 'switches'> &
  Record<'components' | 'businessRules' | 'switches', string> & { hide: number; hideFlag: number | null }

export function readWorksheet(db: Database, id: string): StoredWorksheet | undefined {
  const row = db.get<Row>(
    `SELECT worksheets.*, hideFlag FROM worksheets LEFT JOIN sections ON sections.id = sectionId
     WHERE worksheets.id = ?`,
    [id],
  )
  return row && toWorksheet(row)
}

function toWorksheet({ hide, hideFlag, components, businessRules, switches, ...row }: Row): StoredWorksheet {
  return {
    ...row,
    hide: Boolean(hide),
    isHidden: Boolean(hide || hideFlag),
    components: JSON.parse(components),
    businessRules: JSON.parse(businessRules),
    switches: JSON.parse(switches),
  }
}
