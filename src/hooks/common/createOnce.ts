import { isEqual } from 'es-toolkit'
import { RequestFailure } from '@/api/client/requestFailure'
import { generateKey } from '@/core/fields/keys'

interface Creation<Content, Made> {
  /** The server gives back what it has already made for this key. */
  create(content: Content, key: string): Promise<Made>
  /** What was made has the content that was sent first. */
  correct(made: Made, content: Content, before: Content): Promise<Made>
}

/**
 * What was sent without an answer may exist already. Sent again from the same form it is still that one, as it was sent
 * first; what has changed since then follows as an edit. `sent` is what a window that is gone may have sent of it.
 */
export function createOnce<Content, Made>({ create, correct }: Creation<Content, Made>) {
  /** What forms sent without getting an answer, by their keys. */
  const unanswered = new Map<string, Content>()

  return async (key: string, content: Content, sent?: Content): Promise<Made> => {
    const before = unanswered.get(key) ?? sent
    try {
      const made = await create(content, key)
      return before && !isEqual(before, content) ? await correct(made, content, before) : made
    } catch (error) {
      if (!before && !isRefusal(error)) unanswered.set(key, content)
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
