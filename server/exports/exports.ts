/*
 * Answers requests for files of records: one sheet for many records, or prints of a single one.
 * Each route opens the desk for the caller and the worksheet, describes the records through it,
 * has the result written and keeps the file as an attachment of the caller. An export returns the
 * workbook itself and leaves a message with its link; a print returns descriptions of its files
 * and leaves a message only on request. A third route lists the templates whose ids a print may
 * name to narrow its fields.
 */
import { parse } from 'node:path'
import { setImmediate } from 'node:timers/promises'
import { Hono, type Context } from 'hono'
import type { Attachment } from '../../src/core/fields/types.ts'
import type { SignedIn } from '../access/caller.ts'
import { Fields, readJson } from '../base/fields.ts'
import { newId } from '../base/ids.ts'
import { Refusal } from '../base/refusal.ts'
import { reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { openDesk, type RecordDesk } from '../records/desk.ts'
import { findRecord } from '../records/reading.ts'
import { describeFile } from '../site/attachments.ts'
import { siteAddress } from '../site/siteAddress.ts'
import { isSwitchedOn } from '../worksheets/switches.ts'
import { createDescriber, type PrintedRecord, type Row } from './describe.ts'
import { tellOfFiles } from './notices.ts'
import { writePdf, writeSpreadsheet, writeWord } from './writers.ts'

const office = 'application/vnd.openxmlformats-officedocument'

/**
 * What a print needs to make one kind of file. All kinds are written from the same described
 * record, so that it is read only once.
 */
interface Format {
  extension: string
  type: string
  write(record: PrintedRecord): Promise<Uint8Array<ArrayBuffer>>
}

const pdf: Format = { extension: 'pdf', type: 'application/pdf', write: writePdf }
const formats = new Map<string, Format>([
  ['PDF', pdf],
  ['WORD', { extension: 'docx', type: `${office}.wordprocessingml.document`, write: writeWord }],
])

/** Makes files of records. They are found in the message centre afterwards, too. */
export function exportRoutes(platform: Platform) {
  const { db } = platform
  const routes = new Hono<SignedIn>()

  routes.post('/worksheets/:id/records/export', async (c) => {
    const ids = (await readJson(c)).texts('recordIds')
    // The switch is checked before any record is read.
    const desk = openSwitched(c, 'VIEW_RECORD_EXPORT')
    const { columns, toRow } = createDescriber(desk, siteAddress(c).origin)
    const rows: Row[] = []
    for (const id of ids) {
      rows.push(toRow(findRecord(desk, id)))
      // Others are answered in between.
      await setImmediate()
    }
    const content = await writeSpreadsheet(columns, rows)
    const type = `${office}.spreadsheetml.sheet`
    const file = keep(c, `${desk.worksheet.name}.xlsx`, type, content)
    tellOfFiles(platform, desk, 'RECORD_EXPORT', [file])
    return c.body(content, 200, { 'content-type': type })
  })

  routes.get('/worksheets/:id/print_templates', (c) => {
    const { worksheet } = openDesk(c, platform, c.req.param('id'))
    return reply(
      c,
      listTemplates(worksheet.id).map(({ id, name, attachmentId }) => ({
        id,
        name,
        attachment: { id: attachmentId },
      })),
    )
  })

  /** The options travel under the name of the template. */
  routes.post('/worksheets/:id/records/:recordId/print', async (c) => {
    const options = new Fields((await readJson(c)).value('templateId'))
    const desk = openSwitched(c, 'RECORD_EXPORT_PRINT')
    const record = findRecord(desk, c.req.param('recordId'))
    const templateId = options.text('templateId')
    // Undefined makes the describer fall back to its default, which takes all fields.
    const isChosen = templateId ? namedBy(templateId, desk) : undefined
    const printed = createDescriber(desk, siteAddress(c).origin, isChosen).describe(record)
    // Unknown types drop out silently. `['WORD', 'X']` gives one docx, while a list with nothing
    // known in it gives a PDF through the fallback below.
    const wanted = options.texts('printType').flatMap((type) => formats.get(type) ?? [])
    const files: Attachment[] = []
    for (const { extension, type, write } of wanted.length ? wanted : [pdf]) {
      // A title made up of forbidden signs or blanks comes back empty, and the worksheet lends its
      // name.
      const name = `${toFileName(printed.title) || desk.worksheet.name}.${extension}`
      files.push(keep(c, name, type, await write(printed)))
    }
    if (options.flag('sendMessageFlag')) tellOfFiles(platform, desk, 'RECORD_EXPORT_PRINT', files)
    // The client puts name and extension together itself.
    return reply(
      c,
      files.map((file) => ({ ...file, name: parse(file.name).name })),
    )
  })

  // Opens the worksheet of the address for the caller, and refuses with 403 when the action is
  // switched off there.
  function openSwitched(c: Context<SignedIn>, event: string): RecordDesk {
    const desk = openDesk(c, platform, c.req.param('id') ?? '')
    if (!isSwitchedOn(event, desk.worksheet, desk.catalogue)) throw new Refusal(403, 'notAllowed')
    return desk
  }

  const listTemplates = (worksheetId: string) =>
    db.all<{ id: string; name: string; attachmentId: string; componentIds: string }>(
      'SELECT * FROM printTemplates WHERE worksheetId = ?',
      [worksheetId],
    )

  /** The fields of a template. It goes by its file. */
  function namedBy(attachmentId: string, { worksheet }: RecordDesk) {
    // Looks only among the templates of this worksheet, so one that belongs to another counts as
    // not found.
    const template = listTemplates(worksheet.id).find((own) => own.attachmentId === attachmentId)
    if (!template) throw new Refusal(404, 'notFound')
    const ids: string[] = JSON.parse(template.componentIds)
    // A template without any fields leaves nothing out.
    return (id: string) => !ids.length || ids.includes(id)
  }

  // Stores a finished file under a new id, with the caller as its owner, and returns the
  // description that answers and messages link to.
  function keep(
    c: Context<SignedIn>,
    name: string,
    type: string,
    content: Uint8Array<ArrayBuffer>,
  ): Attachment {
    const id = newId()
    db.insert('attachments', { id, ownerId: c.var.userId, functionName: 'EXPORT', name, type, content })
    return describeFile(c, { id, name, size: content.length })
  }

  return routes
}

/** Systems allow names of 255 bytes, which a Chinese sign takes three of. */
function toFileName(title: string): string {
  // A run of forbidden signs and blanks becomes one blank: `A/B: "C"` turns into `A B C`.
  const words = title.replace(/[\\/:*?"<>|\s]+/g, ' ').trim()
  // Array.from goes by code points, so no emoji is cut in half. Sixty of them take at most 240
  // bytes in UTF-8, which leaves room for the extension.
  return Array.from(words).slice(0, 60).join('')
}
