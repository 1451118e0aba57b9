import { computed } from 'vue'
import { getClientConfig } from '@/config/clientConfig'
import {
  hostPackages,
  markPlace,
  openPage,
  sendToHost,
  type Destination,
  type PackageService,
} from '@/platform'
import { oneAtATime } from '@/utils/oneAtATime'
import { updatePackage } from './applicationPackage'

/** A second tap doesn't start a second download. */
const openNewest = oneAtATime(async (packages: PackageService, address: Destination) => {
  const isHere = markPlace()
  if ((await updatePackage(packages)) && isHere()) openPage(address)
})

/** The app inside a host app: the way into an application, and what both tell each other. */
export function UseUniMP() {
  /** Opens a page of an application. A host app that keeps packages gets the newest one first. */
  async function onNavTo(address: Destination) {
    const packages = hostPackages()
    if (packages) await openNewest(packages, address)
    else openPage(address)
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
