// @vitest-environment happy-dom
import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import type { Worksheet } from '@/api/types/worksheets'
import type { ActionWriteRule } from '@/core/actions'
import type { Component, FieldValues } from '@/core/fields'
import type { RecordAccess } from '../access/recordAccess'
import { createFormStore } from '../form/formStore'
import { useActionForm } from './useActionForm'

// Vitest hoists these mocks above the imports, so useActionForm already gets the stubs. With no
// kept typing to take, each form begins from the record and the rules alone.
vi.mock('../form/keptTyping', () => ({ useKeptTyping: () => () => undefined }))
vi.mock('../record/followLinks', () => ({ followLinks: () => undefined }))

/**
 * "b" is chosen by default, so a result of ["a"] can only come from the rule: the text "A" is
 * matched to the option whose value is "A".
 */
const options = ['a', 'b'].map((key) => ({ key, value: key.toUpperCase(), defaultFlag: key === 'b' }))
/**
 * `salary` can't be read and has a default of its own. A template that names it must come to
 * nothing, neither to "A for " nor to "A for usual".
 */
const worksheets: Record<string, Component[]> = {
  tasks: [
    { id: 'name', type: 'TEXT' },
    { id: 'grade', type: 'TEXT' },
    {
      id: 'salary',
      type: 'TEXT',
      readable: false,
      defaultValue: { type: 'CUSTOM', custom: 'usual', extra: [] },
    },
  ],
  clients: [
    { id: 'client', type: 'TEXT' },
    { id: 'grades', type: 'SINGLE_SELECT', extra: { options } },
  ],
}
/**
 * `parent` has the same fields as `task` but other values, which shows whose grade is taken: "A"
 * is from the page, "B" would be its own.
 */
const records: Record<string, FieldValues> = {
  task: { name: 'Paint', grade: 'A', createdBy: [{ id: 'ann', nickname: 'Ann' }] },
  parent: { name: 'House', grade: 'B' },
  ada: { client: 'Ada', grades: ['b'] },
}

/**
 * The record on the page is `task` in each case; the arguments choose only the record that is
 * filled in, or a new one without an id.
 */
async function open(worksheetId: string, recordId: string | undefined, writeComponents: ActionWriteRule[]) {
  const find = (id: string) => ({ id, components: worksheets[id]! }) as Worksheet
  const access = {
    isMember: true,
    source: { currentUser: null },
    findWorksheet: async (id: string) => ({ worksheet: find(id) }),
    findRecord: async (_: string, id: string) => ({ id, rowId: id, fields: records[id] }),
  } as unknown as RecordAccess
  const setup = { access, worksheet: find('tasks'), state: 'edit' as const }
  const shown = createFormStore({ ...setup, recordId: 'task', values: records.task })
  const action = { id: 'act', name: 'Act', icon: '', color: '', showType: 'ALWAYS' as const, writeComponents }
  // Gives the composable a scope to register its watchers in, as no component is mounted.
  const { form, load } = effectScope(true).run(() =>
    useActionForm(access, shown, action, { worksheetId, recordId }),
  )!
  // Loading doesn't wait for a new record's defaults, so the form has to settle before its values
  // are read.
  await load()
  await form.value!.settled()
  return form.value!
}

const take = (componentId: string, custom: string): ActionWriteRule => ({
  componentId,
  type: 'REWRITE',
  value: { custom },
})

it.each<[string, string, string | undefined, ActionWriteRule[], FieldValues]>([
  ['itself', 'tasks', 'task', [take('name', '<grade>')], { name: 'A' }],
  ['a linked record', 'clients', 'ada', [take('client', '<name>')], { client: 'Paint' }],
  [
    'a linked record, of what every record has',
    'clients',
    'ada',
    [take('client', '<createdBy>')],
    { client: 'Ann' },
  ],
  ['a linked choice', 'clients', 'ada', [take('grades', '<grade>')], { grades: ['a'] }],
  ['a record of its own kind', 'tasks', 'parent', [take('grade', '<grade>')], { grade: 'A', name: 'House' }],
  ['a new record', 'clients', undefined, [take('client', '<name>')], { client: 'Paint' }],
  ['a new record of its own kind', 'tasks', undefined, [take('grade', '<grade>')], { grade: 'A' }],
  // What there is no value for isn't emptied.
  ['nothing', 'clients', 'ada', [take('client', '<gone>')], { client: 'Ada' }],
  ['no half of a text', 'tasks', 'task', [take('name', '<grade> for <salary>')], { name: 'Paint' }],
])(
  'an action takes over values of the record on the page into %s',
  async (_, ...[worksheet, record, rules, filled]) => {
    // Compares just the fields that a case names. With `parent`, the grade turns from "B" to "A"
    // while the name stays "House".
    expect(await open(worksheet, record, rules).then(({ values }) => values)).toMatchObject(filled)
  },
)
