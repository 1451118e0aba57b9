import { t } from '@/locales'
import type { ModalOptions } from '@/platform'

/** What was typed is lost when the user goes on. */
export const unsavedQuestion = (): ModalOptions => ({
  title: t('uniApp.tip'),
  content: t('uniApp.closeTip'),
  confirmText: t('button.close'),
  danger: true,
  endsWithPage: true,
})
