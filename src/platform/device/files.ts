/** Offers data to the user as a file. */
export function saveFile(data: Blob, name: string) {
  const address = URL.createObjectURL(data)
  const link = document.createElement('a')
  link.href = address
  link.download = name
  link.click()
  URL.revokeObjectURL(address)
}

/** Opens an address of the outside world in a browser tab of its own. Anything but http(s) is refused. */
export function openOutside(address: string) {
  if (/^https?:\/\//i.test(address)) window.open(address, '_blank', 'noopener,noreferrer')
}
