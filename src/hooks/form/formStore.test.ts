// @vitest-environment happy-dom
import { delay } from 'es-toolkit'
import { beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { RequestFailure } from '@/api/client/requestFailure'
import type { ComponentPermission, RecordQuery, Worksheet } from '@/api/types/worksheets'
import {
  writeNewWords,
  type Component,
  type ComponentModel,
  type FieldValues,
  type SubFormRow,
} from '@/core/fields'
import type { BusinessRule } from '@/core/rules/businessRules'
import { setAppLocale } from '@/locales'
import type { FormSetup } from './formSetup'
import { createFormStore } from './formStore'
import { readTyping } from './keptTyping'

// The expected messages further down are English texts that come out of the locale, such as "a no
// repetition allowed", so the language has to be set before a form is checked. What the call
// returns goes back to the runner, which waits for it if it is a promise.
beforeAll(() => setAppLocale('en-us'))

/**
 * The name equals the id, so a message that names its field can be told in advance: field "a"
 * gives "a cannot exceed 6 characters". `others` comes last and may replace even the type, as
 * tests do that turn this into a REFERENCE_RECORD.
 */
const text = (id: string, others: Partial<Component> = {}): Component => ({
  id,
  type: 'TEXT',
  name: id,
  ...others,
})
/**
 * A default value that takes over another field. copyOf('a') gives the text "<a>" and names "a"
 * once more in `extra`. A field with it follows: when "a" goes from "1" to "2", so does the copy.
 */
const copyOf = (id: string) => ({ type: 'CUSTOM' as const, custom: `<${id}>`, extra: [{ componentId: id }] })
const options = ['a', 'b', 'c'].map((key) => ({ key, value: key.toUpperCase() }))

/** A rule that fires while `componentId` holds "x". */
function whenX(
  componentId: string,
  type: 'HIDE' | 'READONLY' | 'REQUIRED' | 'ERROR',
  target: string,
): BusinessRule {
  const value = { type: 'STATIC' as const, value: [{ text: 'x' }] }
  // Tests that need another condition spread this one and put EMPTY or NOT_EMPTY in the place of
  // EQUAL. The componentType then stays TEXT, even where the id belongs to a sub-form or to links.
  const conditions = [{ componentId, componentType: 'TEXT' as const, filterType: 'EQUAL' as const, value }]
  const actions = [{ type, message: 'Refused', componentIds: [{ componentId: target }] }]
  return { enable: true, conditions, actions }
}

/** A member whose organization is empty, unless an example says more. */
function accessWith({ isFree = async () => true, source = {}, ...others }: AccessExample) {
  // `source` from the example is spread over these two, member by member, so an example that
  // brings just `findRecords` still has a `currentUser`. There is no default for
  // `findLinkedRecords`: a test whose form has to load rows hands it in, or names the sub-form in
  // `knownRows`.
  const emptySource = { currentUser: null, findRecords: async () => [] }
  return { isMember: true, isFree, ...others, source: { ...emptySource, ...source } } as FormSetup['access']
}
/**
 * Partial reaches one level deep. Without taking `source` out and making it partial by itself, an
 * example would have to give a complete source as soon as it gives one member.
 */
type AccessExample = Partial<Omit<FormSetup['access'], 'source'>> & {
  source?: Partial<FormSetup['access']['source']>
}

/**
 * Opens a saved record "r1" of worksheet "w" unless told otherwise. A test of a new record has to
 * pass `state: 'create'`, since startValues gives defaults to new records and takes an edited one
 * as it is.
 */
function open(
  components: Component[],
  values: FieldValues = {},
  others: Partial<FormSetup & Worksheet> = {},
) {
  // Rules, permissions and views belong to the worksheet and not to the setup, so they are taken
  // out here. The rest is spread last: a test that passes its own `worksheet` replaces the whole
  // of it, with the components given as the first argument.
  const { businessRules, worksheetPermission, views, ...setup } = others
  return createFormStore({
    state: 'edit',
    recordId: 'r1',
    values,
    worksheet: { id: 'w', components, businessRules, worksheetPermission, views } as Worksheet,
    access: accessWith({}),
    ...setup,
  })
}

/**
 * `errorOf` wants the field's model and not its id. The exclamation mark only quiets the type
 * checker, so the id has to be one that the form has.
 */
const field = (form: ReturnType<typeof open>, id: string) => form.model.registry.get(id)!

describe('the rows of a sub-form', () => {
  const columns = [
    {
      id: 'colour',
      type: 'SINGLE_SELECT' as const,
      extra: { options, present: 'DROPDOWN', addOption: true },
    },
  ]
  const lines: Component = { id: 'lines', type: 'SUBFORM', referenceWorksheetComponents: columns }
  // The record itself holds just the number of these rows, 250. The rows have to be fetched in
  // pages, and several tests depend on what happens between opening the form and their arrival.
  const stored = Array.from({ length: 250 }, (_, index) => ({
    id: `${index}`,
    rowId: `${index}`,
    fields: {},
  }))
  // Pages count from 1. With a size of 100, page 3 cuts from 200 to 300 and gives the last 50
  // rows, while `total` stays 250 on every page and tells the caller when it has them all.
  const findLinkedRecords = async (_: string, __: string, { page, size }: RecordQuery) => ({
    records: stored.slice((page - 1) * size, page * size),
    total: stored.length,
  })

  async function openOrder(components: Component[] = []) {
    const form = open([lines, ...components], { lines: 250 }, { access: accessWith({ findLinkedRecords }) })
    // The assertion is tried again until it holds. Tests that spread `form.values.lines` need
    // this: before the rows have come there is no list of 250 to add to.
    await vi.waitFor(() => expect(form.values.lines).toHaveLength(250))
    return form
  }

  it('are all there, once, and no change', async () => {
    // `isEdited` compares the current values with the saved ones. The fetched rows take the place
    // of the number 250, so they must reach both sides; if they reached the current values alone,
    // merely opening a record would count as an edit.
    expect((await openOrder()).isEdited).toBe(false)
  })

  it('are waited for by whatever reads them, and asked for once more', async () => {
    // The first request fails with a 500, and the later ones go through to the 250 rows. The form
    // has to ask again by itself, since the test does nothing for it but validate.
    const findRows = vi.fn(findLinkedRecords).mockRejectedValueOnce(new RequestFailure(500, {}))
    const value = { type: 'FORMULA' as const, formula: '<lines> * <boxes>' }
    const parcels: Component = { id: 'parcels', type: 'DIGIT', defaultValue: value }
    const rule = whenX('lines', 'ERROR', 'boxes')
    // The rule puts an error on "boxes" while "lines" is empty. Until the rows have come nobody
    // knows whether it is, which makes this the condition that would fire wrongly if rows on their
    // way were taken for no rows.
    const conditions = [{ ...rule.conditions![0]!, filterType: 'EMPTY' as const }]
    const form = open(
      [{ ...lines, required: true }, { id: 'boxes', type: 'DIGIT' }, parcels],
      {},
      {
        access: accessWith({ findLinkedRecords: findRows }),
        businessRules: [{ ...rule, conditions }],
      },
    )
    form.setValue('boxes', '2', 'user')
    // Right after the change the rows are still being asked for. Neither the rule nor the required
    // sub-form may complain yet.
    expect(form.errorOf(field(form, 'boxes'))).toBe('')
    // Validating waits for the rows, so the answer rests on 250 of them: "lines" is filled, the
    // rule doesn't fire, and the formula can be worked out.
    expect(await form.validate()).toBe(true)
    // 250 rows times 2 boxes give 500. "lines" isn't among what is sent, because fetching rows
    // changes nothing.
    expect(form.getSubmitValues()).toEqual({ boxes: '2', parcels: '500' })
  })

  it('keep a rule in force while they are loaded anew, as links do that have come with their record', async () => {
    const links = text('links', { type: 'REFERENCE_RECORD', referenceRecordType: 'MULTIPLE' })
    // The rows of "lines" lock field "a", and the links lock field "b". Both conditions ask for
    // NOT_EMPTY, so each lock depends on knowing that there is at least one entry.
    const rules = ['lines', 'links'].map((id, place) => {
      const rule = whenX(id, 'READONLY', ['a', 'b'][place]!)
      return { ...rule, conditions: [{ ...rule.conditions![0]!, filterType: 'NOT_EMPTY' as const }] }
    })
    const fields = [lines, links, text('a'), text('b')]
    const load = (former?: FormSetup['former']) =>
      open(
        fields,
        { lines: 250, links: [{ rowId: '1' }] },
        { former, access: accessWith({ findLinkedRecords }), businessRules: rules },
      )
    const isLocked = (form: ReturnType<typeof open>) => ['a', 'b'].map((id) => !form.flagsOf(id).editable)
    const form = load()
    // At first there are no rows to go by, so "a" is still open. The one link came with the record
    // and is enough to lock "b" at once, even if more links are to follow: the rules go by what
    // has come so far.
    expect(isLocked(form)).toEqual([false, true])
    await vi.waitFor(() => expect(isLocked(form)).toEqual([true, true]))
    // Checked without waiting. The new form has to ask for its rows again, but it goes by those of
    // the former one meanwhile. Otherwise "a" would be open for a moment after each reload, and
    // the user could type into a locked field.
    expect(isLocked(load(form))).toEqual([true, true])
  })

  it('are nobody’s mistake where they are refused', async () => {
    // A 403 is a refusal and not a breakdown. Unlike after a 500, the save isn't held up: the
    // required sub-form counts as no mistake, since its user can't see whether it has rows, and it
    // isn't sent either.
    const access = accessWith({ findLinkedRecords: () => Promise.reject(new RequestFailure(403, {})) })
    const form = open([{ ...lines, required: true }, text('a')], {}, { access })
    form.setValue('a', 'b', 'user')
    expect(await form.validate()).toBe(true)
    expect(form.getSubmitValues()).toEqual({ a: 'b' })
  })

  it('stay typed in a new record when their figures follow it', async () => {
    // The formula mixes both levels: `price` is a column of the row, `rate` a field of the record
    // around it. A change of the rate therefore has to reach into the rows.
    const amount: Component = {
      id: 'amount',
      type: 'FORMULA',
      extra: { computeType: 'CUSTOM', digitValue: { custom: '<price>*<rate>' } },
    }
    const price: Component = { id: 'price', type: 'DIGIT' }
    const order: Component = { ...lines, referenceWorksheetComponents: [price, amount] }
    const form = open([order, { id: 'rate', type: 'DIGIT' }], {}, { state: 'create' })
    form.setValue('lines', [{ rowId: 'T_1', operateType: 'CREATE', price: 5 }], 'user')
    form.setValue('rate', '2', 'user')
    await form.settled()
    // Price 5 times rate 2 gives 10, written into the row that the user has added. The row itself
    // must survive that, and "lines" must still count as changed along with "rate".
    expect([form.values.lines, form.changedIds]).toMatchObject([[{ amount: 10 }], ['lines', 'rate']])
  })

  it('are followed by what was typed before the latest change, also when they are still on their way', async () => {
    const custom = (digitValue: string) => ({ computeType: 'CUSTOM', digitValue: { custom: digitValue } })
    const amount: Component = { id: 'amount', type: 'FORMULA', extra: custom('<rate>*2') }
    const total: Component = {
      id: 'total',
      type: 'SUMMARY',
      referenceRecordId: 'lines',
      referenceComponentId: 'amount',
      extra: { type: 'SUM' },
    }
    // A chain across both levels: the rate decides the amount in each row, the amounts make up the
    // total, and the deposit takes over the total.
    const form = open(
      [
        { ...lines, referenceWorksheetComponents: [amount] },
        { id: 'rate', type: 'DIGIT' },
        total,
        { id: 'deposit', type: 'DIGIT', defaultValue: copyOf('total') },
      ],
      { lines: 250 },
      { access: accessWith({ findLinkedRecords }) },
    )
    form.setValue('rate', '2', 'user')
    // The order of these three changes is the point. The 7 is typed after the first rate and
    // before the second, and the rows haven't come when any of them is made.
    form.setValue('deposit', '7', 'user')
    form.setValue('rate', '3', 'user')
    await form.settled()
    // With a rate of 3 each amount is 6, and 250 of them give 1500. The 7 gives way, because the
    // total changed through something that was typed after it. The total is a number, the deposit
    // its text.
    expect(form.values).toMatchObject({ total: 1500, deposit: '1500' })
  })

  it('that a default replaces are deleted with the next save', async () => {
    const copied: Component = { ...lines, defaultValue: copyOf('template') }
    const form = open(
      [copied, { ...lines, id: 'template' }],
      { lines: 250 },
      { access: accessWith({ findLinkedRecords }) },
    )
    await vi.waitFor(() => expect(form.values.lines).toHaveLength(250))
    form.setValue('template', [{ rowId: 'new' }], 'user')
    // The default value follows the template only after a while. Validating waits for that, so
    // what is to be sent can be read right after it.
    await form.validate()
    const sent = form.getSubmitValues().lines as SubFormRow[]
    // One new row and 250 deleted ones make 251. The saved rows have to go out marked as DELETE,
    // after the new one: leaving them out wouldn't tell the server that they are gone.
    expect([sent.length, sent[0]!.operateType, sent.at(-1)!.operateType]).toEqual([251, 'CREATE', 'DELETE'])
  })

  it('stay when a change is taken back before they are there, though a default value had none for them', async () => {
    // Lets the test decide when the rows arrive. The promise's resolver is handed out through
    // `answer`, and the requests wait for it, so the form can be changed and restored while they
    // are still open.
    let answer = () => {}
    const asked = new Promise<void>((resolve) => (answer = resolve))
    const access = accessWith({
      findLinkedRecords: (...query) => asked.then(() => findLinkedRecords(...query)),
    })
    const fields = [
      { ...lines, defaultValue: copyOf('template') },
      { ...lines, id: 'template' },
    ]
    // `knownRows` says that the rows of "template" are complete in the values. So the form has to
    // ask just for those of "lines", which are held back until `answer` is called.
    const form = open(fields, { template: [{ rowId: 'a' }] }, { access, knownRows: ['template'] })
    form.setValue('template', [], 'user')
    await vi.waitFor(() => expect(form.values.lines).toEqual([]))
    // The order matters: "lines" was emptied by its default value, and is restored before the
    // saved rows have been seen. Their later arrival must fill the list; the empty one mustn't
    // stay as if it had been saved.
    form.restore()
    answer()
    await vi.waitFor(() => expect(form.values.lines).toHaveLength(250))
    expect(form.isEdited).toBe(false)
  })

  it('go out once, also when another is added before the saved ones are back', async () => {
    const added = (rowId: string) => ({ rowId, operateType: 'CREATE' as const })
    const add = (form: ReturnType<typeof open>, rowId: string) =>
      form.setValue('lines', [...(form.values.lines as SubFormRow[]), added(rowId)], 'user')
    const former = await openOrder()
    add(former, 'first')
    // The copy stands for what was sent and accepted, with the row "first" in it. From here on
    // this row is no longer a change, though it still bears its mark CREATE in the values.
    former.acceptSaved({ ...former.values })
    // The record already counts 251 rows, while the lookup still gives the 250 that it knew
    // before. The form has to bridge that with what the former one holds.
    const form = open([lines], { lines: 251 }, { former, access: accessWith({ findLinkedRecords }) })
    // Called without waiting. `add` spreads the present rows, which would throw on the bare number
    // 251, so the form must offer the rows of the former one from the start.
    add(form, 'second')
    await form.validate()
    const sent = form.getSubmitValues().lines as SubFormRow[]
    // Rows without a mark are untouched. If "first" still had its CREATE, the server would make it
    // a second time.
    expect(sent.filter(({ operateType }) => operateType)).toEqual([added('second')])
  })

  it('send words typed into a drop-down as an option', async () => {
    const form = await openOrder()
    // The words stand in the cell in a form of their own until they are sent; then they become an
    // option with a `value`, here "teal". Columns of a row have to be treated as fields of the
    // record are.
    form.setValue('lines', [{ rowId: 'new', operateType: 'CREATE', colour: [writeNewWords('teal')] }], 'user')
    expect(form.getSubmitValues().lines).toMatchObject([{ colour: [{ value: 'teal' }] }])
  })
})

describe('links to other records', () => {
  const link = (id: number) => ({ id: `${id}`, rowId: `${id}`, fields: {} })
  // The list is changed by a test below, and `findLinkedRecords` reads it afresh on each call.
  // That is how a link that was created elsewhere shows up at the next loading.
  const stored = Array.from({ length: 250 }, (_, index) => link(index))
  const links: Component = { id: 'links', type: 'REFERENCE_RECORD', referenceRecordType: 'MULTIPLE' }
  const findLinkedRecords = async (_: string, __: string, { page, size }: RecordQuery) => ({
    records: stored.slice((page - 1) * size, page * size),
    total: stored.length,
  })

  it('are all there, also those that the record left out, and none gets lost by a change', async () => {
    // The record brings 200 of its 250 links. Whoever changed that list before the rest had come
    // would drop 50 links without knowing it.
    const form = open([links], { links: stored.slice(0, 200) }, { access: accessWith({ findLinkedRecords }) })
    expect(form.hasAllRows('links')).toBe(false)
    await vi.waitFor(() => expect(form.hasAllRows('links')).toBe(true))
    expect(form.isEdited).toBe(false)
    form.setValue('links', [...(form.values.links as object[]), link(250)], 'user')
    // 250 saved links and the new one. Links are sent as a complete list, so the 50 that came
    // later have to be in it.
    expect(form.getSubmitValues().links).toHaveLength(251)

    // Another one was created with a link back to this record.
    stored.push(link(251))
    // The server has 251 links now: the first 250 and number 251. Number 250 is known to this form
    // alone and has to be kept, which makes 252.
    await form.loadRows('links')
    expect(form.getSubmitValues().links).toHaveLength(252)
    form.restore()
    // Taking the change back removes number 250 and nothing else. The link that arrived by loading
    // belongs to the saved state by now, so 251 remain.
    expect(form.values.links).toHaveLength(251)
  })

  it('give way to a newer one where there is room for one', async () => {
    const findOther = async () => ({ records: [link(2)], total: 1 })
    const only: Component = { ...links, referenceRecordType: 'SINGLE' }
    const form = open([only], { links: [link(1)] }, { access: accessWith({ findLinkedRecords: findOther }) })
    // The field has room for one link, so the fetched link 2 takes the place of link 1 instead of
    // standing beside it. As it came from the server, the form isn't edited.
    await form.loadRows('links')
    expect([form.values.links, form.isEdited]).toEqual([[link(2)], false])
  })
})

it('after a save holds what the server has made of it, and what was typed meanwhile as a change', () => {
  const fields = [text('a'), text('b'), text('sum')]
  const former = open(fields, { a: '1', b: '1' })
  former.setValue('a', ' 2', 'user')
  // The copy is taken before "b" is typed, as a request carries what was there when it left. With
  // the values read later, "typed" would pass for saved and get lost.
  const sent = { ...former.values }
  former.setValue('b', 'typed', 'user')
  former.acceptSaved(sent)
  // The server has trimmed " 2" to "2". Since " 2" was accepted, the form takes the server's value
  // without calling it a change, and it shows the sum worked out there. Only "b" is left to be
  // sent.
  const form = open(fields, { a: '2', b: '1', sum: 'worked out' }, { former })
  expect([form.values, form.getSubmitValues()]).toMatchObject([
    { a: '2', b: 'typed', sum: 'worked out' },
    { b: 'typed' },
  ])
})

it('goes on after the phone has dropped the window, with what follows from the page that was open above', async () => {
  const fields = [text('a'), text('copy', { defaultValue: copyOf('a') }), text('b')]
  const former = open(fields, { a: '1', copy: '1', b: '1' })
  former.setValue('b', 'typed', 'user')
  // Stands for a page opened from field "a", such as that of a row, that would give "2" if it were
  // done now. Nothing was set in the form itself yet.
  former.editing.above.set('a', () => '2')
  const kept = { key: former.key, savedValues: former.savedValues, ...readTyping(former)! }
  const form = open(fields, { a: '1', copy: '1', b: '1' }, { former: kept })
  await form.settled()
  // The "2" from the page above has been taken over into "a", and its default value has followed
  // into "copy". If just the typed "b" had been kept, the work on the page above would be gone.
  expect(form.getSubmitValues()).toEqual({ a: '2', copy: '2', b: 'typed' })
})

it('sends what was taken back after a save without an answer', () => {
  const form = open([text('a')], { a: '1' })
  // Leaves the form in doubt: "2" was sent with neither an acceptance nor a refusal, and then "1"
  // is typed again. The values equal the saved ones, yet the server may hold "2".
  const resend = () => {
    form.setValue('a', '2', 'user')
    form.markSent(form.getSubmitValues())
    form.setValue('a', '1', 'user')
    return [form.isEdited, form.getSubmitValues()]
  }
  // A field that occurs in something sent counts as changed, whatever its value. So the "1" is
  // sent, which puts the server right in either case.
  expect(resend()).toEqual([true, { a: '1' }])
  // An acceptance ends the doubt, since the server is known to hold "1" now. The second round
  // shows that it starts again with the next unanswered save, and that restoring ends it too.
  form.acceptSaved({ ...form.values })
  expect(form.isEdited).toBe(false)
  expect(resend()).toEqual([true, { a: '1' }])
  form.restore()
  expect(form.isEdited).toBe(false)
})

describe('a record that is loaded anew while its form is used', () => {
  const names = (value: unknown) => (value as { rowId: string }[]).map(({ rowId }) => rowId)

  it('keeps what was changed, takes what somebody else changed, and calculates from both', async () => {
    const digitValue = { custom: '<price>*<number>' }
    const fields: Component[] = [
      { id: 'price', type: 'DIGIT' },
      { id: 'number', type: 'DIGIT' },
      { id: 'sum', type: 'FORMULA', extra: { dataType: 'DIGIT', computeType: 'CUSTOM', digitValue } },
    ]
    // The start is 1 times 1. With the price typed as 5, the former form has come to a sum of 5
    // when the record is loaded anew.
    const former = open(fields, { price: 1, number: 1, sum: 1 })
    former.setValue('price', 5, 'user')
    await former.settled()
    const form = open(fields, { price: 2, number: 3, sum: 6 }, { former })
    await form.settled()
    // The user's price 5 and the colleague's number 3 make 15: neither the former sum 5 nor the
    // loaded 6. Just the price is sent; the sum is calculated and follows from it.
    expect([form.values.sum, form.getSubmitValues()]).toEqual([15, { price: 5 }])
    // Restoring goes back to the price 2 that was loaded last, not to the 1 with which the former
    // form had begun.
    form.restore()
    expect([form.values.price, form.isEdited]).toEqual([2, false])
    // The change has arrived there, and a colleague's with it.
    const latest = open(fields, { price: 5, number: 4, sum: 20 }, { former })
    await latest.settled()
    // The price typed before now equals the loaded one, so nothing is left as a change, and 5
    // times 4 agrees with the loaded sum 20.
    expect([latest.values.sum, latest.changedIds]).toEqual([20, []])
  })

  it('does to the rows, links, options and files that are there now what was done to the former ones', async () => {
    const fields: Component[] = [
      { id: 'lines', type: 'SUBFORM', referenceWorksheetComponents: [text('name')] },
      { id: 'links', type: 'REFERENCE_RECORD', referenceRecordType: 'MULTIPLE' },
      { id: 'choice', type: 'MULTIPLE_SELECT' },
      { id: 'files', type: 'FILE' },
    ]
    // Reassigned further down. `rows`, `files` and `findLinkedRecords` read it when they are
    // called, so the second loading sees the record as it is then.
    let stored = ['a', 'b', 'c']
    const rows = () => stored.map((rowId) => ({ id: rowId, rowId, fields: {} }))
    const files = () => stored.map((id) => ({ id, name: id }))
    const findLinkedRecords = async () => ({ records: rows(), total: stored.length })
    const load = async (former?: FormSetup['former']) => {
      // Four kinds of lists arrive in different ways: rows as a number, links with just the first,
      // options and files complete. Hence the wait below for the rows and the links before
      // anything is changed.
      const values = { lines: stored.length, links: rows().slice(0, 1), choice: stored, files: files() }
      const form = open(fields, values, { former, access: accessWith({ findLinkedRecords }) })
      await vi.waitFor(() => expect(form.hasAllRows('lines') && form.hasAllRows('links')).toBe(true))
      return form
    }

    const former = await load()
    const [first, second, third] = former.values.lines as SubFormRow[]
    const added = { rowId: 'new', operateType: 'CREATE' as const }
    const changed = { ...first, name: 'typed', operateType: 'UPDATE' }
    // Row "a" is changed, "b" deleted, "c" left alone and "new" added. The lists below lose their
    // "b" and gain a "new" as well, so that the same edits can be followed through each kind of
    // list.
    former.setValue('lines', [changed, { ...second, operateType: 'DELETE' }, third, added], 'user')
    former.setValue('choice', ['new', 'a', 'c'], 'user')
    former.setValue('links', [rows()[0], { rowId: 'new' }, rows()[2]], 'user')
    former.setValue('files', [{ id: 'new' }, files()[0], files()[2]], 'user')
    // Meanwhile somebody else has removed "a" and added "d". What is kept from the former form
    // must be the edits and not the lists: otherwise "a" would come back and "d" would vanish.
    stored = ['b', 'c', 'd']
    const form = await load(former)
    // Whoever has changed a row that is gone is told when they save it.
    expect(names(form.values.lines)).toEqual(['b', 'c', 'd', 'a', 'new'])
    expect((form.values.lines as SubFormRow[])[0]!.operateType).toBe('DELETE')
    // A link carries no edits of its own, so "a" simply goes with the server, unlike the changed
    // row. The names are sorted because the order of links isn't part of what is tested.
    expect(names(form.values.links).sort()).toEqual(['c', 'd', 'new'])
    // "new" keeps its place at the front, "b" stays removed, "a" is gone from the server and "d"
    // has come. The files below turn out the same way.
    expect(form.values.choice).toEqual(['new', 'c', 'd'])
    expect(form.values.files).toEqual([{ id: 'new' }, ...files().slice(1)])
  })

  it('shows new rows once that have arrived without an answer', async () => {
    const columns: Component[] = [
      { id: 'amount', type: 'DIGIT' },
      { id: 'product', type: 'REFERENCE_RECORD' },
      { id: 'sum', type: 'FORMULA' },
      // One isn't shown to the user, the other was left to the server.
      { id: 'cost', type: 'DIGIT', readable: false },
      { id: 'rate', type: 'DIGIT' },
    ]
    const fields: Component[] = [{ id: 'lines', type: 'SUBFORM', referenceWorksheetComponents: columns }]
    const tea = { id: '1', rowId: 'tea' }
    // A row as the server gives it: the values stand under `fields`, numbers are numbers, the
    // linked tea has a title, and the sum is worked out. Its id has nothing in common with that of
    // the row that was sent.
    const saved = (rowId: string, amount: number) => ({
      id: rowId,
      rowId,
      fields: { amount, product: [{ ...tea, title: 'Tea' }], sum: 9, rate: 5 },
    })
    // The same row as the form has made it: values on the row itself, the amount as text, no
    // title, a sum of 0. `cost` isn't readable to the user, so the stored row can't confirm it,
    // and `rate: undefined` means that the server fills it in. None of these differences may keep
    // the two from being recognized as one.
    const added = (rowId: string, amount: string): SubFormRow => ({
      rowId,
      operateType: 'CREATE',
      amount,
      product: [tea],
      sum: 0,
      cost: 2,
      rate: undefined,
    })
    let records = [saved('old', 3)]
    const load = async (former?: FormSetup['former']) => {
      const access = accessWith({ findLinkedRecords: async () => ({ records, total: records.length }) })
      const form = open(fields, { lines: records.length }, { former, access })
      await vi.waitFor(() => expect(form.hasAllRows('lines')).toBe(true))
      return form
    }

    const former = await load()
    former.setValue('lines', [records[0], added('T_1', '3'), added('T_2', '4')], 'user')
    // Marks "T_1" and "T_2" as sent without an answer. Only rows sent like this may be looked for
    // among the stored ones.
    former.markSent(former.getSubmitValues())
    // "T_3" is added after the sending. It has the same amount as the colleague's row "theirs",
    // which makes it look as if it had arrived.
    former.setValue('lines', [...(former.values.lines as SubFormRow[]), added('T_3', '5')], 'user')
    records = [...records, saved('first', 3), saved('second', 4), saved('theirs', 5)]
    const form = await load(former)
    // "T_1" has become "first" and "T_2" has become "second", so they aren't shown twice. "theirs"
    // and "T_3" both stay: a row that was never sent can't have arrived, however alike they are.
    expect(names(form.values.lines)).toEqual(['old', 'first', 'second', 'theirs', 'T_3'])
  })
})

it('shows what was changed in a linked record, and keeps what was typed or taken over from it', async () => {
  const [fee, price] = ['fee', 'price'].map((id) => ({ id, type: 'DIGIT' as const, name: id }))
  // The tilde reads through a link: "<price~product>" is the field "price" of the record linked in
  // "product".
  const ofProduct = (id: string) => ({
    type: 'CUSTOM' as const,
    custom: `<${id}~product>`,
    extra: [{ componentId: id, referenceRecordId: 'product' }],
  })
  const fields: Component[] = [
    { id: 'product', type: 'REFERENCE_RECORD', referenceWorksheetComponents: [fee!, price!] },
    { id: 'shownFee', type: 'REFERENCE_FIELD', referenceRecordId: 'product', referenceComponentId: 'fee' },
    { id: 'agreed', type: 'DIGIT', defaultValue: ofProduct('price') },
    { id: 'typed', type: 'DIGIT', defaultValue: ofProduct('price') },
  ]
  const product = (amount: number) => [{ id: 'p', rowId: 'p', fields: { fee: amount, price: amount } }]
  const form = open(fields, { product: product(1), shownFee: 1, agreed: 1, typed: 1 })

  // Says that the linked record was changed elsewhere; the link itself stays the same. That
  // differs from choosing a product, which would bring the default values anew.
  form.renewLinks('product', () => product(2))
  await form.settled()
  // "shownFee" mirrors the linked record and follows to 2. "agreed" took the price over when the
  // product was chosen and stays at 1: a later price must not alter what was agreed. Neither makes
  // the form edited.
  expect([form.values.shownFee, form.values.agreed, form.isEdited]).toEqual([2, 1, false])
  form.setValue('typed', 7, 'user')
  form.renewLinks('product', () => product(3))
  await form.settled()
  expect([form.values.shownFee, form.values.agreed, form.values.typed]).toEqual([3, 1, 7])
})

describe('what is sent', () => {
  it('is what has changed, by whatever cause, and nothing that was taken back', async () => {
    const form = open([text('a'), text('b', { defaultValue: copyOf('a') }), text('c'), text('d')], {
      a: '1',
      b: '1',
      c: 'kept',
    })
    form.setValue('a', '2', 'user')
    form.setValue('c', 'other', 'user')
    form.setValue('c', 'kept', 'user')
    // "d" had no value before. An empty text counts as the same as nothing, so the field isn't
    // sent.
    form.setValue('d', '', 'user')
    expect(await form.validate()).toBe(true)
    // "b" is sent though nobody typed it, since it followed "a". "c" was typed back to "kept" and
    // is no change any more.
    expect(form.getSubmitValues()).toEqual({ a: '2', b: '2' })

    form.setValue('a', '3', 'user')
    form.restore()
    await form.validate()
    // Restoring also takes back what had followed: "b" is "1" again, and validating afterwards
    // doesn't work it out anew from the discarded "3".
    expect([form.isEdited, form.getSubmitValues(), form.values.b]).toEqual([false, {}, '1'])
  })

  it('names a typed-in option the same at a second try', () => {
    const extra = { options, present: 'DROPDOWN', addOption: true }
    const form = open([{ id: 's', type: 'SINGLE_SELECT', extra }])
    form.setValue('s', [writeNewWords('new')], 'user')
    // Both calls have to agree on everything, also on what identifies the new option. If that were
    // made up afresh at each call, a second try after a lost answer could create the option twice.
    expect(form.getSubmitValues()).toEqual(form.getSubmitValues())
  })
})

it('gives a new record its defaults, but not over what the user typed meanwhile', async () => {
  let answer: (records: unknown[]) => void = () => {}
  const findRecords = () => new Promise((resolve) => (answer = resolve))
  const conditions = [{ componentId: 'x', filterType: 'NOT_EMPTY' }]
  const dynamic = { targetWorksheetId: 'o', targetComponentId: 'x', conditions }
  const form = open(
    [
      text('slow', { defaultValue: { type: 'DYNAMIC', dynamic } }),
      text('late', { defaultValue: copyOf('given') }),
      text('given'),
      text('maker', { defaultValue: copyOf('createdBy') }),
    ],
    { given: 'here' },
    {
      state: 'create',
      access: accessWith({
        source: {
          currentUser: { id: 'u', nickname: 'Uma' },
          findRecords: findRecords as never,
          findComponents: async () => [text('x')],
        },
      }),
    },
  )
  // Not awaited yet: the defaults are on their way while the user types into "slow". `filled` ends
  // when the looked-up answer has been dealt with.
  const filled = form.fillDefaults()
  form.setValue('slow', 'typed', 'user')
  await vi.waitFor(() => answer([{ rowId: '1', fields: { x: 'looked up' } }]))
  await filled
  // The looked-up text loses against what was typed. "maker" gives "Uma", because startValues puts
  // the current user into `createdBy` before the record is saved, and a person reads as their
  // nickname in a text.
  expect(form.getSubmitValues()).toEqual({ slow: 'typed', late: 'here', given: 'here', maker: 'Uma' })
})

describe('what is looked up', () => {
  const findRecords = vi.fn()
  const source = { findRecords, findComponents: async () => [text('owed')] }
  // A default value that is looked up: in worksheet "o", find the record whose "name" equals field
  // `by`, and take its "owed". `others` adds to the query, such as the mappers that fill rows.
  const lookUp = (by: string, others = {}) => {
    const value = { type: 'CUSTOM', custom: `<${by}>` }
    const conditions = [{ componentId: 'name', componentType: 'TEXT', filterType: 'EQUAL', value }]
    const dynamic = { targetWorksheetId: 'o', targetComponentId: 'owed', conditions, ...others }
    return { type: 'DYNAMIC' as const, extra: [{ componentId: by }], dynamic }
  }
  /** Lines whose amount reads the record around them, their sum, and a default value that takes that over. */
  const summedUp = (custom: string): Component[] => [
    {
      id: 'lines',
      type: 'SUBFORM',
      referenceWorksheetComponents: [
        text('item'),
        { id: 'amount', type: 'FORMULA', extra: { computeType: 'CUSTOM', digitValue: { custom } } },
      ],
    },
    {
      id: 'total',
      type: 'SUMMARY',
      referenceRecordId: 'lines',
      referenceComponentId: 'amount',
      extra: { type: 'SUM' },
    },
    text('deposit', { defaultValue: copyOf('total') }),
  ]
  // Resetting drops the answers and the counted calls of the test before. `void` matters: the
  // reset gives back the mock, which is a function, and the runner calls a function returned from
  // `beforeEach` as a clean-up.
  beforeEach(() => void findRecords.mockReset())

  it('is asked for again by a save, which waits until nothing old is left', async () => {
    const fields = [
      text('customer'),
      text('owed', { defaultValue: lookUp('customer') }),
      text('note', { defaultValue: copyOf('owed') }),
    ]
    const load = (former?: FormSetup['former']) =>
      open(fields, { customer: 'A', owed: '1', note: '1' }, { former, access: accessWith({ source }) })
    findRecords.mockRejectedValue(new RequestFailure(500, {}))
    const form = load()
    form.setValue('customer', 'B', 'user')
    await form.settled()
    // "owed" still shows what belongs to customer A. Since the new lookup fails, saving is refused
    // rather than sending B with A's figure.
    expect(await form.validate()).toBe(false)

    const renewed = load(form)
    await renewed.settled()
    // The answer changes after the new form has settled, so its first attempt has failed as well.
    // It is the validation that asks once more, and "note" then follows "owed" to "2".
    findRecords.mockResolvedValue([{ rowId: 'b', fields: { owed: '2' } }])
    expect(await renewed.validate()).toBe(true)
    expect(renewed.getSubmitValues()).toEqual({ customer: 'B', owed: '2', note: '2' })
  })

  // Two ways of not being told: no list at all where the worksheet is withheld, and a record
  // without the field where only that is withheld. An empty list would mean something else, namely
  // that nothing was found.
  it.each([
    ['the worksheet', undefined],
    ['the field', [{ rowId: 'b', fields: {} }]],
  ])('is left to the server, with what follows, where its reader isn’t given %s', async (_, found) => {
    findRecords.mockResolvedValue(found)
    const findComponents = async () => [text('owed', { readable: false })]
    const fields = [
      text('customer'),
      text('owed', { defaultValue: lookUp('customer') }),
      text('note', { defaultValue: copyOf('owed') }),
    ]
    const access = accessWith({ source: { ...source, findComponents } })
    const saved = { id: 'x', customer: 'A', owed: '1', note: '1' }
    const [created, changed] = [
      open(fields, {}, { state: 'create', access }),
      open(fields, saved, { access }),
    ]
    for (const form of [created, changed]) form.setValue('customer', 'B', 'user')
    await created.settled()
    // After the phone has dropped the window, another form goes on.
    const resumed = open(fields, {}, { state: 'create', access, former: created })
    for (const form of [created, changed, resumed]) {
      expect(await form.validate()).toBe(true)
      // Neither "owed" nor its follower "note" is sent. Sending the old "1" or an empty value
      // would overwrite what the server is about to work out.
      expect(form.getSubmitValues()).toEqual({ customer: 'B' })
    }
    // The server has to be told that this shall stay.
    changed.setValue('owed', saved.owed, 'user')
    await changed.settled()
    // A save first takes in what others have made of it.
    changed.setValue('owed', saved.owed, 'default')
    for (const form of [changed, open(fields, saved, { access, former: changed })]) {
      expect(form.getSubmitValues()).toMatchObject({ customer: 'B', owed: '1' })
    }
  })

  it('is asked for again before the next change, so that what was typed over a default stays', async () => {
    const note = text('note', { defaultValue: copyOf('owed') })
    const fields = [text('customer'), text('owed', { defaultValue: lookUp('customer') }), note]
    const form = open(fields, {}, { state: 'create', access: accessWith({ source }) })
    findRecords.mockRejectedValueOnce(new RequestFailure(500, {}))
    findRecords.mockResolvedValue([{ rowId: 'a', fields: { owed: '2' } }])
    // The entries come in the order in which they are written: first the customer, whose lookup
    // fails, then the note. The pending lookup is made up for before the note counts as typed, so
    // its result "2" can't replace "typed" afterwards.
    for (const [id, value] of Object.entries({ customer: 'A', note: 'typed' })) {
      form.setValue(id, value, 'user')
      await form.settled()
    }
    form.setValue('customer', 'B', 'user')
    expect(await form.validate()).toBe(true)
    // Customer B is given the same "2" as A. "owed" doesn't change, so "note" has no reason to
    // follow it.
    expect(form.getSubmitValues()).toEqual({ customer: 'B', owed: '2', note: 'typed' })
  })

  it('is asked for once more, not for each letter that was typed offline', async () => {
    const note = text('note', { defaultValue: copyOf('owed') })
    const fields = [text('customer'), text('owed', { defaultValue: lookUp('customer') }), note]
    const form = open(fields, {}, { state: 'create', access: accessWith({ source }) })
    findRecords.mockRejectedValue(new RequestFailure(500, {}))
    form.setValue('customer', 'A', 'user')
    await form.settled()
    form.setValue('note', 'typed', 'user')
    for (const typed of ['An', 'Ann', 'Anna']) form.setValue('customer', typed, 'user')
    await form.settled()

    // The failures so far are wiped from the count along with the failing answer. What is counted
    // below are the requests of the save alone: one for "A", the customer when the note was typed,
    // and one for "Anna", but none for "An" and "Ann".
    findRecords.mockReset().mockResolvedValue([{ rowId: 'a', fields: { owed: '2' } }])
    expect(await form.validate()).toBe(true)
    expect(form.getSubmitValues()).toEqual({ customer: 'Anna', owed: '2', note: 'typed' })
    // What was typed over it stays only if the customer before would have given the same.
    expect(findRecords).toHaveBeenCalledTimes(2)
  })

  it('follows each change of rows, also when the next one takes that back at once', async () => {
    const fields: Component[] = [
      { id: 'lines', type: 'SUBFORM', referenceWorksheetComponents: [text('item')] },
      { id: 'count', type: 'SUMMARY', referenceRecordId: 'lines', referenceComponentId: 'RECORDS' },
      text('owed', { defaultValue: lookUp('count') }),
    ]
    const lines = [{ rowId: 'a', item: 'x' }]
    const form = open(
      fields,
      { lines, count: 1, owed: 'typed' },
      { access: accessWith({ source }), knownRows: ['lines'] },
    )
    findRecords.mockResolvedValue([{ rowId: 'a', fields: { owed: '2' } }])
    // The count goes from 1 to 0 and back to 1 before a lookup can start. Comparing just the
    // beginning with the end would show no change, but the rows were changed, so "owed" is looked
    // up and "typed" gives way.
    form.setValue('lines', [], 'user')
    form.setValue('lines', lines, 'user')
    await form.settled()
    expect(form.values.owed).toBe('2')
  })

  it('is asked for once the user has typed on, also the region of an address', async () => {
    const findArea = vi.fn(async (name: string) => ({ code: name, name }))
    const area: Component = { id: 'area', type: 'AREA', defaultValue: copyOf('city') }
    const access = accessWith({ source: { findArea } })
    const form = open([text('city'), area], {}, { state: 'create', access })
    // The pauses of 20 ms are too short to count as the end of typing. So "C" and "Ce" are passed
    // over, and one request goes out for "Central".
    for (const city of ['C', 'Ce', 'Central']) {
      form.setValue('city', city, 'user')
      await delay(20)
    }
    await form.settled()
    expect(findArea.mock.calls).toEqual([['Central']])
  })

  it('doesn’t keep the first row of a record from following what is typed meanwhile', async () => {
    const amount = { computeType: 'CUSTOM', digitValue: { custom: '<rate>*2' } }
    const fields: Component[] = [
      text('customer'),
      { id: 'rate', type: 'DIGIT' },
      {
        id: 'lines',
        type: 'SUBFORM',
        referenceWorksheetComponents: [{ id: 'amount', type: 'FORMULA', extra: amount }],
      },
      { id: 'count', type: 'SUMMARY', referenceRecordId: 'lines', referenceComponentId: 'RECORDS' },
      text('owed', { defaultValue: lookUp('customer') }),
      text('note', { defaultValue: copyOf('count') }),
    ]
    const access = accessWith({ source })
    const form = open(fields, { rate: 2, lines: [] }, { access, knownRows: ['lines'] })
    findRecords.mockResolvedValue([])
    form.setValue('customer', 'B', 'user')
    // The row comes with the amount 4, right for the rate 2 that held when it was added. The rate
    // 3 typed next has to reach it, though the lookup for the customer is still open: 3 times 2 is
    // 6.
    form.setValue('lines', [{ rowId: 'a', amount: 4 }], 'user')
    form.setValue('rate', 3, 'user')
    await form.settled()
    expect(form.values.lines).toMatchObject([{ amount: 6 }])
  })

  it('doesn’t keep rows that are changed again and again from following what is typed in between', async () => {
    const fields: Component[] = [
      { id: 'rate', type: 'DIGIT' },
      ...summedUp('<rate>*2'),
      { id: 'count', type: 'SUMMARY', referenceRecordId: 'lines', referenceComponentId: 'RECORDS' },
      text('owed', { defaultValue: lookUp('count') }),
    ]
    const form = open(
      fields,
      { rate: 2, lines: [] },
      { access: accessWith({ source }), knownRows: ['lines'] },
    )
    findRecords.mockResolvedValue([])
    const lines = ['a', 'b', 'c'].map((rowId) => ({ rowId, amount: 4 }))
    form.setValue('lines', lines.slice(0, 1), 'user')
    form.setValue('lines', lines.slice(0, 2), 'user')
    form.setValue('rate', 3, 'user')
    await delay(20)
    form.setValue('deposit', 'typed', 'user')
    // These rows again carry the amount 4 from the old rate. Replacing the list mustn't lose the
    // rate 3 that was typed before, so each amount has to end at 6.
    form.setValue('lines', lines, 'user')
    await form.settled()
    expect(form.values.lines).toMatchObject(lines.map(({ rowId }) => ({ rowId, amount: 6 })))
    // Three rows of 6 give 18. The deposit follows although it was typed, because the third row
    // was added after it and changes the sum.
    expect(form.values).toMatchObject({ total: 18, deposit: '18' })
  })

  it('leaves what was typed over a default value, where a row is changed meanwhile that adds up to the same', async () => {
    const fields: Component[] = [
      text('customer'),
      { id: 'rate', type: 'DIGIT', defaultValue: lookUp('customer') },
      ...summedUp('<rate>*2'),
    ]
    const lines = [{ rowId: 'a', item: 'x', amount: 2 }]
    const saved = { customer: 'A', rate: 1, lines, total: 2, deposit: '2' }
    const form = open(fields, saved, { access: accessWith({ source }), knownRows: ['lines'] })
    findRecords.mockResolvedValue([{ rowId: 'b', fields: { owed: '5' } }])
    form.setValue('customer', 'B', 'user')
    form.setValue('deposit', 'typed', 'user')
    // Just the item is changed; the amount is still 2 and the total as well. So this change, the
    // one made after the deposit was typed, gives the deposit no reason to follow.
    form.setValue('lines', [{ ...lines[0]!, item: 'y' }], 'user')
    await form.settled()
    // The lookup gives the rate 5, hence the amount and the total 10. That goes back to the
    // customer, who was changed before the deposit was typed, so "typed" stays.
    expect(form.values).toMatchObject({ total: 10, lines: [{ item: 'y', amount: 10 }], deposit: 'typed' })
  })

  it('is followed by what was taken over from the sum of many rows, also when these come late', async () => {
    const fields: Component[] = [
      text('name'),
      text('taken'),
      { id: 'rate', type: 'DIGIT', defaultValue: copyOf('taken') },
      ...summedUp('<rate>*2'),
    ]
    let answer = () => {}
    const asked = new Promise<void>((resolve) => (answer = resolve))
    const records = Array.from({ length: 8 }, (_, index) => ({
      id: `${index}`,
      rowId: `${index}`,
      fields: { amount: 2 },
    }))
    // The comma first waits for `answer` and then yields the records, so the rows come after the
    // changes below.
    const access = accessWith({ source, findLinkedRecords: async () => (await asked, { records, total: 8 }) })
    const saved = { taken: '1', rate: 1, lines: 8, total: 16, deposit: '16' }
    // What the former form had come to: 8 rows at a rate of 2 give 8 times 4, which is 32, and the
    // deposit had taken that over. The saved state is 8 times 2, which is 16.
    const values = { ...saved, taken: '2', rate: '2', total: 32, deposit: '32' }
    const form = open(fields, saved, { access, former: { key: 'k', savedValues: saved, values } })
    for (const name of ['A', 'An', 'Ann']) form.setValue('name', name, 'user')
    form.setValue('taken', '3', 'user')
    await delay(20)
    answer()
    await form.settled()
    // "taken" 3 makes the rate 3, each amount 6 and the total 48. The deposit of 32 was taken over
    // and not typed, so it has to go along. The typing into "name" before mustn't pin it down.
    expect(form.values).toMatchObject({ total: 48, deposit: '48' })
  })

  it('leaves the figures of rows as they are, where these follow nothing that has changed', async () => {
    // The cost isn't readable here, so the price can't be worked out in this form. Doing it anyway
    // would replace the stored 4 with a figure made from nothing. The change of the item is no
    // reason to touch it.
    const price = { computeType: 'CUSTOM', digitValue: { custom: '<cost>*2' } }
    const columns: Component[] = [
      text('item'),
      { id: 'cost', type: 'DIGIT', readable: false },
      { id: 'price', type: 'FORMULA', extra: price },
    ]
    const fields: Component[] = [
      text('customer'),
      { id: 'lines', type: 'SUBFORM', referenceWorksheetComponents: columns },
      { id: 'count', type: 'SUMMARY', referenceRecordId: 'lines', referenceComponentId: 'RECORDS' },
      text('owed', { defaultValue: lookUp('customer') }),
      text('note', { defaultValue: { type: 'CUSTOM', custom: '<owed><count>' } }),
    ]
    const lines = [{ rowId: 'a', item: 'x', price: 4 }]
    const form = open(fields, { lines }, { access: accessWith({ source }), knownRows: ['lines'] })
    findRecords.mockResolvedValue([])
    form.setValue('customer', 'B', 'user')
    form.setValue('lines', [{ ...lines[0]!, item: 'y' }], 'user')
    await form.settled()
    expect(form.values.lines).toMatchObject([{ item: 'y', price: 4 }])
  })

  it('doesn’t hold up sums and texts, however long it takes', async () => {
    const fields: Component[] = [
      { id: 'lines', type: 'SUBFORM', referenceWorksheetComponents: [text('item')] },
      { id: 'count', type: 'SUMMARY', referenceRecordId: 'lines', referenceComponentId: 'RECORDS' },
      text('owed', { defaultValue: lookUp('count') }),
    ]
    const form = open(
      fields,
      { lines: [], count: 0 },
      { access: accessWith({ source }), knownRows: ['lines'] },
    )
    let answer = () => {}
    // One promise serves every call and stays open until `answer` is called. The resolver is there
    // at once, since a promise runs its function while it is being made.
    findRecords.mockReturnValue(new Promise((resolve) => (answer = () => resolve([]))))
    const lines = ['a', 'b', 'c'].map((rowId) => ({ rowId, item: 'x' }))
    for (const count of [1, 2, 3]) {
      form.setValue('lines', lines.slice(0, count), 'user')
      // Each count has to appear while the lookup that depends on it is still waiting. If sums
      // stood in line behind lookups, this would run out of time at the first row.
      await vi.waitFor(() => expect(form.values.count).toBe(count))
    }
    answer()
    await form.settled()
    expect(form.values.count).toBe(3)
  })

  it('is followed by what sums up the rows that read it, also when a linked record changes meanwhile', async () => {
    const fields: Component[] = [
      text('customer'),
      { id: 'link', type: 'REFERENCE_RECORD' },
      text('owed', { defaultValue: lookUp('customer') }),
      ...summedUp('<owed>*2'),
    ]
    const form = open(
      fields,
      { customer: 'A', owed: '1', lines: [{ rowId: 'a', amount: 2 }], total: 2, deposit: '2' },
      { access: accessWith({ source }), knownRows: ['lines'] },
    )
    findRecords.mockResolvedValue([{ rowId: 'b', fields: { owed: '5' } }])
    form.setValue('customer', 'B', 'user')
    // Renews a link that has nothing to do with the lookup, and gives it back unchanged. The work
    // that is waiting for the customer's answer mustn't be dropped over it: "owed" 5 still leads
    // to the amount 10, the total 10 and the deposit "10".
    form.renewLinks('link', (links) => links)
    await form.settled()
    expect(form.values).toMatchObject({ total: 10, deposit: '10' })
  })

  describe('after the phone has dropped the window', () => {
    // Passing through JSON leaves what a store can keep: functions and members that are undefined
    // are lost. What goes on in the next form has to be recoverable from plain data.
    const dropped = (form: ReturnType<typeof open>) => {
      const kept = { key: form.key, savedValues: form.savedValues, ...readTyping(form)! }
      return JSON.parse(JSON.stringify(kept)) as FormSetup['former']
    }
    beforeEach(() => void findRecords.mockResolvedValue([{ rowId: 'b', fields: { owed: '3' } }]))

    it('is followed by rows, and by what was taken over from their sum before', async () => {
      const fields: Component[] = [
        text('customer'),
        { id: 'rate', type: 'DIGIT', defaultValue: lookUp('customer') },
        ...summedUp('<rate>*2'),
      ]
      const lines = ['a', 'b'].map((rowId) => ({ rowId, amount: 2 }))
      const load = (former?: FormSetup['former']) =>
        open(
          fields,
          { customer: 'A', rate: 1, lines: lines.slice(0, 1), total: 2, deposit: '2' },
          { former, access: accessWith({ source }), knownRows: ['lines'] },
        )
      const form = load()
      form.setValue('lines', lines, 'user')
      await form.settled()
      form.setValue('customer', 'B', 'user')
      // Dropped right after the customer was changed, before the lookup is answered. The kept data
      // has to say that the rate is still awaited, and that the deposit was taken over from the
      // sum and not typed.
      const renewed = load(dropped(form))
      await renewed.settled()
      // The rate "3" makes 6 in each of the two rows and 12 in total, and the deposit goes along
      // from 4 to 12.
      expect(renewed.values).toMatchObject({ rate: '3', total: 12, deposit: '12' })
    })

    it('doesn’t take the place of what was typed there', async () => {
      const fields = [
        text('street'),
        text('shop', { defaultValue: lookUp('street') }),
        text('customer'),
        text('rate', { defaultValue: lookUp('customer') }),
        text('note', { defaultValue: copyOf('rate') }),
      ]
      const load = (former?: FormSetup['former']) =>
        open(fields, {}, { state: 'create', former, access: accessWith({ source }) })
      const form = load()
      const typed = { street: 'Pier 7', note: 'typed', customer: 'B', rate: '7' }
      // There is no pause between the changes, so the lookups for the street and for the customer
      // are both open when the window is dropped. The rate "7" is typed after its customer and has
      // to win over the "3" that is looked up later.
      for (const [id, value] of Object.entries(typed)) form.setValue(id, value, 'user')
      const renewed = load(dropped(form))
      await renewed.settled()
      expect(renewed.values.rate).toBe('7')
    })

    it('leaves what was typed over a default value that is the same as before', async () => {
      const extra = [{ componentId: 'name' }, { componentId: 'owed' }, { componentId: 'link' }]
      const fields = [
        text('link', { type: 'REFERENCE_RECORD', referenceRecordType: 'SINGLE' }),
        text('name'),
        text('customer'),
        text('owed', { defaultValue: lookUp('customer') }),
        text('note', { defaultValue: { type: 'CUSTOM', custom: '<name><owed><link>', extra } }),
      ]
      // "owed" is "3" already, and the lookup for customer B gives "3" again. Such a result is no
      // change, so the note that was typed over its default value has to stay.
      const saved = { link: [{ id: 'l', rowId: 'l', title: 'x', fields: {} }], owed: '3' }
      const load = (former?: FormSetup['former']) =>
        open(fields, saved, { former, access: accessWith({ source }) })
      const form = load()
      const typed = { name: 'Ann', note: 'typed', customer: 'B' }
      for (const [id, value] of Object.entries(typed)) form.setValue(id, value, 'user')
      const renewed = load(dropped(form))
      await renewed.settled()
      expect(renewed.values).toMatchObject({ owed: '3', note: 'typed' })
      // A new title in the linked record alters what the default of the note would read, but it
      // isn't a new choice of link, so "typed" stays once more.
      renewed.renewLinks('link', (links) => links.map((link) => ({ ...link, title: 'y' })))
      await renewed.settled()
      expect(renewed.values.note).toBe('typed')
    })
  })

  it('lets a link that is changed twice meanwhile bring its default value', async () => {
    const discount = {
      type: 'CUSTOM' as const,
      custom: '<rate~customer>',
      extra: [{ componentId: 'rate', referenceRecordId: 'customer' }],
    }
    const fields: Component[] = [
      text('customer', {
        type: 'REFERENCE_RECORD',
        referenceRecordType: 'SINGLE',
        referenceWorksheetComponents: [text('rate')],
      }),
      text('discount', { defaultValue: discount }),
      text('owed', { defaultValue: lookUp('discount') }),
      text('street'),
      text('shop', { defaultValue: lookUp('street') }),
    ]
    const form = open(fields, {}, { state: 'create', access: accessWith({ source }) })
    let answer = () => {}
    findRecords.mockResolvedValue([])
    // The first lookup, for the street, gets this open promise; the later ones get the empty list.
    // That keeps work waiting while the link is changed a second time.
    findRecords.mockReturnValueOnce(new Promise((resolve) => (answer = () => resolve([]))))
    const choose = (rate: string) =>
      form.setValue('customer', [{ id: rate, rowId: rate, fields: { rate } }], 'user')
    form.setValue('street', 'Pier 7', 'user')
    form.setValue('discount', '10', 'user')
    choose('1')
    form.setValue('discount', '50', 'user')
    form.setValue('owed', '3', 'user')
    await vi.waitFor(() => expect(findRecords).toHaveBeenCalled())
    // Comes after the discount of 50 was typed, so this choice brings its own rate: the discount
    // ends at "2". The first choice was made before the 50 and couldn't have replaced it.
    choose('2')
    await delay(20)
    answer()
    await form.settled()
    expect(form.values.discount).toBe('2')
  })

  it('doesn’t hold up rows and default values that have nothing to do with it', async () => {
    const size = { computeType: 'CUSTOM', digitValue: { custom: 'LEN(<customer>)' } }
    const fields: Component[] = [
      text('customer'),
      text('owed', { defaultValue: lookUp('customer') }),
      {
        id: 'lines',
        type: 'SUBFORM',
        referenceWorksheetComponents: [{ id: 'size', type: 'FORMULA', extra: size }],
      },
      { id: 'parcels', type: 'DIGIT', defaultValue: { type: 'FORMULA', formula: '<lines>*2' } },
    ]
    const lines = [{ rowId: 'a', size: 0 }]
    const form = open(fields, { lines }, { access: accessWith({ source }), knownRows: ['lines'] })
    // This lookup never ends. The test therefore waits for single values instead of for the whole
    // form to settle.
    findRecords.mockReturnValue(new Promise(() => {}))
    form.setValue('customer', 'Anna', 'user')
    await vi.waitFor(() => expect(findRecords).toHaveBeenCalled())
    // "Anna" has 4 letters, and the rows read the customer directly, so they have no reason to
    // wait for "owed".
    await vi.waitFor(() => expect(form.values.lines).toMatchObject([{ size: 4 }]))
    form.setValue('lines', [...lines, { rowId: 'b' }], 'user')
    // Two rows times 2 give 4, worked out with the lookup still open.
    await vi.waitFor(() => expect(form.values.parcels).toBe('4'))
  })

  it('stays as the user has changed it when the number before it is only written out', async () => {
    // `item` is the column of the rows here and `owed` the field of the record that is found, in
    // line with `targetWorksheetId` in the lookup. A found record with "2" thus gives one row
    // whose item is "2".
    const mappers = [{ sourceComponentId: 'item', targetComponentId: 'owed' }]
    const lines: Component = { id: 'lines', type: 'SUBFORM', referenceWorksheetComponents: [text('item')] }
    const fields = [
      { id: 'price', type: 'DIGIT' as const },
      { ...lines, defaultValue: lookUp('price', { mappers }) },
    ]
    const form = open(fields, {}, { state: 'create', access: accessWith({ source }) })
    findRecords.mockResolvedValue([{ rowId: 'a', fields: { owed: '2' } }])
    form.setValue('price', '1000', 'user')
    await form.settled()
    const changed = (form.values.lines as SubFormRow[]).map((row) => ({ ...row, item: 'typed' }))
    form.setValue('lines', changed, 'user')
    form.setValue('price', '1000.00', 'user')
    await form.settled()
    // "1000" and "1000.00" are the same number, so nothing is looked up again: one request in all,
    // and the row keeps its typed item instead of being replaced.
    expect([form.values.lines, findRecords.mock.calls.length]).toEqual([changed, 1])
  })
})

it('leaves alone what was typed when a new record finds out where it is, and calls nothing of that a change', async () => {
  const follower = { defaultValue: copyOf('place') }
  const form = open(
    [text('place'), text('address', follower), text('label', follower)],
    {},
    { state: 'create' },
  )
  // Sets a value that the form finds out by itself. Default values follow it as they follow
  // typing, but neither it nor they make the form edited, so nobody is asked about losing
  // something they didn't enter.
  form.preset('place', 'here')
  await form.settled()
  expect([form.values.address, form.isEdited]).toEqual(['here', false])
  form.setValue('address', 'typed', 'user')
  form.preset('place', 'there')
  await form.settled()
  // Both fields follow "place". The address was typed over and stays; the label wasn't and goes
  // along to "there".
  expect([form.values.address, form.values.label]).toEqual(['typed', 'there'])
})

it('leaves to the server what is taken from fields that the form’s user isn’t given', async () => {
  const link = text('customer', {
    type: 'REFERENCE_RECORD',
    referenceRecordType: 'SINGLE',
    referenceWorksheetComponents: [text('limit', { readable: false }), text('name')],
  })
  const from = (custom: string) => ({ defaultValue: { type: 'CUSTOM' as const, custom, extra: [] } })
  // "terms" reads the hidden limit and can't be worked out here; "note" reads "terms" and is held
  // back with it. "greeting" reads the name alone and can be filled in.
  const form = open(
    [
      link,
      text('terms', { required: true, ...from('Up to <limit~customer>') }),
      text('note', from('<name~customer>: <terms>')),
      text('greeting', from('Dear <name~customer>')),
    ],
    {},
    { state: 'create' },
  )
  await form.fillDefaults()
  const ada = { id: 'a', rowId: 'a', fields: { name: 'Ada' } }
  form.setValue('customer', [ada], 'user')
  // "terms" is required and empty, yet that is no mistake: it is left to the server, and the user
  // couldn't know what to enter.
  expect(await form.validate()).toBe(true)
  expect(form.getSubmitValues()).toEqual({ customer: ['a'], greeting: 'Dear Ada' })

  form.setValue('terms', 'Cash', 'user')
  await form.settled()
  // Once the user has entered the terms, everything that the note needs is known, so both are
  // sent.
  expect(form.getSubmitValues()).toMatchObject({ terms: 'Cash', note: 'Ada: Cash' })
  // Some are given what a link hides from others.
  form.setValue('customer', [{ ...ada, fields: { name: 'Ada', limit: '5' } }], 'user')
  // This time the link brings its limit. The terms can be worked out after all, and as the
  // customer was chosen after "Cash" was typed, they replace it.
  await form.settled()
  expect(form.getSubmitValues()).toMatchObject({ terms: 'Up to 5', note: 'Ada: Up to 5' })

  // A saved record stays as it was until the server has worked it out.
  const saved = open([...form.fields], { ...form.values, id: 'r1' })
  saved.setValue('customer', [{ id: 'b', rowId: 'b', fields: { name: 'Bo' } }], 'user')
  await saved.settled()
  expect(saved.getSubmitValues()).toEqual({ customer: ['b'], greeting: 'Dear Bo' })
  // The terms and the note still show Ada's values and aren't sent: nothing here can say what they
  // become for Bo, and emptying them would look like a result.
  expect(saved.values).toMatchObject({ terms: 'Up to 5', note: 'Ada: Up to 5' })

  // What no member is told of was taken out of the worksheet, or stands in the record around a row.
  const components = [text('a'), text('b', from('<elsewhere>: <a>'))]
  // The field "elsewhere" isn't in the worksheet. In an ordinary one it is gone and reads as
  // empty, which gives ": 1". In the worksheet of a sub-form whose row was opened by itself it may
  // belong to the record around, so "b" is left to the server.
  for (const [subWorksheetFlag, sent] of [
    [false, { a: '1', b: ': 1' }],
    [true, { a: '1' }],
  ] as const) {
    const opened = open([], {}, { worksheet: { id: 'w', components, subWorksheetFlag } as Worksheet })
    opened.setValue('a', '1', 'user')
    await opened.settled()
    expect(opened.getSubmitValues()).toEqual(sent)
  }

  const visitors = accessWith({ isMember: false })
  const named = text('named', { readable: false })
  const shared = open(
    [named, text('note', from('For <unshared>')), text('title', from('At <named>'))],
    {},
    { state: 'create', access: visitors },
  )
  await shared.fillDefaults()
  // Visitors aren't told of every field, so "unshared" may well exist, and "named" isn't readable
  // to them. Both default values are left to the server and missing here, instead of being sent
  // with a gap.
  expect(shared.getSubmitValues()).toEqual({ named: null })
})

describe('rights', () => {
  const limit = (rights: Partial<ComponentPermission>) => [
    { componentId: 'a', readFlag: true, createFlag: true, editFlag: true, ...rights },
  ]
  const views = [{ id: 'v', name: '', type: 'TABLE', components: [{ componentId: 'a', hideFlag: true }] }]

  // The flags are expected as words in a fixed order. A view or `shownIds` takes away "readable"
  // alone, so those cases still end as "editable". A rule that requires a locked field adds
  // nothing: "required" doesn't show up for a field that can't be edited.
  it.each<[string, Partial<FormSetup & Worksheet>, string]>([
    ['an owner has no limits', { role: 'OWNER' }, 'readable editable'],
    ['a member may not edit', { role: 'MEMBER' }, 'readable'],
    ['a member may fill in a new record', { role: 'MEMBER', state: 'create' }, 'readable editable'],
    ['a role of the application may not', { role: 'CUSTOM', state: 'create' }, 'readable'],
    ['the view hides the field', { role: 'OWNER', viewId: 'v' }, 'editable'],
    ['a rule locks the field', { role: 'OWNER', businessRules: [whenX('b', 'READONLY', 'a')] }, 'readable'],
    ['a rule cannot unlock it', { role: 'MEMBER', businessRules: [whenX('b', 'REQUIRED', 'a')] }, 'readable'],
    ['a row shows some fields only', { shownIds: ['b'] }, 'editable'],
  ])('%s', (_, others, expected) => {
    // Both rights are refused, so the outcome depends on whether the limits apply to the role at
    // all: for creating just to CUSTOM, for editing to those who are neither ADMIN nor OWNER.
    const componentPermissions = limit({ createFlag: false, editFlag: false })
    const worksheetPermission = { createFlag: true, readLogFlag: true, shareFlag: true, componentPermissions }
    // "b" holds "x", so the rules of these cases fire from the start.
    const form = open([text('a'), text('b')], { b: 'x' }, { worksheetPermission, views, ...others })
    const flags = Object.entries(form.flagsOf('a')).flatMap(([flag, isOn]) => (isOn ? flag : []))
    expect(flags.join(' ')).toBe(expected)
  })
})

// An empty `shownIds` means all fields, so the table stands in the form of a row. A list has to
// name it: ["jobs"] does, ["name"] doesn't. Without a list a saved record leaves the table to its
// tab, while a new one shows it in the form.
it.each<[string, Partial<FormSetup>, boolean]>([
  ['a record, which has a tab for them', {}, false],
  ['a new record', { state: 'create' }, true],
  ['a row', { shownIds: [] }, true],
  ['an action that asks for them', { shownIds: ['jobs'] }, true],
  ['another action', { shownIds: ['name'] }, false],
])('linked records in a table in the form of %s', (_, setup, isInForm) => {
  const jobs: Component = { id: 'jobs', type: 'REFERENCE_RECORD', extra: { present: 'TABLE' } }
  expect(open([text('name'), jobs], {}, setup).formFields.some(({ id }) => id === 'jobs')).toBe(isInForm)
})

it('what a row has left to the server is still left when it is opened again', () => {
  // "note" is present with the value undefined, which is how a row says that the server is to fill
  // it in. A key that is missing, or a null, wouldn't say that.
  const form = open([text('name'), text('note')], { name: 'Pot', note: undefined }, { state: 'create' })
  expect([form.isLeft('name'), form.isLeft('note')]).toEqual([false, true])
})

describe('mistakes', () => {
  it('of each kind stand by themselves, and none hides another for good', async () => {
    const isFree = vi.fn(async ({ value }: { value: unknown }) => value !== 'taken')
    // Three kinds of mistake meet in "a": a value that is taken, a rule that fires while "b" is
    // "x", and a limit of 6 characters. The steps below switch them on and off one by one.
    const form = open(
      [text('a', { unique: true, extra: { maxWord: '6' } }), text('b')],
      {},
      {
        access: accessWith({ isFree }),
        businessRules: [whenX('b', 'ERROR', 'a')],
      },
    )
    const error = () => form.errorOf(field(form, 'a'))
    form.setValue('a', 'taken', 'user')
    form.setValue('b', 'x', 'user')
    expect(await form.validate()).toBe(false)
    // The rule fires too, but the taken value is reported first.
    expect(error()).toBe('a no repetition allowed')
    form.setValue('a', 'much too long', 'user')
    // The new text is no longer the taken one and is too long as well. The message of the rule
    // comes before that of the length, which shows once "b" no longer holds "x".
    expect(error()).toBe('Refused')
    form.setValue('b', 'y', 'user')
    expect(error()).toBe('a cannot exceed 6 characters')
    form.setValue('a', 'taken', 'user')
    expect(await form.validate()).toBe(false)
    form.setValue('a', '', 'user')
    // The list is filled from left to right, so the message is read after the validation has
    // ended. An empty value is neither taken nor too long, and nothing of the former mistakes may
    // linger.
    expect([await form.validate(), error()]).toEqual([true, ''])
  })

  // The rule fires while "b" is empty. That can be said only of a field that the user is given:
  // one that is unreadable, or missing from what a visitor is told, may well hold something, so
  // the rule keeps quiet.
  it.each<[string, Component[], Partial<FormSetup>, string]>([
    ['is empty', [text('b')], {}, 'Refused'],
    ['is kept back by a role', [text('b', { readable: false })], {}, ''],
    ['isn’t shared with a visitor', [], { access: accessWith({ isMember: false }) }, ''],
    ['isn’t in a public form', [], { access: accessWith({ isMember: false }), state: 'create' }, ''],
  ])('a rule about an empty field knows when that %s', (_, others, setup, expected) => {
    const rule = whenX('b', 'ERROR', 'a')
    const conditions = rule.conditions!.map((condition) => ({ ...condition, filterType: 'EMPTY' as const }))
    const form = open(
      [text('a'), ...others],
      { a: 'here' },
      { ...setup, businessRules: [{ ...rule, conditions }] },
    )
    expect(form.errorOf(field(form, 'a'))).toBe(expected)
  })

  it('a row doesn’t repeat what another row of its table holds, and may take what one has given up', async () => {
    // Its `referenceWorksheetId` equals the id of the worksheet that `open` uses. That is how the
    // form finds the sub-form in the main record that its own row belongs to.
    const table = { id: 'rows', type: 'SUBFORM', referenceWorksheetId: 'w' } as ComponentModel
    // The form edits row 2. Its siblings are therefore row 1, which still holds "x", and row 3,
    // which is to be deleted and so gives up its "z".
    const rows = [
      { rowId: '1', a: 'x' },
      { rowId: '2', a: 'y' },
      { rowId: '3', a: 'z', operateType: 'DELETE' },
    ]
    const savedValues = { rows: [{ rowId: '3', fields: { a: 'z' } }] }
    // An earlier state of row 2 that the server may already have. If it reports "sent" as taken,
    // it is taken by this very row.
    const sent = [{ rows: [{ rowId: '2', a: 'sent', operateType: 'CREATE' }] }]
    const main = { worksheetId: 'main', fields: [table], values: { rows }, savedValues, sent }
    const taken: unknown[] = ['z', 'sent', 'elsewhere']
    const access = accessWith({ isFree: async ({ value }) => !taken.includes(value) })
    const form = open(
      [text('a', { unique: true })],
      { rowId: '2', a: 'y' },
      { main, state: 'create', access },
    )
    const check = (value: string) => {
      form.setValue('a', value, 'user')
      return form.validate()
    }
    const answers = []
    // One after the other, since each check puts its value into the same field.
    for (const value of ['x', 'y', 'z', 'sent', 'elsewhere']) answers.push(await check(value))
    // "x" stands in row 1, and "elsewhere" is taken outside this table. "y" is free, "z" is taken
    // just by the row that gives it up, and "sent" by the row itself.
    expect(answers).toEqual([false, true, true, true, false])
  })

  it('a record may have its own number back, however that is typed', async () => {
    // The server calls 3 taken, because this very record holds it. The saved value is a number and
    // the typed one a text, so they have to be compared as the same number.
    const access = accessWith({ isFree: async ({ value }) => Number(value) !== 3 })
    const form = open([{ id: 'no', type: 'DIGIT', unique: true }], { no: 3 }, { access })
    form.setValue('no', '4', 'user')
    form.setValue('no', '3', 'user')
    expect(await form.validate()).toBe(true)
  })

  it.each(['create', 'edit'] as const)(
    'to %s without an answer takes a unique value from nobody',
    async (state) => {
      const taken: unknown[] = []
      const access = accessWith({ isFree: async ({ value }) => !taken.includes(value) })
      const form = open([text('a', { unique: true })], {}, { state, access })
      form.setValue('a', 'Ann', 'user')
      expect(await form.validate()).toBe(true)
      // Sent, but neither accepted nor refused: the server may have stored "Ann" for this record
      // by now.
      form.markSent(form.getSubmitValues())
      // "Ann" is now taken by the record itself, "An" by another one. The form has to tell them
      // apart by what it has sent, as the server answers the same for both.
      taken.push('Ann', 'An')
      form.setValue('a', 'An', 'user')
      expect(await form.validate()).toBe(false)
      form.setValue('a', 'Ann', 'user')
      expect(await form.validate()).toBe(true)
    },
  )

  it('a submit waits for the newest answer about a unique value, and asks again after a failure', async () => {
    const answers: ((isFree: boolean) => void)[] = []
    const form = open(
      [text('a', { unique: true })],
      { a: 'own' },
      {
        access: accessWith({
          isFree: () =>
            new Promise((resolve, reject) =>
              answers.push((free) => (free ? resolve(true) : reject(new RequestFailure(500, {})))),
            ),
        }),
      },
    )
    form.setValue('a', 'first', 'user')
    form.setValue('a', 'second', 'user')
    // The second request fails while the first is still open. The two waits that follow give the
    // form time to take note of the failure before it is validated.
    answers[1]!(false)
    await Promise.resolve()
    await new Promise((resolve) => setTimeout(resolve))
    const isValid = form.validate()
    // A third request shows that the failure wasn't taken for an answer, neither as free nor as
    // taken.
    await vi.waitFor(() => expect(answers).toHaveLength(3))
    // The late answer belongs to "first", which isn't in the field any more. The validation has to
    // rest on the third one, for "second".
    answers[0]!(true)
    answers[2]!(true)
    expect(await isValid).toBe(true)

    form.setValue('a', 'own', 'user')
    // The record's own saved value needs no asking, so the number of requests stays at 3. It is
    // read after the validation has ended.
    expect([await form.validate(), answers.length]).toEqual([true, 3])
  })

  // The option "o" asks for words of its own. Chosen as plain "o" without a word it is a mistake;
  // an entry such as "other:a:b" carries its text along.
  const other = [...options, { key: 'o', value: 'Other', customOtherFlag: true }]
  // The last entry is the expected message, and an empty one means that the form is valid. With no
  // options chosen the count is 0, below 2, so the range is reported even for an empty field. A
  // limit that reads a field that is gone is no limit.
  it.each<[string, Component, unknown, string]>([
    [
      'too few options',
      { type: 'MULTIPLE_SELECT', extra: { options, allowSelectRange: true, minValue: 2, maxValue: 3 } },
      null,
      'Please select 2~3 items',
    ],
    [
      '"other" without a word',
      { type: 'SINGLE_SELECT', extra: { options: other, otherFlag: true } },
      ['o'],
      'Please enter supplementary information',
    ],
    [
      '"other" explained',
      { type: 'SINGLE_SELECT', extra: { options: other, otherFlag: true } },
      ['other:a:b'],
      '',
    ],
    [
      'a date before its limit',
      {
        type: 'DATE',
        extra: {
          dateFormatter: 'DAY',
          enableStartTime: true,
          startTime: { type: 'CUSTOM', custom: '<day>' },
        },
      },
      '2024-05-01',
      'f cannot be earlier than 2024-05-02',
    ],
    [
      'a limit in a field that is gone',
      {
        type: 'DATE',
        extra: {
          dateFormatter: 'DAY',
          enableStartTime: true,
          startTime: { type: 'CUSTOM', custom: '<gone>' },
        },
      },
      '2024-05-01',
      '',
    ],
    [
      'a time after its limit',
      {
        type: 'DATETIME',
        extra: {
          type: 'MINUTES',
          enableEndTime: true,
          endTime: { type: 'STATIC', value: [{ text: '18:00' }] },
        },
      },
      '18:01',
      'f cannot be later than 18:00',
    ],
    ['a locked field that nobody here can mend', { type: 'MAIL', editable: false }, 'no mail', ''],
    ['nothing where something is required', { type: 'TEXT', required: true }, '', 'must be fill f'],
  ])('%s', async (_, definition, value, message) => {
    // "day" serves the date limit as its source: the 1st of May is held against
    // "2024-05-02T00:00:00" and reported by the day, as the field's format is DAY.
    const form = open([{ ...definition, id: 'f', name: 'f' }, text('day')], {
      f: value,
      day: '2024-05-02T00:00:00',
    })
    // The mistake is there from the beginning but isn't shown: the user hasn't reached the field
    // yet. Validating brings it out.
    expect(form.errorOf(field(form, 'f'))).toBe('')
    expect(await form.validate()).toBe(message === '')
    expect(form.errorOf(field(form, 'f'))).toBe(message)
  })
})
