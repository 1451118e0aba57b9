import { RequestFailure } from '@/api/client/requestFailure'
import { generateKey } from '@/core/fields/keys'

interface Creation<Content, Made> {
  /** The server gives back what it has already made for this key. */
  create(content: Content, key: string): Promise<Made>
  /** What was made has the content that was sent first. */
  correct(made: Made, content: Content): Promise<Made>
}

/** What was sent under each key and not refused, as JSON: a form's own content changes. */
const sent = new Map<string, string[]>()

/**
 * What was sent without an answer may exist already. Sent again from the same form it is still that one, as it was sent first:
 * what the form holds by now follows as an edit.
 */
export function createOnce<Content, Made>({ create, correct }: Creation<Content, Made>) {
  return async (key: string, content: Content): Promise<Made> => {
    const before = sent.get(key) ?? []
    const text = JSON.stringify(content)
    sent.set(key, [...before, text])
    try {
      const made = await create(content, key)
      return before.every((other) => other === text) ? made : await correct(made, content)
    } catch (error) {
      if (isRefusal(error)) sent.set(key, before)
      throw error
    }
  }
}

/** The keys of what was asked for by a tap and never answered. */
const unansweredTaps = new Map<string, string>()

/** For what a mere tap makes. After a lost answer, the next tap for the same `subject` asks for the same thing again. */
export async function createByTap<Made>(
  subject: string,
  create: (key: string) => Promise<Made>,
): Promise<Made> {
  const key = unansweredTaps.get(subject) ?? generateKey()
  unansweredTaps.set(subject, key)
  try {
    const made = await create(key)
    unansweredTaps.delete(subject)
    return made
  } catch (error) {
    if (isRefusal(error)) unansweredTaps.delete(subject)
    throw error
  }
}

/** The server has looked at it and didn't take it. */
export const isRefusal = (error: unknown) =>
  error instanceof RequestFailure && error.status >= 400 && error.status < 500
