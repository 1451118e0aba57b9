import { openPage } from '@/platform'

/** The way into an application. In a browser nothing has to be installed first. */
export function UseUniMP() {
  return { onNavTo: (address: string) => void openPage(address) }
}
