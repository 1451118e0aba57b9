import { ComponentModel } from './model.ts'
import type { DepartmentNode, DepartmentValue, FieldValue } from './types.ts'

/** A default member or department, as the field's settings name it. */
interface DefaultEntry {
  memberId?: string
  departmentId?: string
  staticValue?: string
}

/** Defaults with a `type`, such as the signed-in user, are calculated. */
function fixedDefaults(settings: unknown): DefaultEntry[] {
  if (!Array.isArray(settings)) return []
  return settings.flatMap(({ type, custom }) => (type ? [] : (custom ?? [])))
}

export class MemberComponentModel extends ComponentModel {
  override get defaultFormValue(): FieldValue {
    const members = fixedDefaults(this.extra.defaultValue).flatMap(({ memberId, staticValue }) =>
      memberId ? { id: memberId, nickname: staticValue } : [],
    )
    return members.length ? members : null
  }
}

export class DepartmentComponentModel extends ComponentModel {
  override get defaultFormValue(): FieldValue {
    const departments = fixedDefaults(this.extra.defaultValue).flatMap(({ departmentId, staticValue }) =>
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
