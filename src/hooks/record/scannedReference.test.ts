// @vitest-environment happy-dom
import { beforeAll, expect, it } from 'vitest'
import { RequestFailure } from '@/api/client/requestFailure'
import type { PageResult } from '@/api/types/replies'
import type { WorksheetRecord } from '@/api/types/worksheets'
import { createComponentModel, type Component } from '@/core/fields'
import { coreContext, setAppLocale } from '@/locales'
import { resolveScannedReference } from './scannedReference'

beforeAll(() => setAppLocale('en-us'))

/**
 * The order matters: "12" stands before "1", so a search for "1" brings 12, 1 and 31, and only the
 * exact comparison picks the right one.
 */
const records = ['12', '1', '2', '31'].map((id) => ({
  id,
  rowId: `row-${id}`,
  title: id,
  fields: { name: id },
}))

/** Finds records by id, but for one that is only offered, and by a text that their title contains. */
const access = {
  async findRecord(_worksheetId: string, id: string) {
    const record = records.find((each) => each.id === id)
    // A 404 is one of the two refusals that findNamed turns into undefined, which sends the lookup
    // on to findLinkedRecords. Another status would be thrown on.
    if (!record || id === '31') throw new RequestFailure(404, {})
    return record
  },
  async findLinkedRecords(_worksheetId: string, _fieldId: string, { filters }: { filters?: string | null }) {
    const [condition] = JSON.parse(filters!)
    // Without a condition the text is empty, which each title contains, so the lookup by id gets
    // all four records to choose from.
    const found = records.filter(({ title }) => title.includes(condition?.value.value[0].text ?? ''))
    return { records: found, total: found.length } as PageResult<WorksheetRecord>
  },
}

const several: Partial<Component> = { referenceRecordType: 'MULTIPLE', scanInputComponentIds: ['name'] }
const one: Partial<Component> = { referenceRecordType: 'SINGLE', scanInputComponentIds: ['name'] }
const link = 'https://site.example/m/pages/scan-code/redirect?recordId=2&componentId=code&worksheetId=goods'

// Each row holds a name, the field's settings, the scanned text, the ids linked before and the ids
// expected after. For "id-row-31", findRecord knows no such id, so the record is found among the
// candidates by its rowId. For "1" with 1 linked already, the exact match leaves only 1, which is
// no news, so 12 isn't taken instead.
it.each<[string, Partial<Component>, string, string[], string[] | undefined]>([
  ['a record’s code is added to the others', several, 'id-2', ['1'], ['1', '2']],
  ['a record’s code takes the place of the only one', one, 'id-2', ['1'], ['2']],
  ['a link names its record', one, link, [], ['2']],
  ['so does one that was sent', one, 'https://site.example/m/share/record?recordId=2', [], ['2']],
  ['a record that may only be chosen is found, too', one, 'id-row-31', [], ['31']],
  ['a link without a record changes nothing', one, '/scan-code/redirect?recordId=', ['1'], undefined],
  ['nor does the code of a record that is gone', one, 'id-99', ['1'], undefined],
  ['a text finds the record that has it, not one that holds it too', several, '1', ['2'], ['2', '1']],
  ['nor does that one come when the right one is there', several, '1', ['1'], undefined],
  ['a part finds the first record that isn’t there yet', several, '3', ['1'], ['1', '31']],
  ['what is there already stays alone', several, 'id-1', ['1'], undefined],
  ['an unknown text changes nothing', one, 'identity', ['1'], undefined],
  [
    'without a field to search in, a text links nothing',
    { referenceRecordType: 'SINGLE' },
    '1',
    [],
    undefined,
  ],
  ['the record’s id itself may be the text', { scanInputComponentIds: ['rowId'] }, '12', [], ['12']],
])('%s', async (_, settings, text, current, expected) => {
  const field = createComponentModel({ id: 'goods', type: 'REFERENCE_RECORD', ...settings }, coreContext)
  // This keeps the order of records, not of current, which makes no difference while a case links
  // one record at most.
  const linked = records.filter(({ id }) => current.includes(id))
  const result = await resolveScannedReference(field, text, {
    access,
    worksheetId: 'counts',
    current: linked,
  })
  // The order counts: what was linked comes first, the added record last. An undefined result
  // stays undefined.
  expect(result?.map(({ id }) => id)).toEqual(expected)
})
