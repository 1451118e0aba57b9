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
   * What can't be worked out here and isn't sent. Until the server does it, the field stays as it was saved, or shows no former
   * link. False where the user has filled it in meanwhile: the server has to be told, also if it says the same as before.
   */
  const left = shallowReactive(new Map<string, boolean>(former?.decidedIds?.map((id) => [id, false])))

  /** Each field compares for itself. Hundreds of them can change one after the other. */
  const changes = fields.map(({ id, type }) => ({
    id,
    type,
    isChanged: computed(
      () =>
        left.get(id) === false ||
        sent.value.some((all) => Object.hasOwn(all, id)) ||
        !isSame(values[id], saved[id]),
    ),
  }))
  const changed = computed(() => changes.filter(({ isChanged }) => isChanged.value))
  const filledIn = computed(() => changed.value.filter(({ type }) => !computedTypes.includes(type)))

  return {
    sent,
    left,
    isLeft: (id: string) => left.get(id) === true,
    decidedIds: computed(() => [...left.keys()].filter((id) => !left.get(id))),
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
