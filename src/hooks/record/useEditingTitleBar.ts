import { computed, watchEffect } from 'vue'
import { t } from '@/locales'
import { usePage, type ButtonAction } from '@/platform'
import type { FormStore } from '../form/formStore'

/**
 * The title bar of a record's page. While there are unsaved changes it says so, on a ground for white text, and offers to
 * save them. Gives the looks of its buttons: those for editing, and the others that give way to them.
 */
export function useEditingTitleBar(
  title: () => string,
  form: () => FormStore | undefined,
  ground: () => string | undefined,
) {
  const { titleBar } = usePage()
  const isEdited = computed(() => form()?.isEdited ?? false)

  watchEffect(() => {
    const background = isEdited.value ? ground() : undefined
    Object.assign(titleBar, {
      title: isEdited.value ? t('uniApp.worksheetForm.hasChange') : title(),
      background,
      color: background && '#ffffff',
    })
  })

  return {
    whileEdited: (tap: () => unknown): ButtonAction => ({
      tap,
      look: () => ({ hidden: !isEdited.value, color: ground() && '#ffffff' }),
    }),
    otherwise: (tap: () => unknown, isOffered: () => boolean): ButtonAction => ({
      tap,
      look: () => ({ hidden: isEdited.value || !isOffered() }),
    }),
  }
}
