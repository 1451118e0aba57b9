import { quietly } from '@/api/client/requestFailure'
import type { Application } from '@/api/types/applications'
import { WorksheetApi } from '@/api/WorksheetApi'
import { t } from '@/locales'
import { markPlace, showModal, toast } from '@/platform'
import { phrase } from '@/utils/phrase'
import { tellContentsChanged } from './contentsEvents'
import { leaveWorksheet } from './leaveWorksheet'

export interface WorksheetForm {
  name: string
  icon: string
  /** Listed for administrators only. */
  hide: boolean
}

const api = () => WorksheetApi.getInstance()

/** A new worksheet takes the application's colour. False when the server refuses: the user can try again with what is typed. */
export async function createWorksheet(app: Application, sectionId: string, { name, icon }: WorksheetForm) {
  const worksheet = { name, icon, type: 0, iconColor: app.iconColor }
  if (!(await quietly(api().create(app.id, sectionId, worksheet)))) return false
  toast(t('common.createSuccessful'), { icon: 'success' })
  return true
}

export async function updateWorksheet(
  applicationId: string,
  id: string,
  sectionId: string,
  form: WorksheetForm,
) {
  const isMoved = await quietly(api().move(applicationId, id, { sectionId }))
  const update = {
    id,
    applicationId,
    name: form.name,
    type: 'WORKSHEET',
    icon: form.icon,
    views: null,
    subWorksheetFlag: false,
    hide: form.hide,
    hoverFlag: false,
  }
  if (!isMoved || !(await quietly(api().update(applicationId, id, update)))) return false
  toast(t('common.updateSuccessful'), { icon: 'success' })
  tellContentsChanged(applicationId)
  return true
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
  if (!(await quietly(api().delete(applicationId, id)))) return
  toast(t('common.deleteSuccessful'), { icon: 'success' })
  if (isHere()) leaveWorksheet(applicationId, id)
  else tellContentsChanged(applicationId)
}
