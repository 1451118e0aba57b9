/** The bytes and the content type of a base64 data address. */
export function dataUrlToBlob(address: string): Blob {
  const type = address.slice(address.indexOf(':') + 1, address.indexOf(';'))
  const bytes = Uint8Array.from(atob(address.slice(address.indexOf(',') + 1)), (character) =>
    character.charCodeAt(0),
  )
  return new Blob([bytes], { type })
}
