import { latePart } from '@/utils/latePart'

/**
 * What files are looked at with, full-screen. A viewer is open for as long as it is in the template; `close` says that
 * the user is done, by its button, a tap or the phone's Back. Their code is fetched when the first one opens.
 */
export const PictureViewer = latePart(() => import('./PictureViewer.vue'))
export const FileViewer = latePart(() => import('./FileViewer.vue'))
