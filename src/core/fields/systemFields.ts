import type { Component, ComponentType } from './types.ts'

const field = (id: string, type: ComponentType, extra = {}): [string, Component] => [id, { id, type, extra }]

/** What every record has beside the worksheet's own fields, whose definitions mostly leave these out. */
export const systemFields: ReadonlyMap<string, Component> = new Map([
  field('createdAt', 'DATE', { dateFormatter: 'SECOND' }),
  field('lastModifiedAt', 'DATE', { dateFormatter: 'SECOND' }),
  field('createdBy', 'MEMBER'),
  field('lastModifiedBy', 'MEMBER'),
  field('ownerBy', 'MEMBER'),
])
