import type { SettingsOf } from './settings.ts'
import type { Component, ComponentType } from './types.ts'

const field = <Type extends ComponentType>(
  id: string,
  type: Type,
  extra: SettingsOf<Type> = {},
): [string, Component] => [id, { id, type, extra }]

/** What every record has beside the worksheet's own fields, whose definitions mostly leave these out. */
export const systemFields: ReadonlyMap<string, Component> = new Map([
  field('createdAt', 'DATE', { dateFormatter: 'SECOND' }),
  field('lastModifiedAt', 'DATE', { dateFormatter: 'SECOND' }),
  field('createdBy', 'MEMBER'),
  field('lastModifiedBy', 'MEMBER'),
  field('ownerBy', 'MEMBER'),
])
