/*
 * Drives a real page against a server whose customers get a program as default value, and checks
 * that the credit limit follows the name, or stays empty where the program eats up memory or never
 * returns.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { seedWith } from '../server/testClient.ts'
import { top, useApp } from './support.ts'

const formula = `
  const name = <customers-name>
  if (name === 'Hoarder') for (const all = []; ; ) all.push(new Array(1000).fill(name))
  while (name === 'Forever');
  return name.length * 100`
const defaultValue = { type: 'FORMULA' as const, formula, customFormulaFlag: true }
const app = useApp(seedWith('customers', 'customers-creditLimit', { defaultValue }))

const input = (page: Page, name: string) => top(page).getByLabel(name, { exact: true })

test('a form follows its program, which a broken line only delays, and outlives one that fills the memory or never ends', async () => {
  const path = '/m/pages/worksheets/worksheet-form/create?appId=orders&worksheetId=customers'
  const page = await app.enter('grace')
  // The worker that the program needs is lost twice, yet the first name must still get its value.
  await page.route(/assets\/programWorker/, (route) => route.abort(), { times: 2 })
  await page.goto(app.address + path)
  const limit = () => input(page, 'Credit limit').inputValue()
  for (const [name, expected] of [
    ['Kiosk', '500'],
    ['Hoarder', ''],
    ['Toko Satu', '900'],
    ['Forever', ''],
    ['Kedai Lima', '1000'],
  ] as const) {
    await input(page, 'Customer').fill(name)
    await input(page, 'Customer').press('Tab')
    // Toko Satu has 9 characters, so 900. It follows Hoarder, so a program that failed must not
    // block the next run.
    await expect.poll(limit).toBe(expected)
  }
})
