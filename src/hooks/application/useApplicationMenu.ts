import type { Ref } from 'vue'
import { ApplicationApi } from '@/api/ApplicationApi'
import { UseAppList } from '@/hooks/workbench/UseAppList'
import { t } from '@/locales'
import { pageAddress, redirectTo, showActionSheet, toast, topPage, usePage } from '@/platform'
import type { CurrentApplication } from '@/stores/workbench'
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
  const { id: pageId, onTitleButton } = usePage()
  const api = ApplicationApi.getInstance()
  const { initApps } = UseAppList()

  onTitleButton(({ id }) => {
    if (app.value) void choose(id === 'CREATE' ? createEntries() : moreEntries(app.value))
  })

  async function choose(entries: Entry[]) {
    entries[await showActionSheet({ items: entries })]?.run()
  }

  const createEntries = (): Entry[] => [
    { text: t('e.worksheet.createWorksheets'), run: open.worksheet },
    { text: t('e.worksheet.createSection'), run: open.section },
  ]

  function moreEntries(current: CurrentApplication): Entry[] {
    const { adminFlag, systemFlag } = current.applicationPermission
    const settings = { text: t('e.worksheet.applicationSettings'), run: open.settings }
    return [
      ...(hasPermissionFlag(adminFlag || systemFlag) ? [settings] : []),
      {
        text: t(isStar.value ? 'uniApp.unstar' : 'uniApp.star'),
        run: () => toggleStar(current.id).catch(() => {}),
      },
      { text: t('e.operationLog.type.APPLICATION_COPY'), run: () => copy(current).catch(() => {}) },
    ]
  }

  async function toggleStar(applicationId: string) {
    const wasStar = isStar.value
    await (wasStar ? api.delStarApplication(applicationId) : api.starApplication({ applicationId }))
    isStar.value = !wasStar
    initApps('star').catch(() => {})
    toast(t(wasStar ? 'e.app.cancelCollectSuccessful' : 'e.app.collectSuccessful'), { icon: 'success' })
  }

  /** The copy takes the page's place, unless the user has left meanwhile. */
  async function copy({ id, groupId = '' }: CurrentApplication) {
    const { data } = await api.copyApplication(id, { applicationGroupId: groupId })
    toast(t('common.copySuccessful'), { icon: 'success' })
    for (const kind of ['app', 'group'] as const) initApps(kind).catch(() => {})
    if (topPage.value?.id === pageId) redirectTo(pageAddress('/pages/worksheets/index', { appId: data.id }))
  }
}
