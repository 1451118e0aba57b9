import { pageAddress, type PageAddress, type PagePath } from '@/platform'

/** What our own links have in their address, the page that they lead to, and the parameters that it needs and may have. */
const links: [part: string, page: PagePath, names: string[], others?: string[]][] = [
  ['/m/pages/share/form', '/pages/share/form/index', ['shareId'], ['source']],
  ['pages/share/view/index', '/pages/share/view/index', ['appId', 'worksheetId', 'viewId']],
  ['pages/share/public/view/index', '/pages/share/public/view/index', ['shareId']],
  ['pages/share/record/index', '/pages/share/record/index', ['appId', 'worksheetId', 'recordId', 'viewId']],
  ['pages/share/public/record/index', '/pages/share/public/record/index', ['shareId']],
]

/** "https://site/form/id": a form by its short address. */
const shortForm = /^[^/]*\/\/[^/]*\/form\/([^/?]+)[^/]*$/

/**
 * The page that a scanned address belongs to; undefined for the rest of the web. `invalid`: the code of a record that names
 * none. Parameters are written anew, so that a code adds none of its own.
 */
export function readScannedLink(text: string): PageAddress | 'invalid' | undefined {
  const parameters = Object.fromEntries(new URLSearchParams(text.split(/[?#]/)[1]))

  if (text.includes('/scan-code/redirect')) {
    const { recordId, componentId, worksheetId } = parameters
    const record = { shareId: recordId!, recordId, componentId, worksheetId }
    return recordId
      ? pageAddress('/pages/share/public/record/index', { ...record, comeFrom: 'scanCode' })
      : 'invalid'
  }
  const formId = shortForm.exec(text)?.[1]
  if (formId) return pageAddress('/pages/share/form/index', { shareId: formId, source: parameters.source })

  const link = links.find(([part, , names]) => text.includes(part) && names.every((name) => parameters[name]))
  if (!link) return undefined
  const [, page, names, others = []] = link
  return pageAddress(
    page,
    Object.fromEntries([...names, ...others].map((name) => [name, parameters[name]])) as never,
  )
}
