import { defineAsyncComponent, type AsyncComponentLoader, type Component } from 'vue'
import { t } from '@/locales'
import { OutdatedApp, showModal, startNewerApp, toast } from '@/platform'
import { unsavedQuestion } from './unsavedQuestion'

const pause = 2000

/**
 * A part of the app that comes when it is needed. Where the connection breaks, it is asked for until it arrives; the user is
 * told when that takes more than a moment. Where the app was updated meanwhile, only a new start brings it.
 */
export async function fetchPart<Part>(load: () => Promise<Part>): Promise<Part> {
  for (let tries = 1; ; tries++) {
    try {
      return await load()
    } catch (error) {
      if (error instanceof OutdatedApp) {
        await startNewerApp(() => showModal(unsavedQuestion()))
        toast(t('codeMessage.serviceError'))
        throw error
      }
      if (tries === 2) toast(t('codeMessage.serviceError'))
      await new Promise((goOn) => setTimeout(goOn, pause))
    }
  }
}

/** A component whose script is fetched when it is first shown. */
export const latePart = <Part extends Component>(
  load: AsyncComponentLoader<Part>,
  loadingComponent?: Component,
) => defineAsyncComponent({ loader: () => fetchPart(load), loadingComponent, delay: 0 })
