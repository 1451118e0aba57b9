export type PageQuery = Readonly<Record<string, string>>

/** The address of a page with its arguments, each encoded once. Arguments without a value are left out. */
export function pageAddress(
  path: string,
  query: Record<string, string | number | boolean | null | undefined> = {},
) {
  const fields = Object.entries(query).filter(([, value]) => value !== undefined && value !== null)
  const text = fields.map(([name, value]) => `${name}=${encodeURIComponent(value!)}`).join('&')
  return text ? `${path}?${text}` : path
}

/** Takes an address apart. The path comes without its leading slash; every argument is decoded once. */
export function readAddress(address: string): { path: string; query: PageQuery } {
  const [path = '', text = ''] = splitOnce(address, '?')
  const query: Record<string, string> = {}
  for (const field of text.split('&').filter(Boolean)) {
    const [name = '', value = ''] = splitOnce(field, '=')
    query[decode(name)] = decode(value)
  }
  return { path: path.replace(/^\/+/, ''), query }
}

function splitOnce(text: string, separator: string) {
  const at = text.indexOf(separator)
  return at < 0 ? [text] : [text.slice(0, at), text.slice(at + 1)]
}

/** A link cut short in a message may end in half an escape; it is then read as it stands. */
function decode(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
