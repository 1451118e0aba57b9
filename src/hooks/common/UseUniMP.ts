import { computed } from 'vue'
import { getClientConfig } from '@/config/clientConfig'
import { hostPackages, openPage, sendToHost, type Destination } from '@/platform'
import { updatePackage } from './applicationPackage'

let isOpening = false

/** The app inside a host app: the way into an application, and what both tell each other. */
export function UseUniMP() {
  /** Opens a page of an application. A host app that keeps packages gets the newest one first. */
  async function onNavTo(address: Destination) {
    const packages = hostPackages()
    if (!packages) return void openPage(address)
    // A second tap doesn't start a second download.
    if (isOpening) return
    isOpening = true
    try {
      if (await updatePackage(packages)) openPage(address)
    } finally {
      isOpening = false
    }
  }

  /** Closes the app that runs from the package when it asks for that. */
  function onUniMPEventReceive() {
    const packages = hostPackages()
    packages?.onEvent((event) => {
      if (event === 'closeUniMP') packages.close(getClientConfig('VITE_APP_ID'))
    })
  }

  /** Nobody waits for an answer. */
  function onSendHostEvent(event: string, data?: unknown) {
    sendToHost(event, data).catch(() => {})
  }

  const isMp = computed(() => getClientConfig('VITE_APP_MP') === 'YES')

  return { onNavTo, onUniMPEventReceive, onSendHostEvent, isMp }
}
