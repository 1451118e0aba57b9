/** Browsers and Node.js both have this class, but `core` is compiled without the types of either. */
declare const TextDecoder: new (
  charset: string,
  options: { fatal: true },
) => { decode(bytes: Uint8Array, options: { stream: true }): string }

/** Many texts from China are in GBK, and old European ones in neither. */
const charsets = ['utf-8', 'gb18030', 'windows-1252']

/** How much of a text is looked at. */
export const charsetSample = 1_000_000

/** How a text file was written, as far as its beginning tells. */
export function charsetOf(start: Uint8Array): string {
  const found = charsets.find((charset) => {
    try {
      // The beginning may end within a character.
      new TextDecoder(charset, { fatal: true }).decode(start, { stream: true })
      return true
    } catch {
      return false
    }
  })
  return found ?? 'utf-8'
}
