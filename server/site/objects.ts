import type { Database } from '../base/database.ts'

const pieceSize = 1024 * 1024

interface ObjectSource {
  key: string
  type: string
  createdAt: number
}

/** Keeps what arrives, a piece at a time. Nothing is left of an object that breaks off. */
export async function keepObject(
  db: Database,
  { key, type, createdAt }: ObjectSource,
  content: AsyncIterable<Uint8Array>,
): Promise<void> {
  db.insert('objects', { key, type, createdAt })
  try {
    let size = 0
    for await (const piece of inPieces(content)) {
      db.insert('objectPieces', { objectKey: key, position: size / pieceSize, content: piece })
      size += piece.length
    }
    db.run('UPDATE objects SET size = ? WHERE key = ?', [size, key])
  } catch (error) {
    removeObject(db, key)
    throw error
  }
}

export function removeObject(db: Database, key: string): void {
  db.run('DELETE FROM objects WHERE key = ?', [key])
}

/** The bytes from `start` up to `end`, which isn't one of them. */
export function* readObject(db: Database, key: string, start: number, end: number): Generator<Uint8Array> {
  for (let at = start; at < end;) {
    const position = Math.floor(at / pieceSize)
    const piece = db.get<{ content: Uint8Array }>(
      'SELECT content FROM objectPieces WHERE objectKey = ? AND position = ?',
      [key, position],
    )
    if (!piece) return
    const first = position * pieceSize
    yield piece.content.subarray(at - first, end - first)
    at = first + pieceSize
  }
}

/** Gives pieces of the same size. Only the last may be smaller. */
async function* inPieces(content: AsyncIterable<Uint8Array>): AsyncGenerator<Uint8Array> {
  let piece = new Uint8Array(pieceSize)
  let filled = 0
  for await (let chunk of content) {
    while (chunk.length) {
      const part = chunk.subarray(0, pieceSize - filled)
      piece.set(part, filled)
      filled += part.length
      chunk = chunk.subarray(part.length)
      if (filled < pieceSize) continue
      yield piece
      piece = new Uint8Array(pieceSize)
      filled = 0
    }
  }
  if (filled) yield piece.subarray(0, filled)
}
