import { isSuccess } from '@/api/reply'
import type { Application } from '@/api/types/applications'
import { WorksheetApi } from '@/api/WorksheetApi'
import { t } from '@/locales'
import { showModal, toast } from '@/platform'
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

/** A new worksheet takes the application's colour. */
export async function createWorksheet(app: Application, sectionId: string, { name, icon }: WorksheetForm) {
  await api().create(app.id, sectionId, { name, icon, type: 0, iconColor: app.iconColor })
  toast(t('common.createSuccessful'), { icon: 'success' })
}

export async function updateWorksheet(
  applicationId: string,
  id: string,
  sectionId: string,
  form: WorksheetForm,
) {
  await api().move(applicationId, id, { sectionId })
  await api().update(applicationId, id, {
    id,
    applicationId,
    name: form.name,
    type: 'WORKSHEET',
    icon: form.icon,
    views: null,
    subWorksheetFlag: false,
    hide: form.hide,
    hoverFlag: false,
  })
  toast(t('common.updateSuccessful'), { icon: 'success' })
  tellContentsChanged(applicationId)
}

/** Asks first, and leads to the application when the worksheet is gone. */
export async function deleteWorksheet(applicationId: string, id: string) {
  const isSure = await showModal({
    title: phrase(t('button.confirm'), t('button.delete'), t('e.dashboard.worksheets')),
    content: t('e.worksheet.deleteWorksheetTip'),
    danger: true,
  })
  if (!isSure) return
  const reply = await api()
    .delete(applicationId, id)
    .catch(() => undefined)
  if (!reply || !isSuccess(reply)) return
  toast(t('common.deleteSuccessful'), { icon: 'success' })
  leaveWorksheet(applicationId, id)
}
