import { pickBy } from 'es-toolkit'
import { shallowRef } from 'vue'
import { inEveryLanguage, type SiteConfiguration } from './siteConfigurationType'
import type { AppLocale } from '@/core/context'
import { languages } from '@/core/languages'
import { getAppLocale } from '@/locales'
import { sendRequest, storage } from '@/platform'
import { clientConfig } from './clientConfig'
import { readServer } from './serverAddress'

const siteUrlKey = 'siteUrl'
const configurationKey = 'siteConfiguration'

/** What a phone keeps when another user signs in. */
export const siteStorageKeys = [siteUrlKey, configurationKey]

type Group = keyof SiteConfiguration
type Key = { [G in Group]: `${G}.${keyof SiteConfiguration[G] & string}` }[Group]
type Value<K extends Key> = K extends `${infer G extends Group}.${infer Name}`
  ? SiteConfiguration[G][Name & keyof SiteConfiguration[G]]
  : never

/** What holds until a site has told more. */
const builtIn: SiteConfiguration = {
  endpoint: { default: clientConfig.VITE_ENDPOINT_DEFAULT, auth: clientConfig.VITE_ENDPOINT_AUTH },
  deployment: { private: false },
  theme: { appLogo: '' },
  siteTitle: inEveryLanguage(clientConfig.VITE_APP_NAME),
  corporateName: inEveryLanguage(''),
}

const current = shallowRef(builtIn)

/** One value of the current site, such as "endpoint.default". */
export function getRuntimeConfig<K extends Key>(key: K): Value<K> {
  const [group, name] = key.split('.') as [Group, string]
  return (current.value[group] as Record<string, unknown>)[name] as Value<K>
}

/** The product's title or the company's name in the app's language. */
export function siteText(name: 'siteTitle' | 'corporateName'): string {
  return getRuntimeConfig(`${name}.${languages[getAppLocale()].siteKey}`)
}

/** The product's title in one language, as the site gives it. */
export function titleOfSite(locale: AppLocale): string {
  return getRuntimeConfig(`siteTitle.${languages[locale].siteKey}`)
}

export function hasSiteUrl(): boolean {
  return storage.get(siteUrlKey) !== ''
}

/** Takes effect with the next `loadRuntimeConfig`, or with the next start. */
export function setSiteUrl(address: string) {
  storage.set(siteUrlKey, address.replace(/\/+$/, ''))
  storage.remove(configurationKey)
}

/** Brings the site's configuration up to date; without a site address, that of the server that the app came from. */
export async function loadRuntimeConfig(): Promise<void> {
  const site = storage.get(siteUrlKey)
  const configuration = await askSite(site)
  // The user may have moved on to another site.
  if (site === storage.get(siteUrlKey)) setRuntimeConfig(configuration)
}

/** Makes another site the app's own. An address that leads to none changes nothing. */
export async function moveToSite(address: string): Promise<void> {
  const site = address.replace(/\/+$/, '')
  const configuration = await askSite(site)
  storage.set(siteUrlKey, site)
  setRuntimeConfig(configuration)
}

async function askSite(site: string): Promise<SiteConfiguration> {
  const { statusCode, data } = await sendRequest({ url: `${site}/site-config.json`, timeout: 10_000 })
  return readConfiguration(statusCode === 200 ? data : undefined)
}

/** Makes a configuration current and keeps it for the next start. Throws when it names no servers. */
export function setRuntimeConfig(configuration: unknown) {
  current.value = readConfiguration(configuration)
  storage.set(configurationKey, JSON.stringify(current.value))
}

/** Takes up the configuration of the last run; false when there is none. */
export function restoreRuntimeConfig(): boolean {
  try {
    current.value = readConfiguration(JSON.parse(storage.get(configurationKey)))
    return true
  } catch {
    return false
  }
}

function readConfiguration(value: unknown): SiteConfiguration {
  const given = value as Partial<SiteConfiguration> | undefined
  return {
    endpoint: {
      default: readServer(given?.endpoint?.default),
      auth: readServer(given?.endpoint?.auth),
    },
    deployment: { private: given?.deployment?.private === true },
    theme: { ...builtIn.theme, ...given?.theme },
    siteTitle: readTexts(given?.siteTitle, builtIn.siteTitle),
    corporateName: readTexts(given?.corporateName, builtIn.corporateName),
  }
}

/** What the site leaves out in one language, it says in its default. */
function readTexts(
  given: Partial<SiteConfiguration['siteTitle']> | undefined,
  own: SiteConfiguration['siteTitle'],
) {
  const { default: text, ...others } = { ...given }
  return { ...(text ? inEveryLanguage(text) : own), ...pickBy(others, Boolean) }
}
