/*
 * Builds the worksheet of leave requests with 24 random records around today. Each record stores
 * its length in days next to its first and last day, and the days field declares a formula over
 * the same two dates. The stored number and the formula therefore have to count alike.
 */
import type { Dayjs } from 'dayjs'
import type { FieldValues } from '../../../src/core/fields/types.ts'
import { createRandom } from './random.ts'
import { option, type DemoWorksheet } from './worksheet.ts'

const reasons = ['Family visit in Surabaya', '回老家过年', 'Wedding of my sister', 'Moving house', '陪孩子']

export function leaveRequests(today: Dayjs): DemoWorksheet {
  // One generator serves all records, so adding or moving a draw shifts what every later field and
  // record receives.
  const random = createRandom(131)
  const createRequest = (): FieldValues => {
    // The length is drawn first because the last day is worked out from it. Both ends count: 3
    // days from 10 June end on 12 June, hence days - 1 below, in step with INCLUDE_LAST_DAY in the
    // formula.
    const days = random.between(1, 9)
    const from = today.add(random.between(-60, 60), 'day')
    return {
      reason: random.pick(reasons),
      kind: [random.pick(['holiday', 'holiday', 'sick'])],
      from: from.format('YYYY-MM-DD'),
      until: from.add(days - 1, 'day').format('YYYY-MM-DD'),
      days,
      deputy: [random.pick(['grace', 'budi', 'priya'])],
    }
  }

  // References are written as worksheet id, hyphen, field key, for example requests-from. Renaming
  // the id or a key means changing these strings in the formula, the start limit of until, and the
  // views too, as the compiler does not connect them.
  return {
    id: 'requests',
    name: 'Leave requests',
    icon: 'naozhong',
    section: 'leave-main',
    fields: {
      reason: { type: 'TEXT', name: 'Reason', titleFlag: true, required: true },
      kind: {
        type: 'SINGLE_SELECT',
        name: 'Kind',
        extra: {
          present: 'LIST',
          colorful: true,
          options: [
            option('holiday', 'Holiday', '#00D99A', { defaultFlag: true }),
            option('sick', 'Sick', '#FA6F32'),
          ],
        },
      },
      from: { type: 'DATE', name: 'From', required: true, extra: { dateFormatter: 'DAY' } },
      until: {
        type: 'DATE',
        name: 'Until',
        required: true,
        extra: {
          dateFormatter: 'DAY',
          enableStartTime: true,
          startTime: { type: 'CUSTOM', custom: '<requests-from>' },
        },
      },
      days: {
        type: 'FORMULA',
        name: 'Days',
        extra: {
          dataType: 'DATE',
          computeType: 'DURATION',
          format: 'INCLUDE_LAST_DAY',
          unit: 'DAY',
          point: 0,
          startValue: {
            type: 'CUSTOM',
            custom: '<requests-from>',
            extra: [{ componentId: 'requests-from' }],
          },
          endValue: {
            type: 'CUSTOM',
            custom: '<requests-until>',
            extra: [{ componentId: 'requests-until' }],
          },
        },
      },
      deputy: { type: 'MEMBER', name: 'Stand-in' },
    },
    views: [
      { name: 'All requests', sort: 'requests-from,DESC' },
      {
        name: 'Who is away',
        type: 'CALENDAR',
        extra: {
          startDateComponentId: 'requests-from',
          endDateComponentId: 'requests-until',
          calendarShowType: 'FIELD',
          styleComponentId: 'requests-kind',
        },
      },
    ],
    records: Array.from({ length: 24 }, createRequest),
  }
}
