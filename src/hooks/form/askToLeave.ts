import { t } from '@/locales'
import { showModal } from '@/platform'

/** What was typed is lost when the user leaves. True when they want to. */
export function askToLeave(): Promise<boolean> {
  return showModal({
    title: t('uniApp.tip'),
    content: t('uniApp.closeTip'),
    confirmText: t('button.close'),
    danger: true,
  })
}
