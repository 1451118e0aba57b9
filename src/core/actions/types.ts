import type { ComponentType } from '../fields/types.ts'
import type { FilterCondition, FilterValue } from '../conditions/types.ts'

/** What a worksheet offers to do with one of its records. */
export interface WorksheetAction {
  id: string
  name: string
  icon: string
  color: string
  /** CONDITION: the record decides whether it can be run. */
  showType: 'ALWAYS' | 'CONDITION'
  showFilters?: ActionCondition[] | null
  /** CONFIRM asks first, INPUT lets the user fill in fields; everything else runs at once. */
  clickType?: string
  writeComponents?: ActionWriteRule[] | null
  /** Fields that link to records. They decide which record is filled in: see `findTarget`. */
  relationComponentId?: string | null
  writeRelationComponentId?: string | null
  /** The process that it starts, if it does. */
  processDefine?: { status: string } | null
}

export type ActionCondition = FilterCondition & { componentType?: ComponentType }

/** A field that the user is shown, may fill in or has to, and the value that it begins with. */
export interface ActionWriteRule {
  componentId: string
  type: 'READABLE' | 'REWRITE' | 'REQUIRED'
  value?: FilterValue | null
}

/** A process that isn't published can't be started. */
export const isProcessOff = ({ processDefine }: Pick<WorksheetAction, 'processDefine'>) =>
  Boolean(processDefine) && processDefine?.status !== 'PUBLISHED'
