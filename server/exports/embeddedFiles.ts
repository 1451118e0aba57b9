import type { RichTextFile } from '../../src/core/fields/richText.ts'
import type { Database } from '../base/database.ts'
import { readFile } from '../site/attachments.ts'

/** A file that lies with the platform, whatever site its text was written on. */
const findId = (address: string) => /\/files\/([\w-]+)$/.exec(address)?.[1] ?? ''

/** What people know a file in a rich text by; "" for one that has no name. */
export function nameFile(db: Database, { address, name }: RichTextFile): string {
  const stored = db.get<{ name: string }>('SELECT name FROM attachments WHERE id = ?', [findId(address)])
  return stored?.name || name || (address.startsWith('data:') ? '' : address)
}

/** Nothing of what lies elsewhere: the platform asks no other site for what somebody has named in a text. */
export function readContent(db: Database, { address }: RichTextFile): Uint8Array {
  const [, embedded] = /^data:image\/[^,]*;base64,(.*)$/s.exec(address) ?? []
  return embedded ? Buffer.from(embedded, 'base64') : readFile(db, findId(address))
}
