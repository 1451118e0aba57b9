/*
 * Serves a form to people without an account: its definition, the saving of an answer, and the
 * question whether a value is still free. Each request finds the form by its shareId and opens a
 * desk on it, through which the worksheet and its fields are then reached.
 */
import { Hono } from 'hono'
import type { PublicFormDefinition } from '../../src/api/types/shares.ts'
import { readJson } from '../base/fields.ts'
import { Refusal } from '../base/refusal.ts'
import { done, reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { queueOf } from '../records/queue.ts'
import { isFree } from '../records/saving/save.ts'
import { toStoredValue } from '../records/saving/submitted.ts'
import { demandCaptcha } from '../site/captcha.ts'
import { addressOf, openFormDesk, takeAnswer } from './forms.ts'
import { describeForGuests } from './guests.ts'
import { findOpenForm, readForm } from './store.ts'

/** Anybody fills in a released form. What they send is a new record. */
export function formRoutes(platform: Platform) {
  const { db } = platform
  const routes = new Hono().basePath('/worksheet/api/v1/public')
  const inTurn = queueOf(db)

  /** A closed form still tells its name. */
  routes.get('/worksheets/get_public_form', (c) => {
    const form = readForm(db, c.req.query('shareId') ?? '')
    const { id, worksheetId, enable, settings } = form
    const definition = describeForGuests(openFormDesk(c, platform, form))
    // The definition brings the worksheet's id along. The form's own id stands later in the object
    // and replaces it.
    return reply<PublicFormDefinition>(c, {
      ...definition,
      ...settings,
      id,
      worksheetId,
      enable,
      ipAddress: addressOf(c),
    })
  })

  routes.put('/records', async (c) => {
    const fields = await readJson(c)
    const formId = fields.required('shareId')
    // Looking the form up within the turn applies the settings in force when the answer is saved,
    // even after a wait. takeAnswer searches for a record with the same key before it saves, so
    // two copies of one answer running side by side could both find none.
    return inTurn(async () => {
      const form = findOpenForm(db, formId)
      if (form.settings.verificationFlag) {
        // An answer that is sent again after a lost reply comes with the same ticket.
        demandCaptcha(platform, fields, 'form', c.req.header('idempotency-key'))
      }
      await takeAnswer(c, openFormDesk(c, platform, form), form, fields.map('fields'))
      return done(c)
    })
  })

  /** True when no record holds the value yet. */
  routes.post('/records/check_field_unique', async (c) => {
    const fields = await readJson(c)
    const form = openFormDesk(c, platform, findOpenForm(db, fields.required('shareId')))
    // A field in the rows of a sub-form is named with their worksheet; without a worksheetId, the
    // form's own is meant.
    const { worksheet, rights, findField } = form.turnTo(fields.text('worksheetId') || form.worksheet.id)
    const field = findField(fields.required('componentId'))
    // Other fields get a 404, or strangers could find out by trying which values the records hold.
    if (!field.unique || rights.create === false) throw new Refusal(404, 'notFound')
    const value = toStoredValue(fields.value('value'), field, form.context)
    return reply(c, isFree(db, worksheet.id, field, value))
  })

  return routes
}
