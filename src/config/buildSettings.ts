import { pickBy } from 'es-toolkit'
import { defaults } from './defaults.ts'
import { readServer } from './serverAddress.ts'

export type ClientConfig = typeof defaults

const servers = [
  'VITE_ENDPOINT_DEFAULT',
  'VITE_ENDPOINT_AUTH',
  'VITE_MAIN_API_ENDPOINT',
  'VITE_MAP_URL',
  'VITE_CAPTCHA_WEB_ORIGIN',
  'VITE_CUSTOM_FORM_SITE',
  'VITE_ACCOUNT_PORTAL_URL',
  'VITE_VERSION_HOST',
] as const satisfies (keyof ClientConfig)[]

/** What the app is built with. The build itself reads it, too, and ends where an address is none. */
export function readSettings(given: Record<string, unknown>): ClientConfig {
  const settings = { ...defaults, ...(pickBy(given, (value) => value !== '') as Partial<ClientConfig>) }
  for (const name of servers) if (settings[name]) settings[name] = readServer(settings[name])
  settings.VITE_ENDPOINT_AUTH ||= settings.VITE_ENDPOINT_DEFAULT
  readChoices(settings.VITE_SERVERS)
  return settings
}

/** The sites to choose from: "Name=https://address", separated by commas. */
export function readChoices(list: string): { name: string; address: string }[] {
  return list
    .split(',')
    .filter((choice) => choice.trim())
    .map((choice) => {
      const [name = '', ...address] = choice.split('=')
      return { name: name.trim(), address: readServer(address.join('=').trim()) }
    })
}
