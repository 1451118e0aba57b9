import { isPlainObject } from 'es-toolkit'
import type { Context } from 'hono'
import { Refusal } from './refusal.ts'

/** A request body, read with care: it comes from outside. */
export class Fields {
  readonly #values: Record<string, unknown>

  constructor(values: unknown) {
    this.#values = isPlainObject(values) ? values : {}
  }

  has(name: string): boolean {
    return this.#values[name] !== undefined && this.#values[name] !== null
  }

  /** Empty when the field is missing or holds something else than a text. */
  text(name: string, longest = 200): string {
    const value = this.#values[name]
    if (typeof value !== 'string') return ''
    if (value.length > longest) throw new Refusal(400, 'tooLong', { field: name })
    return value
  }

  required(name: string, longest?: number): string {
    const value = this.text(name, longest).trim()
    if (!value) throw new Refusal(400, 'fillIn', { field: name })
    return value
  }

  /** A text that ends up where only one form of it is safe or makes sense. */
  matching(name: string, form: RegExp): string {
    const value = this.required(name)
    if (!form.test(value)) throw new Refusal(400, 'invalidValue', { field: name })
    return value
  }

  /** Undefined when the caller says nothing about it. */
  flag(name: string): boolean | undefined {
    const value = this.#values[name]
    return typeof value === 'boolean' ? value : undefined
  }

  /** Anything: the caller has to check it. */
  value(name: string): unknown {
    return this.#values[name]
  }

  /** Such values by name. */
  map(name: string): Record<string, unknown> {
    const value = this.#values[name]
    return isPlainObject(value) ? value : {}
  }

  /** A list of texts; an empty text stands for an empty list. */
  texts(name: string): string[] {
    const value = this.#values[name]
    return Array.isArray(value) ? value.filter((item) => typeof item === 'string') : []
  }
}

/** Far more than anybody types. Files don't travel this way. */
const longestBody = 4_000_000

/** No body counts as an empty one. */
export async function readJson({ req }: Context): Promise<Fields> {
  const text = await req.text()
  if (text.length > longestBody) throw new Refusal(413, 'tooMuch')
  const values = text ? parseJson(text) : {}
  if (!isPlainObject(values)) throw new Refusal(400, 'unreadable')
  return new Fields(values)
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

export const readForm = async (c: Context) => new Fields(await readParts(c))

/** A form with its files. One that breaks off on its way can't be read. */
export async function readParts({ req }: Context) {
  const values = await req.parseBody().catch(() => undefined)
  if (!values) throw new Refusal(400, 'unreadable')
  return values
}
