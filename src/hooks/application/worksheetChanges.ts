import { quietly } from '@/api/client/requestFailure'
import type { Application } from '@/api/types/applications'
import { WorksheetApi } from '@/api/WorksheetApi'
import { t } from '@/locales'
import { markPlace, showModal, toast } from '@/platform'
import { phrase } from '@/utils/phrase'
import { showDeletion } from '../common/showDeletion'
import { tellContentsChanged } from './contentsEvents'
import { leaveWorksheet } from './leaveWorksheet'

export interface WorksheetForm {
  name: string
  icon: string
  sectionId: string
}

const api = () => WorksheetApi.getInstance()

/**
 * A new worksheet takes the application's colour. False when the server refuses: the user can try again with what is typed.
 * `key` tells one new worksheet from the next.
 */
export async function createWorksheet(
  { id: applicationId, iconColor }: Application,
  { name, icon, sectionId }: WorksheetForm,
  key: string,
) {
  const created = await quietly(
    api().create(applicationId, sectionId, { name, icon, iconColor, type: 0 }, key),
  )
  if (created) toast(t('common.createSuccessful'), { icon: 'success' })
  // It may be there all the same: perhaps only the answer was lost.
  else tellContentsChanged(applicationId)
  return created !== undefined
}

export async function updateWorksheet(applicationId: string, id: string, changes: Partial<WorksheetForm>) {
  const isSaved = await quietly(change(applicationId, id, changes).then(() => true))
  if (isSaved) toast(t('common.updateSuccessful'), { icon: 'success' })
  // Also after a failure: some of it may have been saved.
  tellContentsChanged(applicationId)
  return isSaved === true
}

async function change(applicationId: string, id: string, { sectionId, ...settings }: Partial<WorksheetForm>) {
  if (sectionId) await api().move(applicationId, id, { sectionId })
  if (Object.keys(settings).length) await api().update(applicationId, id, settings)
}

/** Asks first, and leads to the application when the worksheet is gone. */
export async function deleteWorksheet(applicationId: string, id: string) {
  const isSure = await showModal({
    title: phrase(t('button.confirm'), t('button.delete'), t('e.dashboard.worksheets')),
    content: t('e.worksheet.deleteWorksheetTip'),
    danger: true,
  })
  if (!isSure) return
  const isHere = markPlace()
  if (!(await showDeletion(api().delete(applicationId, id)))) return
  if (isHere()) leaveWorksheet(applicationId, id)
  else tellContentsChanged(applicationId)
}
