/*
 * Builds a very wide worksheet by crossing a list of rooms with a table of checks, and fills it
 * with 30 weekly records. The crossed list is used twice: once to declare the fields, and once to
 * fill every record, so fields and values cannot drift apart.
 */
import type { Dayjs } from 'dayjs'
import type { Component, FieldValues } from '../../../src/core/fields/types.ts'
import { parcelPictures } from './files.ts'
import { createRandom } from './random.ts'
import { option, type DemoWorksheet } from './worksheet.ts'

const rooms = ['Kitchen', '冷库', 'Gudang', 'Loading bay', 'Office', '茶水间', 'Tangga', 'Roof', 'Car park']

const state: Component = {
  type: 'SINGLE_SELECT',
  extra: {
    present: 'LIST',
    colorful: true,
    options: [
      option('good', 'Good', '#6FD102'),
      option('worn', 'Worn', '#FAB302'),
      option('broken', 'Broken', '#FB4B51'),
    ],
  },
}

const checks: Record<string, Component> = {
  heading: { type: 'DIVIDER', extra: { showTitle: true, value: '' } },
  floor: { ...state, name: 'floor' },
  walls: { ...state, name: 'walls' },
  doors: { ...state, name: 'doors' },
  lamps: { type: 'DIGIT', name: 'lamps', extra: { point: 0 } },
  temperature: { type: 'DIGIT', name: 'temperature', extra: { point: 1, suffix: '°C' } },
  clean: { type: 'RATE', name: 'cleanliness' },
  escape: { type: 'TEXT', name: 'escape route' },
  remark: { type: 'TEXT', name: 'remarks', extra: { multiline: true } },
  photos: { type: 'IMAGE', name: 'photos' },
  repair: { type: 'DATE', name: 'repair by', extra: { dateFormatter: 'DAY' } },
  time: { type: 'DATETIME', name: 'seen at', extra: { type: 'MINUTES' } },
  person: { type: 'MEMBER', name: 'responsible' },
}

/** The long form: 120 fields. */
export function inspections(today: Dayjs): DemoWorksheet {
  const random = createRandom(113)
  // A key is the check plus the room's position, so the Kitchen's floor is floor1, named "Kitchen:
  // floor". The heading has no name of its own and shows just the room. With 9 rooms and 13 checks
  // this gives 117 fields; label, day and inspector make 120.
  const checksOfRooms = rooms.flatMap((room, index) =>
    Object.entries(checks).map(([check, component]): [string, Component] => [
      `${check}${index + 1}`,
      { ...component, name: component.name ? `${room}: ${component.name}` : room },
    ]),
  )
  // Keyed by check without the room number. Checks left out here (heading, remark, repair) get
  // null. Temperature is drawn in tenths, so 215 becomes 21.5.
  const values: Record<string, () => unknown> = {
    floor: () => [random.pick(['good', 'good', 'worn'])],
    walls: () => [random.pick(['good', 'worn'])],
    doors: () => [random.pick(['good', 'broken'])],
    lamps: () => random.between(1, 24),
    temperature: () => random.between(-180, 290) / 10,
    clean: () => random.between(1, 5),
    escape: () => random.pick(['Free', '畅通', 'Ada kardus']),
    photos: () => (random.chance(0.2) ? [random.pick(parcelPictures)] : null),
    time: () => `${random.between(10, 17)}:15`,
    person: () => [random.pick(['chikeung', 'xiaoming'])],
  }
  // Stripping the trailing digits turns floor3 back into floor to find its generator, so a check's
  // key must not itself end in a digit. Days run weekly from 210 days ago (index 0) to 7 days ago
  // (index 29).
  const createInspection = (_: unknown, index: number): FieldValues => ({
    label: `Inspection ${index + 1}`,
    day: today.subtract((30 - index) * 7, 'day').format('YYYY-MM-DD'),
    inspector: ['budi'],
    ...Object.fromEntries(
      checksOfRooms.map(([field]) => [field, values[field.replace(/\d+$/, '')]?.() ?? null]),
    ),
  })

  return {
    id: 'inspections',
    name: 'Site inspections 场地检查',
    icon: 'wenjianqueren',
    section: 'projects-main',
    fields: {
      label: { type: 'TEXT', name: 'Inspection', titleFlag: true, required: true },
      day: { type: 'DATE', name: 'Day', required: true, extra: { dateFormatter: 'DAY' } },
      inspector: { type: 'MEMBER', name: 'Inspector' },
      ...Object.fromEntries(checksOfRooms),
    },
    records: Array.from({ length: 30 }, createInspection),
  }
}
