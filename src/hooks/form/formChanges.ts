import { isEqual, uniqWith } from 'es-toolkit'
import { computed, shallowReactive, shallowRef } from 'vue'
import { computedTypes } from '@/core/defaults'
import type { ComponentModel, FieldValues } from '@/core/fields'
import { isSame } from '@/core/fields/sameness'
import type { FormSetup } from './formSetup'

/** What a form would save, and what its user could lose. */
export function createFormChanges(
  fields: readonly ComponentModel[],
  saved: Readonly<FieldValues>,
  values: Readonly<FieldValues>,
  { state, former }: Pick<FormSetup, 'state' | 'former'>,
) {
  /**
   * What the server may have, since it was sent and not refused. To take it back is a change, too. A unique value of it is taken
   * by this very record. A saved record that is loaded anew shows by itself what has arrived.
   */
  const sent = shallowRef((state === 'create' && former?.sent) || [])
  /**
   * Who gives the fields their values that can't be worked out here. Those that are left to the server aren't sent: until it has
   * done them, they stay as they were saved, or show no former link. Where the user has filled one in meanwhile, the server has to
   * be told, also if it says the same as before.
   */
  const decidedBy = shallowReactive(
    new Map<string, 'server' | 'user'>(former?.decidedIds?.map((id) => [id, 'user'])),
  )

  /** Each field compares for itself. Hundreds of them can change one after the other. */
  const changes = fields.map(({ id, type }) => ({
    id,
    type,
    isChanged: computed(
      () =>
        decidedBy.get(id) === 'user' ||
        sent.value.some((all) => Object.hasOwn(all, id)) ||
        !isSame(values[id], saved[id]),
    ),
  }))
  const changed = computed(() => changes.filter(({ isChanged }) => isChanged.value))
  const filledIn = computed(() => changed.value.filter(({ type }) => !computedTypes.includes(type)))

  return {
    sent,
    decidedBy,
    isLeft: (id: string) => decidedBy.get(id) === 'server',
    decidedIds: computed(() => [...decidedBy.keys()].filter((id) => decidedBy.get(id) === 'user')),
    /** Gives what is to be called when the server refuses it. */
    markSent(all: FieldValues) {
      const before = sent.value
      sent.value = uniqWith([...before, all], isEqual)
      return () => void (sent.value = before)
    },
    changedIds: computed(() => changed.value.map(({ id }) => id)),
    /** Without what is calculated: it also changes by itself, such as with a linked record. */
    filledInIds: computed(() => filledIn.value.map(({ id }) => id)),
    isEdited: computed(() => filledIn.value.length > 0),
  }
}
