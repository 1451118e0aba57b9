import type { Department } from '@/api/types/organizations'

/** The departments from the root down to one, both included; none when it isn't in the tree. */
export function pathTo(id: string, root: Department): Department[] {
  if (root.id === id) return [root]
  for (const child of root.children) {
    const path = pathTo(id, child)
    if (path.length) return [root, ...path]
  }
  return []
}

export interface FoundDepartment {
  department: Department
  /** The names of those above it, without the root. */
  above: string[]
}

/** Every department below the root, each before its own. */
export function listDepartments({ children }: Department, above: string[] = []): FoundDepartment[] {
  return children.flatMap((department) => [
    { department, above },
    ...listDepartments(department, [...above, department.name]),
  ])
}
