/*
 * Signs in to the demo, fetches a worksheet and its records over the API, and runs the client's
 * own field validation on the values. Seeded data that breaks a field rule therefore fails here,
 * not when somebody saves the record.
 */
import { expect, it } from 'vitest'
import type { Worksheet, WorksheetRecord } from '../../src/api/types/worksheets.ts'
import { WorksheetModel } from '../../src/core/fields/index.ts'
import { registerNumberingPlans } from '../../src/core/numberingPlans.ts'
import { startDemo } from '../testClient.ts'

const base = '/worksheet/api/v1/t/worksheets'

it.each(['staff', 'orders', 'customers', 'requests', 'tasks'])(
  'the records of "%s" keep the rules of their fields, so they can be saved',
  async (id) => {
    registerNumberingPlans()
    const call = await startDemo().signIn('grace', 'harbour')
    const { components }: Worksheet = (await call(`GET ${base}/${id}`)).body.data
    const records: WorksheetRecord[] = (await call(`GET ${base}/${id}/records`)).body.data.records
    const fields = new WorksheetModel(
      { components },
      { locale: 'en-us', translate: (key) => key, now: () => new Date(), timeZone: 'UTC' },
    ).components
    const errors = records.flatMap((record) =>
      fields.map((field) => field.validate(record.fields[field.id] ?? null)),
    )
    expect(errors.filter(Boolean)).toEqual([])
    // An empty list would pass the check above too, so at least one value must have been
    // validated.
    expect(errors.length).toBeGreaterThan(0)
  },
)
