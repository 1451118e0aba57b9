/*
 * Puts two buttons into the title bar, each opening an action sheet whose entries are built at the
 * tap, from the application and star state of that moment. Worksheets, sections and settings are
 * handed to the caller's `open` functions, while starring and copying are done here and then
 * refresh the workbench lists.
 */
import type { Ref } from 'vue'
import { ApplicationApi } from '@/api/ApplicationApi'
import { UseAppList } from '@/hooks/workbench/UseAppList'
import { t } from '@/locales'
import { pageAddress, redirectTo, showActionSheet, toast, topPage, usePage } from '@/platform'
import { useTenantStore } from '@/stores/tenant'
import type { CurrentApplication } from '@/stores/workbench'
import { createByTap } from '../common/createOnce'
import { showWork } from '../common/showWork'
import { checkPrivilege, operationCodes } from '../organization/checkPrivilege'
import { hasPermissionFlag } from './hasPermissionFlag'

interface Entry {
  text: string
  run: () => unknown
}

/** What the page's title bar offers: to create something, and everything about the application as a whole. */
export function useApplicationMenu(
  app: Readonly<Ref<CurrentApplication | undefined>>,
  isStar: Ref<boolean>,
  open: Record<'worksheet' | 'section' | 'settings', () => void>,
) {
  const { id: pageId, titleButtons } = usePage<'/pages/worksheets/index'>()
  const api = ApplicationApi.getInstance()
  const { initApps } = UseAppList()
  const tenant = useTenantStore()

  // What the buttons offer depends on the user's rights, which come with the application.
  const look = (isOffered = app.value !== undefined) => ({ hidden: !isOffered, color: '#ffffff' })
  // `app.value!` relies on `look`: the button stays hidden until the application is loaded.
  titleButtons({
    MORE: { tap: () => choose(moreEntries(app.value!)), look: () => look() },
    CREATE: { tap: () => choose(createEntries()), look: () => look(mayCreateIn(app.value)) },
  })

  async function choose(entries: Entry[]) {
    // An answer that is no index of `entries` finds no entry, so nothing runs.
    entries[await showActionSheet({ items: entries })]?.run()
  }

  const createEntries = (): Entry[] => [
    { text: t('e.worksheet.createWorksheets'), run: open.worksheet },
    { text: t('e.worksheet.createSection'), run: open.section },
  ]

  function moreEntries(current: CurrentApplication): Entry[] {
    const { adminFlag, systemFlag } = current.applicationPermission
    const settings = { text: t('e.worksheet.applicationSettings'), run: open.settings }
    const copying = { text: t('e.operationLog.type.APPLICATION_COPY'), run: () => showWork(copy(current)) }
    // The copy is a new application of the same organization.
    const owner = tenant.tenants.find(({ id }) => id === current.teamId)
    // Settings need the admin or system flag, and copying needs a privilege in the owning
    // organization. The star entry is there for everybody.
    return [
      ...(hasPermissionFlag(adminFlag || systemFlag) ? [settings] : []),
      {
        text: t(isStar.value ? 'uniApp.unstar' : 'uniApp.star'),
        run: () => showWork(toggleStar(current.id)),
      },
      ...(checkPrivilege(owner, operationCodes.createApplication) ? [copying] : []),
    ]
  }

  async function toggleStar(applicationId: string) {
    // Remembered before the request, so that the new state and the toast fit what was sent, even
    // if `isStar` changes meanwhile.
    const wasStar = isStar.value
    await (wasStar ? api.delStarApplication(applicationId) : api.starApplication({ applicationId }))
    // Reached only when the request succeeds; after a failure the star stays as it was.
    isStar.value = !wasStar
    void initApps('star')
    toast(t(wasStar ? 'e.app.cancelCollectSuccessful' : 'e.app.collectSuccessful'), { icon: 'success' })
  }

  /** The copy takes the page's place, unless the user has left meanwhile. */
  async function copy({ id, groupId = '' }: CurrentApplication) {
    // The name contains the application's id, so copies of different applications are told apart.
    // An application without a group sends an empty group id.
    const { data } = await createByTap(`copy application ${id}`, (key) =>
      api.copyApplication(id, { applicationGroupId: groupId }, key),
    )
    toast(t('common.copySuccessful'), { icon: 'success' })
    for (const kind of ['app', 'group'] as const) void initApps(kind)
    // The page's id is compared, not its address, because another page of the same kind may be on
    // top by now.
    if (topPage.value?.id === pageId) redirectTo(pageAddress('/pages/worksheets/index', { appId: data.id }))
  }
}

/** Whether the user may add worksheets and sections. */
export function mayCreateIn(app: CurrentApplication | undefined): boolean {
  // Before the application is loaded both flags are undefined, which counts as no right.
  const { adminFlag, ownerFlag } = app?.applicationPermission ?? {}
  return hasPermissionFlag(adminFlag || ownerFlag)
}
