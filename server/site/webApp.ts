import { serveStatic } from '@hono/node-server/serve-static'
import { Hono, type Context } from 'hono'

/** The names of the app's assets change with their content; all else is asked for anew. */
function describeFile(file: string, c: Context) {
  const isAsset = c.req.path.startsWith('/m/assets/')
  c.header('cache-control', isAsset ? 'public, max-age=31536000, immutable' : 'no-cache')
  // The rest of the policy stands in the page. This part only counts as a header.
  if (file.endsWith('index.html')) c.header('content-security-policy', "frame-ancestors 'self'")
}

/** Serves the built app under "/m/". */
export function webAppRoutes(folder: string) {
  const routes = new Hono()
  const fromFolder = (rewriteRequestPath: (path: string) => string) =>
    serveStatic({ root: folder, rewriteRequestPath, onFound: describeFile, precompressed: true })

  routes.get('/', (c) => c.redirect('/m/'))
  routes.get('/m', (c) => c.redirect('/m/'))
  // Every page has an address of its own; the app finds out which page it is.
  routes.get(
    '/m/pages/*',
    fromFolder(() => '/index.html'),
  )
  routes.get(
    '/m/*',
    fromFolder((path) => path.slice('/m'.length)),
  )

  return routes
}
