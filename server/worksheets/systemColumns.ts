/*
 * Describes the columns that tell who created, changed and owns a record, and when. One table
 * holds their ids, types and names, and both the list of ids and the built columns derive from it,
 * so they keep the same order.
 */
import type { SettingsOf } from '../../src/core/fields/settings.ts'
import type { Component } from '../../src/core/fields/types.ts'
import type { AppLocale } from '../../src/core/context.ts'

const columns: { id: string; type: 'MEMBER' | 'DATE'; names: Record<AppLocale, string> }[] = [
  {
    id: 'createdBy',
    type: 'MEMBER',
    names: { 'en-us': 'Created by', id: 'Dibuat oleh', 'zh-hk': '創建者', 'zh-cn': '创建人' },
  },
  {
    id: 'createdAt',
    type: 'DATE',
    names: { 'en-us': 'Created at', id: 'Dibuat pada', 'zh-hk': '創建時間', 'zh-cn': '创建时间' },
  },
  {
    id: 'lastModifiedBy',
    type: 'MEMBER',
    names: { 'en-us': 'Changed by', id: 'Diubah oleh', 'zh-hk': '修改者', 'zh-cn': '修改人' },
  },
  {
    id: 'lastModifiedAt',
    type: 'DATE',
    names: { 'en-us': 'Changed at', id: 'Diubah pada', 'zh-hk': '修改時間', 'zh-cn': '修改时间' },
  },
  {
    id: 'ownerBy',
    type: 'MEMBER',
    names: { 'en-us': 'Owner', id: 'Pemilik', 'zh-hk': '擁有者', 'zh-cn': '拥有者' },
  },
]

/**
 * Views append these after the worksheet's own fields, so each view can hide them, too.
 */
export const systemColumnIds = columns.map(({ id }) => id)

/**
 * The date columns of all calls share this one object: a change made through one column would show
 * in the others.
 */
const toTheSecond: SettingsOf<'DATE'> = { type: 'DATETIME', dateFormatter: 'SECOND' }

/** What the platform keeps of every record by itself. */
export function systemColumns(language: AppLocale): Component[] {
  return columns.map(({ id, type, names }) => ({
    id,
    type,
    name: names[language],
    systemFlag: true,
    editable: false,
    extra: type === 'DATE' ? toTheSecond : {},
  }))
}
