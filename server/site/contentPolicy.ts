import { createHash } from 'node:crypto'

/**
 * What the app's pages may run and load. Only scripts of the app itself run in them. Data, pictures and frames may come
 * from anywhere: the site's server, its object store and its preview service are settings of the site.
 */
const pagePolicy = {
  'default-src': `'self'`,
  // Codes are read from the camera by a program in WebAssembly.
  'script-src': `'self' 'wasm-unsafe-eval'`,
  'style-src': `'self' 'unsafe-inline'`,
  'font-src': `'self' data:`,
  'img-src': '* data: blob:',
  'media-src': '* data: blob:',
  'connect-src': '* data: blob:',
  'frame-src': '* blob:',
  'object-src': `'none'`,
  'base-uri': `'none'`,
  'form-action': `'self'`,
  'frame-ancestors': `'self'`,
}

/** The policy of one of the app's pages. Scripts that the build wrote into the page itself are named by their hash. */
export function contentPolicyOf(page: string): string {
  const scripts = page.matchAll(/<script(?![^>]*\ssrc=)[^>]*>([\s\S]*?)<\/script>/g)
  const hashes = Array.from(scripts, ([, script = '']) => {
    return `'sha256-${createHash('sha256').update(script).digest('base64')}'`
  })
  const policy = { ...pagePolicy, 'script-src': [pagePolicy['script-src'], ...hashes].join(' ') }
  return Object.entries(policy)
    .map((directive) => directive.join(' '))
    .join('; ')
}
