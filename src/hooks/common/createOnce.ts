import { RequestFailure } from '@/api/client/requestFailure'
import { generateKey } from '@/core/fields/keys'
import { windowStorage } from '@/platform'

interface Creation<Content, Made> {
  /** The server gives back what it has already made for this key. */
  create(content: Content, key: string): Promise<Made>
  /** What was made has the content that was sent first. Left out where the server takes over what is sent later. */
  correct?(made: Made, content: Content, before: Content): Promise<Made>
}

const placeOf = (key: string) => `sent ${key}`

/** What was sent under a key without an answer, also before the page was dropped. */
export function findUnanswered<Content>(key: string): Content | undefined {
  const text = windowStorage.get(placeOf(key))
  return text ? JSON.parse(text) : undefined
}

/**
 * What was sent without an answer may exist already. Sent again from the same form it is still that one, as it was sent
 * first; what has changed since then follows as an edit. The window remembers it, since phones may drop the page meanwhile.
 */
export function createOnce<Content, Made>({ create, correct }: Creation<Content, Made>) {
  return async (key: string, content: Content): Promise<Made> => {
    const place = placeOf(key)
    const text = JSON.stringify(content)
    const before = windowStorage.get(place)
    if (!before) windowStorage.set(place, text)
    try {
      const made = await create(content, key)
      const latest =
        correct && before && before !== text
          ? await correct(made, JSON.parse(text), JSON.parse(before))
          : made
      windowStorage.remove(place)
      return latest
    } catch (error) {
      if (!before && isRefusal(error)) windowStorage.remove(place)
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
