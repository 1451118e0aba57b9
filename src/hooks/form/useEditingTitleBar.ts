import { watchEffect } from 'vue'
import type { Application } from '@/api/types/applications'
import { t } from '@/locales'
import { usePage } from '@/platform'
import type { FormStore } from './formStore'

const editingButtons = ['CANCEL', 'SAVE']

/** The title bar of a record's page. While there are unsaved changes it says so, in the application's colour, and offers to save them. */
export function useEditingTitleBar(
  title: string,
  form: () => FormStore | undefined,
  app: () => Application | undefined,
) {
  const { titleBar } = usePage()
  const buttons = titleBar.buttons

  watchEffect(() => {
    const isEdited = form()?.isEdited ?? false
    const colors = isEdited ? { background: app()?.iconColor, color: '#ffffff' } : {}
    Object.assign(titleBar, {
      title: isEdited ? t('uniApp.worksheetForm.hasChange') : title,
      background: colors.background,
      color: colors.color,
      buttons: buttons.map((button) => ({
        ...button,
        color: colors.color,
        hidden: !isEdited || !editingButtons.includes(button.id ?? ''),
      })),
    })
  })
}
