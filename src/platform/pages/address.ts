import type { ArgumentsOf, FreePath, PagePath } from './contract'

/** The arguments of a page as its address holds them. */
export type PageQuery = Readonly<Record<string, string>>

declare const page: unique symbol

/** An address that leads to a known page with the arguments that it takes. */
export type PageAddress<Path extends PagePath = PagePath> = string & { readonly [page]: Path }

/** What can be written where a page is to be opened: its address, or its path if that is enough. */
export type Destination<Path extends PagePath = PagePath> = PageAddress<Path> | (Path & FreePath)

/** Numbers and flags become text. What has no value is left out. */
type Given<Arguments> = {
  [Name in keyof Arguments]:
    Arguments[Name] | (string extends Arguments[Name] ? number | boolean : never) | null
}

/** The address of a page with its arguments, each encoded once. */
export function pageAddress<Path extends PagePath>(
  path: Path,
  ...[query]: Path extends FreePath ? [Given<ArgumentsOf<Path>>?] : [Given<ArgumentsOf<Path>>]
): PageAddress<Path> {
  return writeAddress(path, query) as PageAddress<Path>
}

function writeAddress(path: string, query: object = {}): string {
  const fields = Object.entries(query).filter(([, value]) => value !== undefined && value !== null)
  const text = fields.map(([name, value]) => `${name}=${encodeURIComponent(value)}`).join('&')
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
