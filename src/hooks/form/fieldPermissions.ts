import type { ComponentPermission, Worksheet } from '@/api/types/worksheets'
import type { ComponentModel } from '@/core/fields'
import type { FieldFlags } from '@/core/rules'
import type { FormSetup } from './formSetup'
import { hiddenInView } from '../worksheet/views'

export interface PermissionSetting {
  state: 'create' | 'edit'
  /** The record can be looked at only. */
  isLocked?: boolean
  /** The view through which the record was reached. What it hides stays hidden. */
  viewId?: string
  /** The user's role in the application. */
  role?: string
  /** The only fields to show, where a table shows some of a row's fields or an action asks for some. Empty for all. */
  shownIds?: readonly string[]
}

/** Visitors aren't told of all fields, and a row that was opened by itself may read the record around it. */
export const isPartial = ({ access, state, main, worksheet }: FormSetup) =>
  !access.isMember || (state === 'edit' && !main && worksheet.subWorksheetFlag === true)

/** For fields that a form doesn't have. */
export const noPermission: FieldFlags = { readable: false, editable: false, required: false }

/** What the user may do with each field of a form. Whatever a rule says later can only take away from it. */
export function getFieldPermissions(
  fields: readonly ComponentModel[],
  { views, worksheetPermission }: Pick<Worksheet, 'views' | 'worksheetPermission'>,
  setting: PermissionSetting,
): Map<string, FieldFlags> {
  const { state, isLocked, viewId, shownIds } = setting
  const view = viewId ? views?.find(({ id }) => id === viewId) : undefined
  const hidden = new Set(view && hiddenInView(view))
  const limitsById = findLimits(worksheetPermission, setting)

  return new Map(
    fields.map((field) => {
      const { id, systemFlag, createReadable, required } = field
      const limit = limitsById.get(id)
      const isOutOfPlace =
        systemFlag ||
        hidden.has(id) ||
        (state === 'create' && createReadable) ||
        (shownIds?.length && !shownIds.includes(id))
      const readable = field.readable && !isOutOfPlace && limit?.readFlag !== false
      const editable = !isLocked && field.editable && mayWrite(limit, state)
      return [id, { readable, editable, required }]
    }),
  )
}

/** What the user's role takes away, by field. */
export function findLimits(
  permission: Worksheet['worksheetPermission'],
  { role, state }: PermissionSetting,
): Map<string, ComponentPermission> {
  const limits = isLimited(role, state) ? (permission?.componentPermissions ?? []) : []
  return new Map(limits.map((limit) => [limit.componentId, limit]))
}

/** Creating is limited for custom roles only, editing for everybody below an administrator. */
function isLimited(role: string | undefined, state: 'create' | 'edit') {
  if (state === 'create') return role === 'CUSTOM'
  return Boolean(role) && role !== 'ADMIN' && role !== 'OWNER'
}

export function mayWrite(limit: ComponentPermission | undefined, state: 'create' | 'edit') {
  return !limit || (state === 'create' ? limit.createFlag : limit.editFlag)
}
