import { Hono } from 'hono'

/** Links that members send each other name the platform's web pages. Here the phone's pages stand in for them. */
export function webAddressRoutes() {
  const routes = new Hono()
  const page = (path: string, query: Record<string, string>) =>
    `/m/pages/share/${path}/index?${new URLSearchParams({ ...query, action: 'redirect' })}`

  routes.get('/apps/:appId/worksheets/:worksheetId/:viewId/row/:recordId', (c) =>
    c.redirect(page('record', c.req.param())),
  )
  routes.get('/share/view/:appId/:worksheetId/:viewId', (c) => c.redirect(page('view', c.req.param())))
  routes.get('/form/:shareId', (c) => c.redirect(page('form', c.req.param())))

  return routes
}
