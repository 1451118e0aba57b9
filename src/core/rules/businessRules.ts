import { matchesConditions, type ConditionContext, type FilterCondition } from '../conditions/index.ts'
import { NotHere } from '../fields/notHere.ts'
import type { Component, FieldValues } from '../fields/types.ts'

/** Changes fields of the form while its conditions hold. */
export interface BusinessRule {
  id?: string
  enable?: boolean
  conditions?: FilterCondition[] | null
  actions?: RuleAction[] | null
}

export interface RuleAction {
  type: 'HIDE' | 'READONLY' | 'REQUIRED' | 'ERROR'
  /** What ERROR says. */
  message?: string
  /** With `childComponentIds`, the action means these columns of a sub-form or reference, not the field itself. */
  componentIds?: { componentId: string; childComponentIds?: string[] | null }[]
}

/** What the rules say about a field. Whatever they leave out is the permission's to decide. */
export interface RuleEffects {
  readable?: false
  editable?: false
  required?: true
  error?: string
}

export interface RuleResult {
  fields: Record<string, RuleEffects>
  /** By the id of the sub-form or reference, then by column. */
  columns: Record<string, Record<string, RuleEffects>>
  /** Each resolves when a value is here that a condition has asked for. */
  awaited: (() => Promise<unknown>)[]
}

/** Finds out what the rules ask of the form as it is filled in now. */
export function doBizRules(
  rules: readonly BusinessRule[],
  values: FieldValues,
  context: ConditionContext,
): RuleResult {
  const result: RuleResult = { fields: {}, columns: {}, awaited: [] }
  /** A condition on a value that isn't here doesn't hold: a rule must not refuse a record for being empty where it isn't. */
  const holds = (condition: FilterCondition) => {
    try {
      return matchesConditions(values, [condition], context)
    } catch (reason) {
      if (!(reason instanceof NotHere)) throw reason
      if (reason.arrive) result.awaited.push(reason.arrive)
      return false
    }
  }
  const isFiring = ({ enable, conditions }: BusinessRule) =>
    enable &&
    conditions?.length &&
    (conditions[0]!.spliceType === 'OR' ? conditions.some(holds) : conditions.every(holds))

  for (const action of rules.filter(isFiring).flatMap((rule) => rule.actions ?? [])) {
    for (const { componentId, childComponentIds } of action.componentIds ?? []) {
      if (!childComponentIds) {
        applyAction(action, result.fields, componentId)
        continue
      }
      const columns = (result.columns[componentId] ??= {})
      for (const id of withoutSystemColumns(childComponentIds, componentId, context.components)) {
        applyAction(action, columns, id)
      }
    }
  }
  return result
}

/** What each type of action says about a field. */
const effectsOf = ({ message }: RuleAction): Record<RuleAction['type'], RuleEffects> => ({
  HIDE: { readable: false },
  READONLY: { editable: false },
  REQUIRED: { required: true },
  ERROR: { error: message },
})

function applyAction(action: RuleAction, effects: Record<string, RuleEffects>, id: string) {
  effects[id] = { ...effects[id], ...effectsOf(action)[action.type] }
}

function withoutSystemColumns(ids: string[], tableId: string, components: readonly Component[]) {
  const columns = components.find(({ id }) => id === tableId)?.referenceWorksheetComponents ?? []
  return ids.filter((id) => !columns.find((column) => column.id === id)?.systemFlag)
}

export interface FieldFlags {
  readable: boolean
  editable: boolean
  required: boolean
}

/**
 * What a user may and must do. The rules take away from the permission, they never add to it, and nobody has to fill in
 * what is hidden or locked.
 */
export function combineFlags(permission: FieldFlags, effects: RuleEffects = {}): FieldFlags {
  const readable = permission.readable && effects.readable !== false
  const editable = permission.editable && effects.editable !== false
  return { readable, editable, required: readable && editable && (effects.required ?? permission.required) }
}
