import { charsetOf, charsetSample } from '@/core/charset'
import { showModal } from '../dialogs/dialogs'

/** Offers data to the user as a file. False when they decline it. */
export async function saveFile(data: Blob, name: string): Promise<boolean> {
  if (isOnHomeScreen()) return shareFile(new File([data], name, { type: data.type }))
  const link = document.createElement('a')
  link.href = shortLivedAddress(data)
  link.download = name
  link.click()
  return true
}

/** An iPhone shows a file in place of an app that was opened from there, and nothing leads back. */
function isOnHomeScreen() {
  const { standalone } = navigator as { standalone?: boolean }
  return standalone === true && 'share' in navigator
}

/** The phone's own sheet saves a file, opens it or sends it on. */
async function shareFile(file: File): Promise<boolean> {
  try {
    await navigator.share({ files: [file] })
    return true
  } catch (error) {
    // It opens only just after a touch, and a file may have been on its way for longer.
    if ((error as DOMException).name !== 'NotAllowedError') return false
    return (await showModal({ content: file.name })) && shareFile(file)
  }
}

/** What browsers show by themselves, and what runs no programs. The name decides, not what a file says of itself. */
const shownTypes: Record<string, string> = {
  pdf: 'application/pdf',
  txt: 'text/plain',
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  gif: 'image/gif',
  bmp: 'image/bmp',
  webp: 'image/webp',
  mp3: 'audio/mpeg',
  wav: 'audio/wav',
  mp4: 'video/mp4',
}

/** Opens a file beside the app. One that browsers can't show is handed to the phone, which knows who can. */
export async function openFile(data: Blob, name: string) {
  let type = shownTypes[name.split('.').at(-1)!.toLowerCase()]
  if (type === 'text/plain') {
    const start = await data.slice(0, charsetSample).arrayBuffer()
    type += `;charset=${charsetOf(new Uint8Array(start))}`
  }
  const file = type ? new Blob([data], { type }) : data
  if (type && !isOnHomeScreen()) window.open(shortLivedAddress(file), '_blank', 'noopener')
  else void saveFile(file, name)
}

/** Long enough for the browser to take the data over. */
function shortLivedAddress(data: Blob): string {
  const address = URL.createObjectURL(data)
  setTimeout(() => URL.revokeObjectURL(address), 60_000)
  return address
}

/** Opens an address of the outside world in a browser tab of its own. Anything but http(s) is refused. */
export function openOutside(address: string) {
  if (/^https?:\/\//i.test(address)) window.open(address, '_blank', 'noopener,noreferrer')
}
