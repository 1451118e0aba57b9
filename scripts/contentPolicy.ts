import { createHash } from 'node:crypto'
import type { Plugin } from 'vite'

/**
 * What the app's pages may run and load. Only scripts of the app itself run in them. Data, pictures and frames may come
 * from anywhere: the site's server, its object store and its preview service are settings of the site.
 */
const policy = {
  'default-src': `'self'`,
  // Programs in WebAssembly run in workers: for pages, iPhones of before iOS 16 know no word that allows them alone.
  'script-src': `'self'`,
  'style-src': `'self' 'unsafe-inline'`,
  'font-src': `'self' data:`,
  'img-src': '* data: blob:',
  'media-src': '* data: blob:',
  'connect-src': '* data: blob:',
  'frame-src': '* blob:',
  'object-src': `'none'`,
  'base-uri': `'none'`,
  'form-action': `'self'`,
}

/** Writes the policy into the page itself, so that it holds whoever serves the app. */
export function contentPolicy(): Plugin {
  return {
    name: 'content-policy',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler: (html) => html.replace(/<meta charset[^>]*>/, (first) => `${first}\n    ${describe(html)}`),
    },
  }
}

/** Scripts that the build wrote into the page are named by their hash. */
function describe(page: string): string {
  const scripts = page.matchAll(/<script(?![^>]*\ssrc=)[^>]*>([\s\S]*?)<\/script>/g)
  const hashes = Array.from(scripts, ([, script = '']) => {
    return `'sha256-${createHash('sha256').update(script).digest('base64')}'`
  })
  const content = Object.entries({ ...policy, 'script-src': [policy['script-src'], ...hashes].join(' ') })
    .map((directive) => directive.join(' '))
    .join('; ')
  return `<meta http-equiv="Content-Security-Policy" content="${content}" />`
}
