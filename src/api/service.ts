/**
 * One area of the server, with a method for each of its endpoints, also for those that the app doesn't call. The whole app
 * shares one instance of each.
 */
export abstract class Service {
  private static readonly instances = new Map<unknown, Service>()

  static getInstance<S extends Service>(this: new () => S): S {
    const instance = Service.instances.get(this) ?? new this()
    Service.instances.set(this, instance)
    return instance as S
  }
}

/** Writes paths under a base. Ids that are put into one are encoded. */
export function pathsUnder(base: string) {
  return (parts: TemplateStringsArray, ...ids: string[]) =>
    base + String.raw({ raw: parts }, ...ids.map(encodeURIComponent))
}

/** "t" paths act on the current organization, "public" ones serve shares without a signed-in user. */
export const tenant = pathsUnder('/tenant/api/v1/t')
export const tenantPublic = pathsUnder('/tenant/api/v1/public')
export const worksheet = pathsUnder('/worksheet/api/v1/t')
export const worksheetPublic = pathsUnder('/worksheet/api/v1/public')
export const workflow = pathsUnder('/workflow/api/v1/t')
export const account = pathsUnder('/api/v1/u')

/** For lists that are short enough to come at once. */
export const wholeList = { page: 1, size: 10_000 }

/** For the few endpoints that read a form in place of JSON. */
export const asForm = { header: { 'content-type': 'application/x-www-form-urlencoded' } }

/**
 * For what can be done only once: after a lost answer, a second try with the same key gives back what the first one made, or
 * may use the same one-time code.
 */
export const onceFor = (key: string) => ({ header: { 'idempotency-key': key } })
