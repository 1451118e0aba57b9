import { filterTypes, type FilterCondition } from './types.ts'

/** Reads a list of conditions as it travels in a query. Undefined when the text is no such list. */
export function parseConditions(text: string | null | undefined): FilterCondition[] | undefined {
  if (!text) return []
  try {
    const conditions: unknown = JSON.parse(text)
    return Array.isArray(conditions) && conditions.every(isCondition) ? conditions : undefined
  } catch {
    return undefined
  }
}

function isCondition(value: unknown): value is FilterCondition {
  const { componentId, filterType, value: operand } = Object(value) as Partial<FilterCondition>
  return (
    typeof componentId === 'string' && filterTypes.includes(filterType!) && (!operand || isOperand(operand))
  )
}

/** Operands may hold further operands: the bounds of a range. */
function isOperand(operand: unknown): boolean {
  if (typeof operand !== 'object' || operand === null) return false
  if ('text' in operand) return true
  const { value, multiple, custom } = operand as Record<string, unknown>
  return [value, multiple].every(isOperandList) && (!custom || typeof custom === 'string')
}

const isOperandList = (list: unknown) => !list || (Array.isArray(list) && list.every(isOperand))
