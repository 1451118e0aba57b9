import type { SettingsOf } from '../../src/core/fields/settings.ts'
import type { Component } from '../../src/core/fields/types.ts'
import type { Language } from '../base/language.ts'

const columns: { id: string; type: 'MEMBER' | 'DATE'; names: Record<Language, string> }[] = [
  {
    id: 'createdBy',
    type: 'MEMBER',
    names: { 'en-US': 'Created by', id: 'Dibuat oleh', 'zh-HK': '創建者', 'zh-CN': '创建人' },
  },
  {
    id: 'createdAt',
    type: 'DATE',
    names: { 'en-US': 'Created at', id: 'Dibuat pada', 'zh-HK': '創建時間', 'zh-CN': '创建时间' },
  },
  {
    id: 'lastModifiedBy',
    type: 'MEMBER',
    names: { 'en-US': 'Changed by', id: 'Diubah oleh', 'zh-HK': '修改者', 'zh-CN': '修改人' },
  },
  {
    id: 'lastModifiedAt',
    type: 'DATE',
    names: { 'en-US': 'Changed at', id: 'Diubah pada', 'zh-HK': '修改時間', 'zh-CN': '修改时间' },
  },
  {
    id: 'ownerBy',
    type: 'MEMBER',
    names: { 'en-US': 'Owner', id: 'Pemilik', 'zh-HK': '擁有者', 'zh-CN': '拥有者' },
  },
]

export const systemColumnIds = columns.map(({ id }) => id)

const toTheSecond: SettingsOf<'DATE'> = { type: 'DATETIME', dateFormatter: 'SECOND' }

/** What the platform keeps of every record by itself. */
export function systemColumns(language: Language): Component[] {
  return columns.map(({ id, type, names }) => ({
    id,
    type,
    name: names[language],
    systemFlag: true,
    editable: false,
    extra: type === 'DATE' ? toTheSecond : {},
  }))
}
