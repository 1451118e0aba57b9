import { Hono, type Context } from 'hono'

/** Links that members send each other name the platform's web pages. Here the phone's pages stand in for them. */
export function webAddressRoutes() {
  const routes = new Hono()
  const lead = (c: Context, path: string) =>
    c.redirect(
      `/m/pages/share/${path}/index?${new URLSearchParams({ ...c.req.query(), ...c.req.param(), action: 'redirect' })}`,
    )

  // A record that was opened from a message or from another record stands in no view.
  routes.get('/apps/:appId/worksheets/:worksheetId/:viewId{[^/]*}/row/:recordId', (c) => lead(c, 'record'))
  routes.get('/share/view/:appId/:worksheetId/:viewId', (c) => lead(c, 'view'))
  routes.get('/form/:shareId', (c) => lead(c, 'form'))

  return routes
}
