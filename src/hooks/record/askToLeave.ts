import { t } from '@/locales'
import { showModal, usePage, watchUnsaved } from '@/platform'

/** What was typed is lost when the user leaves. True when they want to. */
export function askToLeave(): Promise<boolean> {
  return showModal({
    title: t('uniApp.tip'),
    content: t('uniApp.closeTip'),
    confirmText: t('button.close'),
    danger: true,
  })
}

/** Asks before changes are lost, whether the user leaves the page, reloads the app or closes its window. */
export function guardChanges(hasChanges: () => boolean | undefined) {
  usePage().onBack(async () => hasChanges() && !(await askToLeave()))
  watchUnsaved(hasChanges)
}
