import { readServer } from '@/config/serverAddress'
import { languages } from '@/core/languages'
import { keepAhead } from '@/platform/device/answersAhead'
import { sendRequest, type HttpRequest } from '@/platform/device/http'
import { findTimeZone } from '@/platform/device/timeZone'
import { currentAddress } from '@/platform/pages/history'
import { readAddress } from '@/platform/pages/address'
import { findLocale } from './language'
import { questionsOf } from './questions'
import { pageDelay } from './script'

/** What the page will ask first, asked as the app would ask it. */
export function askForData() {
  // The first start of all waits for it.
  if (!localStorage.siteConfiguration && !localStorage.siteUrl) ask({ url: '/site-config.json' })
  const { path, query } = readAddress(currentAddress())
  const header = readHeader(query.appId)
  const builtIn = import.meta.env.VITE_ENDPOINT_DEFAULT
  const server = read('siteConfiguration').endpoint?.default ?? (builtIn && readServer(builtIn))
  if (!header || !server) return
  const questions = questionsOf(path, query)
  const askAll = () => {
    for (const [url, data] of questions) ask({ url: server + url, data, header })
  }
  // A phone has six lines to a server, and the scripts need half of them. More than three questions wait for these.
  if (questions.length <= 3) askAll()
  else setTimeout(() => isAppThere() || askAll(), pageDelay)
}

/** Once the app has started, it asks by itself. */
const isAppThere = () => document.querySelector('#app')?.hasChildNodes()

const ask = (request: HttpRequest) => keepAhead(request, sendRequest(request))

/** Nothing without a signed-in user inside an organization. */
function readHeader(appId = '') {
  const { tokenRes } = read('store.config')
  const { accessToken } = (typeof tokenRes === 'string' ? JSON.parse(tokenRes) : tokenRes) ?? {}
  const tenantId = read('store.owners').teamIds?.[appId] || sessionStorage.tenantId || localStorage.tenantId
  if (!accessToken || !tenantId) return undefined
  return {
    'accept-language': languages[findLocale()].accepted,
    'x-time-zone': findTimeZone(),
    'x-tenant-id': tenantId,
    authorization: `Bearer ${accessToken}`,
  }
}

const read = (key: string) => JSON.parse(localStorage[key] ?? '{}')
