import { isEqual, uniqWith } from 'es-toolkit'
import { computed, shallowReactive, shallowRef } from 'vue'
import { computedTypes } from '@/core/defaults'
import type { ComponentModel, FieldValues } from '@/core/fields'
import { isSame } from '@/core/fields/sameness'

/** What a form would save, and what its user could lose. `sentBefore` is what the form has sent before it was built anew. */
export function createFormChanges(
  fields: readonly ComponentModel[],
  saved: Readonly<FieldValues>,
  values: Readonly<FieldValues>,
  sentBefore: readonly FieldValues[] = [],
) {
  /**
   * What the server may have, since it was sent and not refused. To take it back is a change, too. A unique value of it is taken
   * by this very record.
   */
  const sent = shallowRef(sentBefore)
  /**
   * What can't be worked out here and isn't sent. Until the server does it, the field stays as it was saved, or shows no former
   * link. False where the user has filled it in meanwhile: the server has to be told, also if it says the same as before.
   */
  const left = shallowReactive(new Map<string, boolean>())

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

  return {
    sent,
    left,
    isLeft: (id: string) => left.get(id) === true,
    /** Gives what is to be called when the server refuses it. */
    markSent(all: FieldValues) {
      const before = sent.value
      sent.value = uniqWith([...before, all], isEqual)
      return () => void (sent.value = before)
    },
    changedIds: computed(() => changed.value.map(({ id }) => id)),
    /** Without what is calculated: it also changes by itself, such as with a linked record. */
    filledInIds: computed(() =>
      changed.value.flatMap(({ id, type }) => (computedTypes.includes(type) ? [] : id)),
    ),
  }
}
