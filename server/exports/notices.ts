/*
 * Sends the person at the desk a message with a link to each finished file, introduced in the
 * language that this person reads.
 */
import { escape } from 'es-toolkit'
import type { Attachment } from '../../src/core/fields/types.ts'
import type { AppLocale } from '../../src/core/context.ts'
import { sendMessage } from '../messages/notices.ts'
import type { Platform } from '../platform.ts'
import type { RecordDesk } from '../records/desk.ts'
import { readerLanguage } from '../users/accounts.ts'

const ready: Record<AppLocale, string> = {
  'en-us': 'Ready to download:',
  id: 'Siap diunduh:',
  'zh-hk': '可以下載：',
  'zh-cn': '可以下载：',
}

/** Whoever asked for files finds them in the message centre, as long as the message is there. */
export function tellOfFiles(
  platform: Platform,
  { catalogue: { userId: to }, organizationId }: RecordDesk,
  event: 'RECORD_EXPORT' | 'RECORD_EXPORT_PRINT',
  files: readonly Attachment[],
): void {
  const text = ready[readerLanguage(platform.db, to)]
  // Names come from titles and worksheets that people write. Unescaped, a `<` or a quotation mark
  // in one would break the HTML of the message.
  const links = files.map(({ name, url }) => `<a href="${escape(url.original)}">${escape(name)}</a>`)
  const data = [{ type: 'STATIC', text } as const]
  sendMessage(platform, {
    to,
    organizationId,
    type: 'NOTIFY',
    event,
    data,
    detail: [text, ...links].join(' '),
  })
}
