import { computed, shallowRef } from 'vue'
import { computedTypes } from '@/core/defaults'
import type { ComponentModel, FieldValues } from '@/core/fields'
import { isSame } from './formValues'

/** What a form would save, and what its user could lose. */
export function createFormChanges(
  fields: readonly ComponentModel[],
  saved: Readonly<FieldValues>,
  values: Readonly<FieldValues>,
) {
  /**
   * What was sent without an answer. The server may have it: whoever takes it back has to save that, too, and whoever goes back
   * to it finds it taken by this very record.
   */
  const unanswered = shallowRef<FieldValues>({})

  /** Each field compares for itself. Hundreds of them can change one after the other. */
  const changes = fields.map(({ id, type }) => ({
    id,
    type,
    isChanged: computed(() => Object.hasOwn(unanswered.value, id) || !isSame(values[id], saved[id])),
  }))
  const changed = computed(() => changes.filter(({ isChanged }) => isChanged.value))

  return {
    unanswered,
    missAnswer(sent: FieldValues) {
      unanswered.value = { ...unanswered.value, ...sent }
    },
    changedIds: computed(() => changed.value.map(({ id }) => id)),
    /** Without what is calculated: it also changes by itself, such as with a linked record. */
    filledInIds: computed(() =>
      changed.value.flatMap(({ id, type }) => (computedTypes.includes(type) ? [] : id)),
    ),
  }
}
