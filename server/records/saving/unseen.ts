import { isEqual, memoize, uniq } from 'es-toolkit'
import { withSystemFields, type RecordView } from '../../../src/core/defaults/calculation.ts'
import type { DynamicSetting } from '../../../src/core/defaults/dynamicDefault.ts'
import { createRecalculationOrder } from '../../../src/core/defaults/order.ts'
import { readsUnseen } from '../../../src/core/defaults/unseen.ts'
import { WorksheetModel, type Component } from '../../../src/core/fields/index.ts'
import { mayReadField } from '../../worksheets/rights.ts'
import type { StoredWorksheet } from '../../worksheets/stored.ts'
import type { RecordDesk } from '../desk.ts'
import type { Draft } from './draft.ts'
import { neverSent } from './submitted.ts'

const idOf = ({ id = '' }: Component) => id

/**
 * A form fills in anew what follows from a change, such as the address of another customer. Where that reads what is kept back
 * from the form's user, it is left to the platform.
 */
export function followUnseen({ catalogue, context }: RecordDesk, draft: Draft): void {
  // Nothing in a new record is other than before, nor in its rows.
  if (!draft.before) return
  const orderOf = memoize(({ components }: StoredWorksheet) => createRecalculationOrder(components))
  /** As the user sees the worksheet, and as it is. */
  const registriesOf = memoize((worksheet: StoredWorksheet) =>
    [catalogue, catalogue.withoutLimits()].map((own) => {
      const { registry } = new WorksheetModel({ components: own.shownFieldsOf(worksheet) }, context)
      return withSystemFields({ registry, context })
    }),
  )
  /** Looked up where the user finds nothing. */
  const isLookedUpUnseen = ({ defaultValue }: Component) => {
    if (defaultValue?.type !== 'DYNAMIC') return false
    const { targetWorksheetId, targetComponentId }: Partial<DynamicSetting> = defaultValue.dynamic ?? {}
    const target = catalogue.find(targetWorksheetId)
    if (!target) return false
    return !catalogue.opens(target.id) || !mayReadField(catalogue.rightsIn(target), targetComponentId)
  }
  follow(draft)

  function follow({ worksheet, record, before, defaulted, subForms }: Draft, around: RecordView[] = []) {
    const views = registriesOf(worksheet).map((registry, index): RecordView => ({
      registry,
      form: { get: (id) => (id === 'id' ? record.id : null) },
      mainRecord: around[index],
    }))
    for (const row of subForms.flatMap(({ rows }) => rows)) follow(row, views)

    const isSame = ({ id = '' }: Component) => isEqual(before?.fields[id], record.fields[id])
    const changed = before ? worksheet.components.filter((field) => !isSame(field)) : []
    if (!changed.length) return
    const order = orderOf(worksheet)
    const left = order.after(changed.map(idOf)).filter((field) => {
      const [isUnseen, isLost] = views.map((view) => readsUnseen(view.registry.get(idOf(field))!, view))
      return (isUnseen && !isLost) || isLookedUpUnseen(field)
    })
    const following = uniq([...left, ...order.after(left.map(idOf))]).filter(
      (field) => isSame(field) && field.type !== 'SUBFORM' && !neverSent.includes(field.type),
    )
    defaulted.push(...following.map(idOf))
  }
}
