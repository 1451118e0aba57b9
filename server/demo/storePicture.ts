import type { Database } from '../base/database.ts'

/** Gives the id, for whoever shows the picture. */
export function storePicture(db: Database, id: string, picture: string): string {
  db.insert('attachments', {
    id,
    functionName: 'AVATARS',
    name: `${id}.svg`,
    type: 'image/svg+xml',
    content: new TextEncoder().encode(picture),
  })
  return id
}
