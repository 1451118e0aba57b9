import { mapValues } from 'es-toolkit'
import type { ComponentPermission, WorksheetPermission } from '../../src/api/types/worksheets.ts'
import type { Component } from '../../src/core/fields/types.ts'
import type { StoredWorksheet } from './stored.ts'

/** What a role takes away from its members in one worksheet. Whatever it doesn't mention is theirs. */
export interface WorksheetRights {
  /** False: for them, the worksheet doesn't exist. */
  see?: false
  create?: false
  edit?: 'OWN' | 'NONE'
  delete?: 'OWN' | 'NONE'
  fields?: Record<string, FieldRights>
}

export interface FieldRights {
  read?: false
  create?: false
  edit?: false
}

export const readOnly = { create: false, edit: 'NONE', delete: 'NONE' } as const

/** No rights at all. Nothing that is laid over them gives any back. */
export const outOfReach: WorksheetRights = { see: false, ...readOnly }

/** By worksheet, what a task or a link lets somebody do there. */
export type Reach = ReadonlyMap<string, WorksheetRights>

/** By worksheet; null for one that the role doesn't see at all. "*" stands for those that it doesn't name, also later ones. */
export type RoleRights = Record<string, WorksheetRights | null>

export function limitsOf(role: RoleRights, worksheetId: string): WorksheetRights {
  const limits = role[worksheetId] === undefined ? role['*'] : role[worksheetId]
  return limits === null ? outOfReach : (limits ?? {})
}

export const mayReadField = (rights: WorksheetRights, id = '') =>
  rights.see !== false && rights.fields?.[id]?.read !== false

/** A code shows another field of its record, so it takes the right to read that field, too. */
export const mayReadValue = (rights: WorksheetRights, { id, type, referenceComponentId }: Component) =>
  mayReadField(rights, id) && (type !== 'DATA_BARCODE' || mayReadField(rights, referenceComponentId))

/** These rights, with leave to read what else is shown, but not to change it. */
export function withSight(rights: WorksheetRights, shown: WorksheetRights): WorksheetRights {
  if (rights.see === false) return shown.see === false ? rights : { ...shown, ...readOnly }
  const fields = mapValues(rights.fields ?? {}, (limits, id): FieldRights =>
    limits.read === false && mayReadField(shown, id) ? { create: false, edit: false } : limits,
  )
  return { ...rights, fields }
}

/** What is left to read when all of these hold. */
export function readByAll(all: readonly WorksheetRights[]): WorksheetRights {
  if (all.some(({ see }) => see === false)) return outOfReach
  const limits = all.flatMap(({ fields = {} }) => Object.entries(fields))
  const withheld = limits.filter(([, { read }]) => read === false).map(([id]) => id)
  return { ...readOnly, fields: Object.fromEntries(withheld.map((id) => [id, { read: false as const }])) }
}

/** Nobody writes into what they can't read. */
export const mayWriteField = (rights: WorksheetRights, id: string, occasion: 'create' | 'edit') =>
  mayReadField(rights, id) && rights.fields?.[id]?.[occasion] !== false

export function mayTouch(
  scope: 'OWN' | 'NONE' | undefined,
  userId: string,
  { ownerBy }: { ownerBy: string },
): boolean {
  return scope === undefined || (scope === 'OWN' && ownerBy === userId)
}

/** The rights in the form that the client reads. `behind` gives those in the worksheet that a field leads to. */
export function describeRights(
  { components }: StoredWorksheet,
  rights: WorksheetRights,
  behind: (field: Component) => ComponentPermission['referenceWorksheetPermission'],
): WorksheetPermission {
  const isReadOnly = rights.edit === 'NONE'
  const componentPermissions = components.flatMap((field): ComponentPermission[] => {
    const { id = '' } = field
    const linked = behind(field)
    const hasLimits = rights.fields?.[id] || isReadOnly || linked?.componentPermissions?.length
    if (!hasLimits && linked?.createFlag !== false) return []
    return [
      {
        componentId: id,
        readFlag: mayReadField(rights, id),
        createFlag: mayWriteField(rights, id, 'create'),
        editFlag: !isReadOnly && mayWriteField(rights, id, 'edit'),
        ...(linked && { referenceWorksheetPermission: linked }),
      },
    ]
  })
  return { createFlag: rights.create !== false, readLogFlag: true, shareFlag: true, componentPermissions }
}
