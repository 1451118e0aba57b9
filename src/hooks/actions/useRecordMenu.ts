/*
 * Offers what can be done with the record on the page and runs what the user picks. Opening the
 * menu looks up the worksheet's switches, leaves out the entries that these or the role rule out,
 * and hands the chosen entry the form that was shown at that moment. Some entries only set
 * `panel`, which the page reads; the others ask first, then call the server, and report success
 * only once the call has brought a result. Deleting and copying also emit an event for other
 * pages.
 */
import { ref } from 'vue'
import { WorksheetApi } from '@/api/WorksheetApi'
import { t } from '@/locales'
import {
  appEvents,
  goBack,
  saveFile,
  showActionSheet,
  showModal,
  systemInformation,
  toast,
  usePage,
} from '@/platform'
import { useTenantStore } from '@/stores/tenant'
import { useWorkbenchStore } from '@/stores/workbench'
import { phrase } from '@/utils/phrase'
import { createByTap } from '../common/createOnce'
import { showDeletion } from '../common/showDeletion'
import { showWork } from '../common/showWork'
import type { FormStore } from '../form/formStore'
import { useDefinitions } from '../worksheet/definitions'
import { computeFunctionSwitches } from '../worksheet/functionSwitches'

/** What opens above the record's page. */
export type RecordPanel = 'log' | 'share' | 'print'

/** The menu of what can be done with a whole record, as far as the user's role allows it. */
export function useRecordMenu(form: () => FormStore | undefined, mayDelete: () => boolean) {
  const api = WorksheetApi.getInstance()
  const definitions = useDefinitions()
  const { isOnTop } = usePage()
  const panel = ref<RecordPanel>()
  // Returns a handler, so building the entries doesn't open a panel yet.
  const show = (name: RecordPanel) => () => void (panel.value = name)

  async function open() {
    // Held on to across the waits below, so that the entry acts on the record the menu was opened
    // for.
    const shown = form()
    if (!shown) return
    const { app, settings } = await definitions.find(shown.appId, shown.worksheetId)
    const { logFlag, createFlag } = computeFunctionSwitches(settings, shown.viewId, app)
    const role = shown.worksheet.worksheetPermission
    // An entry without `isOffered` always stays, since only false is filtered out. Where the
    // worksheet brings no permissions, copying depends on the switch alone, but sharing is left
    // out, as it needs an explicit true.
    const entries = [
      { text: t('e.applicationPermission.viewLogs'), run: show('log'), isOffered: logFlag },
      { text: t('e.calendarView.deleteRecord'), run: remove, isOffered: mayDelete() },
      { text: t('common.copy'), run: copy, isOffered: createFlag && role?.createFlag !== false },
      { text: t('button.share'), run: show('share'), isOffered: role?.shareFlag === true },
      { text: t('common.export'), run: exportRecord },
      { text: t('common.print'), run: show('print') },
    ].filter(({ isOffered }) => isOffered !== false)
    const chosen = await showActionSheet({ items: entries })
    // The index counts the filtered entries: without the log, 0 means deleting if that is allowed.
    // An index outside the list runs nothing.
    await entries[chosen]?.run(shown)
  }

  async function remove({ worksheetId, recordId, viewId }: FormStore) {
    const isSure = await showModal({
      title: t('common.confirmDelete'),
      content: t('common.confirmDeleteQuestion'),
      danger: true,
    })
    const recordIds = [recordId]
    if (!isSure || !(await showDeletion(api.batchDeleteRecords(worksheetId, { recordIds, viewId })))) return
    appEvents.emit('recordDeleted', { worksheetId, recordId })
    // If the user has already left, going back would close some other page.
    if (isOnTop()) goBack()
  }

  async function copy({ worksheetId, recordId }: FormStore) {
    const isSure = await showModal({
      title: t('e.calendarView.copyRecord'),
      content: t('uniApp.copyRecordsTitle'),
    })
    if (!isSure) return
    // The record's id is part of the name, which keeps copies of different records apart.
    const copying = createByTap(`copy record ${recordId}`, (key) =>
      api.copyRecords(worksheetId, { recordIds: [recordId] }, key),
    )
    if (!(await showWork(copying))) return
    // Names the worksheet only, as the id of the copy isn't read here.
    appEvents.emit('recordCreated', { worksheetId })
    toast(phrase(t('common.copy'), t('common.success')), { duration: 2000, icon: 'success' })
  }

  /** The file reaches the user through the message centre. Who has none is handed it here. */
  async function exportRecord({ worksheetId, worksheet, recordId }: FormStore) {
    const { getsMessages } = useTenantStore()
    const isSure = await showModal({
      title: phrase(t('common.export'), t('e.worksheetRecord.title')),
      content: getsMessages ? t('e.worksheetRecord.messages.exportDesc') : '',
    })
    if (!isSure) return
    // The browser inside a messenger can't save it.
    if (!getsMessages && systemInformation().browserName === 'wechat') {
      // Ends before the request, so no export is started that couldn't be handed over.
      useWorkbenchStore().showDownloadTips = true
      return
    }
    const file = await showWork(api.exportRecords(worksheetId, { recordIds: [recordId] }))
    if (!file) return
    // Without the message centre, success is reported only if the file was saved; with it, nothing
    // is saved here.
    if (!getsMessages && !(await saveFile(file, `${worksheet.name}.xlsx`))) return
    toast(phrase(t('common.export'), t('common.success')), { duration: 2000, icon: 'success' })
  }

  // `panel` is never cleared in here, so closing it is up to the caller.
  return { panel, open }
}
