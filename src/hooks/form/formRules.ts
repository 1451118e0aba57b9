import { computed, shallowRef } from 'vue'
import { readValues, type DefaultValueSource, type RecordView } from '@/core/defaults'
import type { ComponentModel, DepartmentNode } from '@/core/fields'
import { NotHere } from '@/core/fields/notHere'
import { doBizRules, type BusinessRule, type RuleResult } from '@/core/rules'
import { coreContext } from '@/locales'

/** What the worksheet's rules say about the values that a form holds right now. Reading them tells what isn't here. */
export function createFormRules(
  rules: readonly BusinessRule[],
  components: readonly ComponentModel[],
  record: RecordView,
  source: DefaultValueSource,
) {
  /** Only rules about branches of the organization need them. */
  const departments = shallowRef<DepartmentNode | null>(null)
  if (rules.some(asksForBranches)) {
    source.getDepartmentTree().then(
      (tree) => (departments.value = tree),
      () => {},
    )
  }

  return computed(() => {
    const context = { ...coreContext, components, currentUser: source.currentUser }
    const awaited: RuleResult['awaited'] = []
    // What a rule locks or hides must not be open until the last of many links has come.
    const get = (id: string) => {
      const value = record.form.get(id)
      if (!(value instanceof NotHere && value.arrive && value.soFar)) return value
      awaited.push(value.arrive)
      return value.soFar
    }
    const values = readValues({ ...record, form: { get } })
    const result = doBizRules(rules, values, { ...context, departments: departments.value })
    return { ...result, awaited: [...result.awaited, ...awaited] }
  })
}

function asksForBranches({ conditions }: BusinessRule) {
  return conditions?.some(({ filterType }) => /BELONG|CHILDREN/.test(filterType))
}
