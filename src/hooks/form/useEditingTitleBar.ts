import { watchEffect } from 'vue'
import { t } from '@/locales'
import { usePage } from '@/platform'
import type { FormStore } from './formStore'

const editingButtons = ['CANCEL', 'SAVE']

/** The title bar of a record's page. While there are unsaved changes it says so, on a ground for white text, and offers to save them. */
export function useEditingTitleBar(
  title: string,
  form: () => FormStore | undefined,
  ground: () => string | undefined,
) {
  const { titleBar } = usePage()
  const buttons = titleBar.buttons

  watchEffect(() => {
    const isEdited = form()?.isEdited ?? false
    const background = isEdited ? ground() : undefined
    const color = background && '#ffffff'
    Object.assign(titleBar, {
      title: isEdited ? t('uniApp.worksheetForm.hasChange') : title,
      background,
      color,
      buttons: buttons.map((button) => ({
        ...button,
        color,
        hidden: !isEdited || !editingButtons.includes(button.id ?? ''),
      })),
    })
  })
}
