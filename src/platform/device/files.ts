/** Offers data to the user as a file. */
export function saveFile(data: Blob, name: string) {
  const link = document.createElement('a')
  link.href = shortLivedAddress(data)
  link.download = name
  link.click()
}

/** What browsers show by themselves, and what runs no programs. The name decides, not what a file says of itself. */
const shownTypes: Record<string, string> = {
  pdf: 'application/pdf',
  txt: 'text/plain;charset=utf-8',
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
export function openFile(data: Blob, name: string) {
  const type = shownTypes[name.split('.').at(-1)!.toLowerCase()]
  if (type) window.open(shortLivedAddress(new Blob([data], { type })), '_blank', 'noopener')
  else saveFile(data, name)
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
