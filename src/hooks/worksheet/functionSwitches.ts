import type { Application } from '@/api/types/applications'
import type { WorksheetSwitchConfig } from '@/api/types/worksheets'

/** The flag that each event switches, by the group that the event belongs to. */
const flagsByGroup = {
  WORKSHEET: {
    RECORD_CREATE: 'createFlag',
    WORKSHEET_HIDE: 'worksheetHideFlag',
    RECORD_IMPORT: 'importFlag',
    WORKSHEET_LOG: 'logFlag',
  },
  VIEW: {
    VIEW_RECORD_SHARE: 'viewShareFlag',
    VIEW_RECORD_EXPORT: 'exportFlag',
    RECORD_QUICK_UPDATE: 'quitUpdateFlag',
    RECORD_BATCH_UPDATE: 'viewUpdate',
  },
  RECORD: {
    RECORD_SHARE_CREATE: 'recordShareFlag',
    RECORD_COPY: 'copyFlag',
    RECORD_EXPORT_PRINT: 'printFlag',
    RECORD_EXPORT_ATTACHMENT: 'recordExportFlag',
  },
} as const

type FlagsByGroup = typeof flagsByGroup
type Flag = {
  [Group in keyof FlagsByGroup]: FlagsByGroup[Group][keyof FlagsByGroup[Group]]
}[keyof FlagsByGroup]

/** Which functions of a worksheet one user may use in one view. */
export type FunctionSwitchFlags = Record<Flag, boolean>

export interface FunctionSettings {
  worksheetSwitchConfigs?: WorksheetSwitchConfig[] | null
}

/** Every function is on unless the worksheet's settings say otherwise. Without an application nobody is its administrator. */
export function computeFunctionSwitches(
  settings: FunctionSettings | undefined,
  viewId: string,
  appInfo?: Pick<Application, 'applicationPermission'> | null,
): FunctionSwitchFlags {
  const isAdministrator = appInfo?.applicationPermission?.adminFlag === true
  const flags = Object.fromEntries(
    Object.values(flagsByGroup).flatMap((group) => Object.values(group).map((flag) => [flag, true])),
  ) as FunctionSwitchFlags

  for (const { switchGroup, event, enable, scope, viewIds } of settings?.worksheetSwitchConfigs ?? []) {
    const flag = (flagsByGroup[switchGroup] as Record<string, Flag> | undefined)?.[event]
    if (!flag) continue
    const isForUser = scope === 'ALL' || isAdministrator
    const isInView = switchGroup === 'WORKSHEET' || !viewIds?.length || viewIds.includes(viewId)
    flags[flag] = enable && (flag === 'worksheetHideFlag' || (isForUser && isInView))
  }
  return flags
}
