import { shallowRef } from 'vue'
import type { Messages } from './messages'
import type { TextKey } from './textKeys'

/** The table of the app's language. */
export const messages = shallowRef<Messages>({})

type Places = Record<string, unknown> | readonly unknown[]

/**
 * The text of a key in the app's language, its places filled by name or from a list. Places without a value stay
 * empty. Texts in templates follow a change of language.
 */
export const t: (key: TextKey, values?: Places) => string = translate

/** The text of a key that comes with data. An unknown key gives itself. */
export function translate(key: string, values: Places = {}): string {
  const text = findText(key)
  return text === undefined ? key : fillPlaces(text, values as Record<string, unknown>)
}

/** Some names have dots in them. */
function findText(key: string): string | undefined {
  const byName = (found: Messages | undefined, name: string) => found?.[name] as Messages | undefined
  const text: unknown = messages.value[key] ?? key.split('.').reduce(byName, messages.value)
  return typeof text === 'string' ? text : undefined
}

/** `{name}` takes a value as it is, `@:{name}` the text that the value is the key of. */
function fillPlaces(text: string, values: Record<string, unknown>): string {
  return text.replace(/(@:)?\{ *(\w+) *\}/g, (_, isKey: string | undefined, name: string) => {
    const value = String(values[name] ?? '')
    return isKey ? translate(value) : value
  })
}
