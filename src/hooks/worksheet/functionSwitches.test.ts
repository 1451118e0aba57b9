/*
 * Checks how a worksheet's switch settings become flags, for one user in one view. A helper builds
 * settings that are enabled and open to everybody, and each case overrides only what it is about.
 * The table then runs the same settings twice, without an application and as an administrator, so
 * that a difference between the two results can only come from the administrator's rights.
 */
import { describe, expect, it } from 'vitest'
import type { WorksheetSwitchConfig } from '@/api/types/worksheets'
import { computeFunctionSwitches, type FunctionSwitchFlags } from './functionSwitches'

const administrator = {
  applicationPermission: { adminFlag: true, ownerFlag: false, systemFlag: false, roleType: '' },
}

type Group = WorksheetSwitchConfig['switchGroup']

/**
 * `others` is spread last, so it wins over the defaults: `{ enable: false }` turns off a switch
 * that would otherwise be on.
 */
function config(
  switchGroup: Group,
  event: string,
  others: Partial<WorksheetSwitchConfig> = {},
): WorksheetSwitchConfig {
  return { switchGroup, event, enable: true, scope: 'ALL', ...others }
}

describe('function switches', () => {
  it('leaves everything on while nothing is configured', () => {
    const flags = Object.values(computeFunctionSwitches(undefined, 'a'))
    // Twelve is four events in each of three groups. A new event in `flagsByGroup` needs this
    // number raised.
    expect(flags).toEqual(Array(12).fill(true))
  })

  const forAdministrators = { scope: 'ADMIN' }
  // After the settings come the flags expected for a member, then those for an administrator. With
  // `viewIds: ['b']` both are false in view "a", because being an administrator lifts the scope
  // but not the limit to certain views.
  it.each<[string, WorksheetSwitchConfig[], Partial<FunctionSwitchFlags>, Partial<FunctionSwitchFlags>]>([
    [
      'a function of one view only',
      [config('RECORD', 'RECORD_COPY', { viewIds: ['b'] })],
      { copyFlag: false },
      { copyFlag: false },
    ],
    [
      'a function of this view',
      [config('RECORD', 'RECORD_COPY', { viewIds: ['a'] })],
      { copyFlag: true },
      { copyFlag: true },
    ],
    [
      'a function of administrators',
      [
        config('WORKSHEET', 'RECORD_CREATE', forAdministrators),
        config('VIEW', 'VIEW_RECORD_SHARE', forAdministrators),
      ],
      { createFlag: false, viewShareFlag: false },
      { createFlag: true, viewShareFlag: true },
    ],
    [
      'hiding, which has no scope',
      [config('WORKSHEET', 'WORKSHEET_HIDE', forAdministrators)],
      { worksheetHideFlag: true },
      { worksheetHideFlag: true },
    ],
    [
      'the last of several',
      [config('WORKSHEET', 'WORKSHEET_LOG', { enable: false }), config('WORKSHEET', 'WORKSHEET_LOG')],
      { logFlag: true },
      { logFlag: true },
    ],
    [
      'an event of another group',
      [config('WORKSHEET', 'RECORD_COPY', { enable: false })],
      { copyFlag: true },
      { copyFlag: true },
    ],
  ])('%s', (_, worksheetSwitchConfigs, member, admin) => {
    // `toMatchObject` compares only the flags that a case names; the others may have any value.
    expect(computeFunctionSwitches({ worksheetSwitchConfigs }, 'a')).toMatchObject(member)
    expect(computeFunctionSwitches({ worksheetSwitchConfigs }, 'a', administrator)).toMatchObject(admin)
  })
})
