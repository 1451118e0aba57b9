import { t } from '@/locales'
import { showActionSheet } from '@/platform'

/** Whether the user wants to take a picture or to choose one. Undefined for neither. */
export async function askPictureSource(): Promise<'camera' | 'album' | undefined> {
  const items = [{ text: t('uniApp.shot') }, { text: t('uniApp.fromAlbum') }]
  return (['camera', 'album'] as const)[await showActionSheet({ items })]
}
