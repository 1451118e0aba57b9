/** Prints how long a form calculates after one change: `npm run bench`. */
import { WorksheetFormDefaultValue, type DefaultValueSource } from '../src/core/defaults/index.ts'
import { WorksheetModel, type Component, type FieldValues } from '../src/core/fields/index.ts'

const context = {
  locale: 'en-us' as const,
  translate: (key: string) => key,
  now: () => new Date(),
  timeZone: 'UTC',
}

/** No field of the bench asks the platform for anything. */
const source = { currentUser: null } as unknown as DefaultValueSource

const formula = (id: string, custom: string): Component => ({
  id,
  type: 'FORMULA',
  extra: { computeType: 'CUSTOM', digitValue: { custom } },
})

/**
 * Each function writes the formula of the field at `index`, where `<id>` stands for another
 * field's value. In the last shape index 2 gives `SUM(<start>, <f1> / 20, <f0> / 20)`. Ten fields
 * divided by 20 add at most half of the largest, so the values stay below twice the start.
 */
const shapes: Record<string, (index: number) => string> = {
  'side by side': () => '<start> * 2 + 1',
  'each on the one before': (index) => (index ? `<f${index - 1}> + 1` : '<start>'),
  'each on the ten before': (index) =>
    `SUM(<start>${Array.from({ length: Math.min(index, 10) }, (_, back) => `, <f${index - 1 - back}> / 20`).join('')})`,
}

async function measure(size: number, write: (index: number) => string) {
  const components = [
    { id: 'start', type: 'DIGIT' as const },
    ...Array.from({ length: size }, (_, index) => formula(`f${index}`, write(index))),
  ]
  const values: FieldValues = {}
  // The form is a plain object, so the time measured is that of the calculation and not of a user
  // interface.
  const form = {
    get: (id: string) => values[id],
    set: (id: string, value: unknown) => void (values[id] = value),
  }
  const { registry } = new WorksheetModel({ components }, context)
  const defaults = new WorksheetFormDefaultValue({ registry, form, source, context })

  const times: number[] = []
  for (let change = 1; change <= 21; change++) {
    // A new number each time, so every round has something to recalculate.
    values.start = change
    const begin = performance.now()
    await defaults.calcDefaultValue('start')
    times.push(performance.now() - begin)
  }
  const [first] = times
  // Of 21 sorted times, index 10 is the middle one, which a few slow rounds hardly move.
  const median = times.toSorted((a, b) => a - b)[10]
  return { 'first change (ms)': first!.toFixed(1), 'later changes (ms)': median!.toFixed(1) }
}

// Loads the spreadsheet functions, so that the first figure is about the form alone.
await measure(1, () => '<start>')

const results: Record<string, object> = {}
for (const [shape, write] of Object.entries(shapes)) {
  // The runs follow one another, so none slows down the next.
  for (const size of [100, 800]) results[`${size} fields, ${shape}`] = await measure(size, write)
}
console.table(results)
