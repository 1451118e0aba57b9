/*
 * Puts the server together: opens the data, joins it with the clock and the other services into
 * one platform, and builds a Hono app whose routes all work on that platform. createPlatform hands
 * back the app, a control for tests and a way to close the data. The order in createApp matters,
 * because Hono runs what matches a path in the order of registration: headers first, then the
 * object store, the size limit, the open routes and last those behind a sign-in. Whatever is
 * thrown on the way ends in one error handler.
 */
import { Hono } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import { compress } from 'hono/compress'
import { cors } from 'hono/cors'
import { createMiddleware } from 'hono/factory'
import { signedIn } from './access/caller.ts'
import { actionRoutes } from './actions/actions.ts'
import { actionSchema } from './actions/schema.ts'
import { accountRoutes } from './auth/account.ts'
import { issueHostAppCode } from './auth/hostApp.ts'
import { authSchema } from './auth/schema.ts'
import { tokenRoutes } from './auth/token.ts'
import { verificationRoutes } from './auth/verification.ts'
import { openData } from './base/dataFile.ts'
import { languageOf } from './base/language.ts'
import { Refusal } from './base/refusal.ts'
import { schema } from './base/schema.ts'
import { applicationRoutes } from './applications/applications.ts'
import { groupRoutes } from './applications/groups.ts'
import { sectionRoutes } from './applications/sections.ts'
import { starRoutes } from './applications/stars.ts'
import { applicationCopyRoutes } from './copies/applicationRoutes.ts'
import { worksheetCopyRoutes } from './copies/worksheetRoutes.ts'
import { exportRoutes } from './exports/exports.ts'
import { exportSchema } from './exports/schema.ts'
import { messageRoutes } from './messages/messages.ts'
import { departmentRoutes } from './organizations/departments.ts'
import { joiningRoutes, tellOfInvitations } from './organizations/joining.ts'
import { memberRoutes } from './organizations/members.ts'
import { organizationRoutes } from './organizations/organizations.ts'
import { placeRoutes } from './places/places.ts'
import { addressRoutes, publicRegionRoutes, regionRoutes } from './places/regions.ts'
import type { OneTimeCode, Platform } from './platform.ts'
import { processReadingRoutes } from './processes/reading.ts'
import { startProcesses } from './processes/start.ts'
import { processSchema } from './processes/schema.ts'
import { taskFormRoutes } from './processes/taskForms.ts'
import { processWritingRoutes } from './processes/writing.ts'
import { recordCopyRoutes } from './records/copyRoutes.ts'
import { logSchema, recordLogRoutes } from './records/logs.ts'
import { linkRoutes } from './records/linkRoutes.ts'
import { recordReadingRoutes } from './records/reading.ts'
import { recordWritingRoutes } from './records/writing.ts'
import { customPageRoutes } from './reports/customPages.ts'
import { reportRoutes } from './reports/reports.ts'
import { reportSchema } from './reports/schema.ts'
import { formRoutes } from './shares/formRoutes.ts'
import { guestRoutes } from './shares/guestRoutes.ts'
import { shareLinkRoutes } from './shares/linkRoutes.ts'
import { shareSchema } from './shares/schema.ts'
import { webAddressRoutes } from './shares/webAddresses.ts'
import { publicUploadRoutes, uploadRoutes } from './site/attachments.ts'
import { captchaRoutes } from './site/captcha.ts'
import { siteRoutes } from './site/configuration.ts'
import { fileRoutes } from './site/files.ts'
import { objectStoreRoutes } from './site/objectStore.ts'
import { objectSchema } from './site/schema.ts'
import { cancellationRoutes } from './users/cancellation.ts'
import { profileRoutes } from './users/profile.ts'
import { contentRoutes } from './worksheets/contents.ts'
import { worksheetSchema } from './worksheets/schema.ts'
import { viewRoutes } from './worksheets/viewRoutes.ts'
import { worksheetRoutes } from './worksheets/worksheets.ts'

export interface PlatformOptions {
  /** The data file; without one, everything is forgotten at the end. */
  database?: string
  /** What the site is called. */
  name?: string
  /**
   * The clock for tokens, sessions and stored times alike; a caller that passes its own can move
   * all of them together.
   */
  now?: () => Date
  deliver?: (message: OneTimeCode) => void
  /** Fills a platform that has no data yet. */
  seed?: (platform: Platform) => void
}

/**
 * Mounted at the root, so these bring their full paths with them. They are registered before any
 * sign-in check, so a route added here answers without one, even if its path lies under a
 * signed-in base.
 */
const openRoutes = [
  siteRoutes,
  fileRoutes,
  publicUploadRoutes,
  captchaRoutes,
  publicRegionRoutes,
  addressRoutes,
  placeRoutes,
  formRoutes,
  guestRoutes,
  webAddressRoutes,
  tokenRoutes,
  verificationRoutes,
]

/** What stands behind a sign-in, by the base of its paths. */
const signedInRoutes = {
  '/api/v1/u': [accountRoutes],
  '/tenant/api/v1/t': [
    profileRoutes,
    cancellationRoutes,
    organizationRoutes,
    joiningRoutes,
    departmentRoutes,
    memberRoutes,
    messageRoutes,
    uploadRoutes,
  ],
  '/worksheet/api/v1/t': [
    taskFormRoutes,
    applicationRoutes,
    starRoutes,
    groupRoutes,
    sectionRoutes,
    applicationCopyRoutes,
    contentRoutes,
    worksheetRoutes,
    worksheetCopyRoutes,
    viewRoutes,
    reportRoutes,
    customPageRoutes,
    recordReadingRoutes,
    recordWritingRoutes,
    linkRoutes,
    recordLogRoutes,
    shareLinkRoutes,
    actionRoutes,
    exportRoutes,
    recordCopyRoutes,
    regionRoutes,
  ],
  '/workflow/api/v1/t': [processReadingRoutes, processWritingRoutes],
}

export function createPlatform({
  database,
  name,
  now = () => new Date(),
  deliver = () => {},
  seed = () => {},
}: PlatformOptions = {}) {
  // Shared by the `deliver` service, which adds to it, and by the control, which reads the last
  // code from it.
  const delivered: OneTimeCode[] = []
  // Kept apart from the database because the seed needs the same services before the platform
  // exists.
  const services = {
    name,
    now,
    onSaved: startProcesses,
    onReachable: tellOfInvitations,
    // The message is noted before it is passed on, so lastOneTimeCode knows it even if the
    // delivery throws. The inner call reaches the `deliver` option, not this method.
    deliver(message: OneTimeCode) {
      delivered.push(message)
      deliver(message)
    },
  }
  // The seed works on the `newData` it is handed, since `db` has no value until openData has
  // returned.
  const db = openData(
    schema +
      authSchema +
      worksheetSchema +
      reportSchema +
      processSchema +
      objectSchema +
      logSchema +
      shareSchema +
      actionSchema +
      exportSchema,
    database,
    (newData) => seed({ db: newData, ...services }),
  )
  const platform: Platform = { db, ...services }
  return {
    app: createApp(platform),
    control: createControl(platform, delivered),
    close: () => db.close(),
  }
}

/** What tests do to the platform behind the client's back. */
function createControl(platform: Platform, delivered: OneTimeCode[]) {
  return {
    // findSession asks for an expiry later than now, so 0 ends every access token at once. The
    // refresh tokens stay as they are, and a client can still renew.
    expireAccessTokens: () => void platform.db.run('UPDATE sessionTokens SET accessExpiresAt = 0'),
    // Here a renewal fails as well: refreshSession finds no session and answers 'Offline user
    // session not found'.
    endSessions: () => void platform.db.run('DELETE FROM sessions'),
    issueHostAppCode: (userId: string) => issueHostAppCode(platform, userId),
    // Undefined as long as no code has been delivered.
    lastOneTimeCode: () => delivered.at(-1)?.code,
  }
}

/** Beyond the largest file that is taken, with what is sent around it. */
const takeNoMore = bodyLimit({
  maxSize: 21 * 1024 * 1024,
  // Reached above 21 × 1024 × 1024 = 22,020,096 bytes. Throwing hands the case to the app's error
  // handler, so the client gets the same kind of JSON answer as for other refusals, in its own
  // language.
  onError: (c) => {
    throw new Refusal(413, c.req.path.endsWith('/attachments') ? 'fileTooLarge' : 'tooMuch')
  },
})

/**
 * A page from another origin can send only these headers besides the ones that browsers always
 * allow; with a header that is missing here, the browser stops the request at its preflight. The
 * answer to a preflight may be kept for 3600 seconds, so a change here can take an hour to reach
 * everyone.
 */
const allowHeaders = ['authorization', 'x-tenant-id', 'accept-language', 'content-type']

/** Browsers go by the type that an answer names, and guess none. */
const sniffNothing = createMiddleware(async (c, next) => {
  // The header is set once the answer exists. Hono turns an error thrown further in into an answer
  // before `next` returns, so refusals carry the header too.
  await next()
  c.header('x-content-type-options', 'nosniff')
})

function createApp(platform: Platform): Hono {
  const app = new Hono()
  // The app may be served from another address than the site it speaks to. Then it does without whatever only this server knows.
  app.use(compress(), cors({ allowHeaders, maxAge: 3600 }), sniffNothing)
  // The object store takes larger files than all others.
  app.route('/', objectStoreRoutes(platform))
  app.use(takeNoMore)

  for (const routes of openRoutes) app.route('/', routes(platform))
  for (const [base, areas] of Object.entries(signedInRoutes)) {
    // Must be registered before the areas of its base, or their routes would answer without it. It
    // covers every path under the base, so an unknown one passes the sign-in check before it can
    // end in `noRoute`. Within a base, the area listed first answers where two paths overlap.
    app.use(`${base}/*`, signedIn(platform))
    for (const routes of areas) app.route(base, routes(platform))
  }

  app.notFound((c) => c.json(new Refusal(404, 'noRoute').body(languageOf(c)), 404))
  app.onError((error, c) => {
    const refusal = error instanceof Refusal ? error : new Refusal(500, 'failed')
    // Only the unexpected is logged. Its client learns no more than a 500 with `failed`, while a
    // Refusal keeps its own status and text.
    if (refusal !== error) console.error(error)
    return c.json(refusal.body(languageOf(c)), refusal.status)
  })
  return app
}
