import type { FieldValues } from '../../../src/core/fields/types.ts'
import { doBizRules, type RuleResult } from '../../../src/core/rules/businessRules.ts'
import type { RecordDesk } from '../desk.ts'
import type { StoredRecord } from '../table.ts'
import { conditionContext } from './list.ts'

/** What the rules of its form say about a record, by the values that are known of it. */
export const applyFormRules = (desk: RecordDesk, { id }: StoredRecord, values: FieldValues): RuleResult =>
  doBizRules(desk.worksheet.businessRules, { ...values, id }, conditionContext(desk))
