import type { FilterCondition } from '../conditions/types.ts'
import type {
  AreaValue,
  Component,
  DepartmentNode,
  DepartmentValue,
  LinkedRecord,
  MemberValue,
} from '../fields/types.ts'

export interface SignedInUser extends MemberValue {
  departments?: DepartmentValue[]
}

/** What default values ask of the platform. The form and the server each answer in their own way. */
export interface DefaultValueSource {
  /** Null for a visitor. */
  currentUser: SignedInUser | null
  /** Undefined where they are kept back from the user. */
  findRecords(
    worksheetId: string,
    conditions: FilterCondition[],
    size: number,
  ): Promise<LinkedRecord[] | undefined>
  /** The fields of another worksheet. */
  findComponents(worksheetId: string): Promise<Component[]>
  findDepartments(memberId: string): Promise<DepartmentValue[]>
  getDepartmentTree(): Promise<DepartmentNode | null>
  /** The region that an address lies in; null when that is unknown. */
  findArea(address: string): Promise<AreaValue | null>
}
