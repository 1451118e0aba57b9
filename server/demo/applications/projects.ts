/*
 * Builds the task worksheet with 48 records from 16 titles, with dates spread around today. Some
 * values of a task are derived rather than drawn, so that they fit together: the state follows
 * from the progress, the end from the start, and a task can only wait for tasks listed before it.
 */
import type { Dayjs } from 'dayjs'
import type { FieldValues } from '../../../src/core/fields/types.ts'
import { deliveryNote } from './files.ts'
import { createRandom } from './random.ts'
import { isMine, option, rowIdOf, type DemoWorksheet } from './worksheet.ts'

const tasks = [
  'Move the warehouse shelves',
  'Survei harga tepung',
  '更换冷库门锁',
  'Photograph the new products 📷',
  'Write the safety leaflet',
  'Perbaiki situs web',
  '整理客户名单',
  'Book a stand at the food fair',
  'Count the stock',
  'Latihan pemadam kebakaran',
  '招聘两名司机',
  'Translate the catalogue into Indonesian',
  'Renew the import licence',
  'Beli printer label',
  '設計新包裝',
  'Plan the summer party 🎉',
]
/**
 * Rich text with a heading, a list, a link and a picture. The same string is used for each task
 * that gets a description.
 */
const description =
  '<h3>What has to be done</h3><ol><li>Ask everybody involved</li><li>写一份简短的计划</li><li>Kirim ke Budi</li></ol>' +
  '<p>See <a href="https://example.com/plan">the plan</a>. <img src="/files/parcel-2" alt=""></p>'

export function projectTasks(today: Dayjs): DemoWorksheet {
  // Shared by all tasks and read in the order of the properties below, so inserting a field with a
  // draw changes the values after it.
  const random = createRandom(97)
  const createTask = (index: number): FieldValues => {
    const start = today.add(random.between(-40, 40), 'day')
    // A fraction that the progress field shows as a percentage. It is drawn before the record
    // because the state depends on it: 1 gives done, 0 gives open, and anything between gives
    // doing.
    const progress = random.pick([0, 0.25, 0.5, 0.8, 1])
    // Titles repeat after 16 tasks with a round number: index 16 is the first title with "(2)",
    // index 32 the same with "(3)". Row ids count from 1, so the task at index 10 is row 11 and
    // may refer to rows 1 to 10; it never points at itself and no circle can arise. The first five
    // tasks have no predecessor. The label other:Needs a permit joins the id of the option for
    // custom answers with the text typed in.
    return {
      title: `${tasks[index % tasks.length]}${index < tasks.length ? '' : ` (${Math.floor(index / tasks.length) + 1})`}`,
      state: [progress === 1 ? 'done' : progress ? 'doing' : 'open'],
      people: random.pick([['grace'], ['budi', 'priya'], ['xiaoming', 'chikeung', 'priya'], ['oscar']]),
      department: [random.pick(['sales-team', 'warehouse-team', 'office-team'])],
      start: start.format('YYYY-MM-DD'),
      end: start.add(random.between(0, 12), 'day').format('YYYY-MM-DD'),
      progress,
      labels: random.pick([['urgent'], ['urgent', 'outside'], ['outside', 'other:Needs a permit'], []]),
      budget: random.between(0, 80) * 250,
      after: index > 4 && random.chance(0.3) ? [rowIdOf('tasks', random.between(1, index))] : null,
      description: random.chance(0.5) ? description : null,
      files: random.chance(0.2) ? [deliveryNote] : null,
    }
  }

  // The field after refers back to this same worksheet. In the views, hides takes the bare field
  // key, while sorting, filters and calendars use the key prefixed with tasks-. The ids drawn for
  // state and labels must match the options declared here.
  return {
    id: 'tasks',
    name: 'Tasks',
    icon: 'wanchengshixiang',
    section: 'projects-main',
    owner: 'people',
    fields: {
      title: { type: 'TEXT', name: 'Task', titleFlag: true, required: true, extra: { maxWord: '120' } },
      state: {
        type: 'SINGLE_SELECT',
        name: 'State',
        required: true,
        extra: {
          present: 'LIST',
          colorful: true,
          options: [
            option('open', 'Open', '#B3B3B3', { defaultFlag: true }),
            option('doing', '进行中', '#268BFB'),
            option('done', 'Selesai', '#6FD102'),
          ],
        },
      },
      people: { type: 'MEMBER', name: 'People', extra: { multiple: true } },
      department: { type: 'DEPARTMENT', name: 'Department' },
      start: { type: 'DATE', name: 'Start', extra: { dateFormatter: 'DAY' } },
      end: { type: 'DATE', name: 'End', extra: { dateFormatter: 'DAY' } },
      progress: { type: 'DIGIT', name: 'Progress', extra: { point: 0, showPercent: true } },
      labels: {
        type: 'MULTIPLE_SELECT',
        name: 'Labels',
        extra: {
          present: 'DROPDOWN',
          colorful: true,
          options: [
            option('urgent', 'Urgent', '#FB4B51'),
            option('outside', 'With others', '#00C5FB'),
            option('other', 'Other', '#656565', { customOtherFlag: true }),
          ],
        },
      },
      budget: { type: 'DIGIT', name: 'Budget', extra: { point: 0, showCommas: true, prefix: 'HK$' } },
      after: {
        type: 'REFERENCE_RECORD',
        name: 'Not before',
        referenceWorksheetId: 'tasks',
        referenceRecordType: 'MULTIPLE',
        referenceShowComponentIds: ['tasks-title', 'tasks-state', 'tasks-end'],
        extra: { present: 'CARD' },
      },
      description: { type: 'RICH_TEXT', name: 'Description' },
      files: { type: 'FILE', name: 'Files' },
    },
    views: [
      { name: 'All tasks', hides: ['department'] },
      {
        name: 'This month',
        type: 'CALENDAR',
        extra: {
          startDateComponentId: 'tasks-start',
          endDateComponentId: 'tasks-end',
          calendarShowType: 'FIELD',
          styleComponentId: 'tasks-state',
        },
      },
      {
        name: '我的任务',
        sort: 'tasks-end,ASC',
        filters: [isMine('tasks-people')],
      },
      // A calendar that nobody has set up yet.
      { name: 'Someday', type: 'CALENDAR' },
    ],
    records: Array.from({ length: 48 }, (_, index) => createTask(index)),
  }
}
