import type { ApplicationForm } from '@/api/types/applications'
import { applicationColors } from '@/theme/theme'

/** What the application drawer edits, with what a new application starts with. */
export class AppFormModel implements ApplicationForm {
  static readonly iconColorList: readonly string[] = Object.values(applicationColors)

  description = ''
  /** Empty for none. */
  groupId = ''
  icon = 'iconfont if-box'
  iconColor = AppFormModel.iconColorList[0]!
  name = ''
  teamId = ''

  constructor(fields: Partial<ApplicationForm> = {}) {
    Object.assign(this, fields)
  }
}
