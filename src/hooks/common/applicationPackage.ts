import { getClientConfig } from '@/config/clientConfig'
import { t } from '@/locales'
import { sendRequest, showLoading, toast, type LoadingRing, type PackageService } from '@/platform'

/** What the static host publishes about the newest package. */
interface PublishedVersion {
  wgtVersionCode: number
  appUrl: string
  /** Bytes. */
  fileSize: number
  /** Of the package, in hexadecimal digits. */
  sha256: string
}

/** Milliseconds that somebody who opens an application waits for a host that may not answer. */
const patience = 2_000
const tenMinutes = 600_000

/** Brings the package that the host app keeps up to date. False when that failed; the user has been told. */
export async function updatePackage(packages: PackageService): Promise<boolean> {
  const appId = getClientConfig('VITE_APP_ID')
  const published = await findPublished(appId).finally(showLoading(t('common.loading')).end)
  // What is installed serves until its successor is known.
  if (!published) return true
  const installed = await packages.installed(appId).catch(() => undefined)
  if (!installed?.versionInfo) return true
  if (installed.code === 0 && published.wgtVersionCode <= installed.versionInfo.code) return true

  const ring = showLoading(t('e.applicationDetails.update.download'))
  try {
    const file = await download(published, ring)
    ring.text = t('e.applicationDetails.installing')
    const answer = await packages.install(appId, file)
    if (answer.code !== 0) throw new Error(`The host app answered ${answer.code}`)
    return true
  } catch (error) {
    console.error('The package was not installed:', error)
    toast(t('common.updateFail'))
    return false
  } finally {
    ring.end()
  }
}

async function findPublished(appId: string): Promise<PublishedVersion | undefined> {
  const url = `${getClientConfig('VITE_VERSION_HOST')}/brastow/version/${appId}.json?t=${Date.now()}`
  const { data } = await sendRequest({ url, timeout: patience })
  const published = data as PublishedVersion | undefined
  return typeof published?.wgtVersionCode === 'number' ? published : undefined
}

/** A package is code, so it counts only if it is the very one that was published. */
async function download({ appUrl, fileSize, sha256 }: PublishedVersion, ring: LoadingRing): Promise<Blob> {
  const { statusCode, data } = await sendRequest({
    url: appUrl,
    responseType: 'blob',
    timeout: tenMinutes,
    onDownloadProgress: (loaded) =>
      (ring.text = `${t('e.applicationDetails.update.progress')}：${sizeText(loaded)}/${sizeText(fileSize)}`),
  })
  if (statusCode !== 200) throw new Error(`The download ended with ${statusCode}`)
  const file = data as Blob
  if ((await digest(file)) !== sha256.toLowerCase()) throw new Error('It is not the published package')
  return file
}

async function digest(file: Blob): Promise<string> {
  const bytes = new Uint8Array(await crypto.subtle.digest('SHA-256', await file.arrayBuffer()))
  return [...bytes].map((byte) => byte.toString(16).padStart(2, '0')).join('')
}

function sizeText(bytes: number) {
  return `${(bytes / 1024 / 1024).toFixed(3)}MB`
}
