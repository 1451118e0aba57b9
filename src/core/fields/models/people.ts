import { ComponentModel } from './model.ts'
import type { CommonSettings } from '../settings.ts'
import type { ComponentType, DepartmentNode, DepartmentValue, FieldValue } from '../types.ts'

/** Fields that name the organization's people. Whoever comes by a link chooses none, and learns no more than they must. */
export const peopleTypes: readonly ComponentType[] = ['MEMBER', 'DEPARTMENT']

/** Defaults with a `type`, such as the signed-in user, are calculated. */
function fixedDefaults({ defaultValue }: CommonSettings) {
  if (!Array.isArray(defaultValue)) return []
  return defaultValue.flatMap(({ type, custom }) => (type ? [] : (custom ?? [])))
}

export class MemberComponentModel extends ComponentModel<'MEMBER'> {
  override get defaultFormValue(): FieldValue {
    const members = fixedDefaults(this.extra).flatMap(({ memberId, staticValue }) =>
      memberId ? { id: memberId, nickname: staticValue } : [],
    )
    return members.length ? members : null
  }
}

export class DepartmentComponentModel extends ComponentModel<'DEPARTMENT'> {
  override get defaultFormValue(): FieldValue {
    const departments = fixedDefaults(this.extra).flatMap(({ departmentId, staticValue }) =>
      departmentId ? { id: departmentId, name: staticValue } : [],
    )
    return departments.length ? departments : null
  }
}

/** The first department of that name, from the top of the tree down each branch. */
export function textToDepartment(name: string, root?: DepartmentNode | null): DepartmentValue | undefined {
  if (!name || !root) return undefined
  if (root.name === name) return { id: root.id, name }
  for (const child of root.children ?? []) {
    const found = textToDepartment(name, child)
    if (found) return found
  }
  return undefined
}
