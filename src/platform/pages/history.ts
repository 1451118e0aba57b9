import { windowStorage } from '../device/storage'
import type { OpenedPage } from './page'
import { watchTouch } from './touch'

/** Where the app's addresses begin, without a slash at the end. */
const root = import.meta.env.BASE_URL.replace(/\/$/, '')

/** What a reload opens where the browser's own address doesn't say enough. */
const reloadKey = 'reload'

/** What the browser keeps with each entry. */
interface Entry {
  position: number
  /** Where the entries of its page begin: a page can have two. */
  start: number
}

interface Follower {
  /** The page that each entry stands for. */
  pages(): readonly OpenedPage[]
  /** The user went back in the browser. */
  back(steps: number): void
  /** The user went back to a page that was closed by a reload. */
  reopen(address: string): void
}

/**
 * Keeps the browser's history in step with the page stack: one entry for each page, numbered by its position.
 * The stack always moves first. Going back in the history takes a moment, so moves made meanwhile wait for it.
 */
export function createHistory(follower: Follower) {
  /** The position of the stack's first page. After a reload it keeps the position that its page had. */
  let base = currentEntry().start
  let current = currentEntry().position
  /** The ids of the pages that entries were written for. */
  const entries: number[] = []
  let arrived: (() => void) | undefined
  let following = false
  let moved = false
  const touch = watchTouch(() => void follow())

  window.addEventListener('popstate', () => {
    current = currentEntry().position
    if (arrived) return arrived()
    const top = base + follower.pages().length - 1
    if (current < base) {
      base = current
      follower.reopen(currentAddress())
    } else if (current < top) {
      follower.back(top - current)
    } else {
      void follow()
    }
  })

  async function follow() {
    moved = true
    if (following) return
    following = true
    while (moved) {
      moved = false
      await catchUp()
    }
    following = false
  }

  /** Ends early where pages have opened or closed while the browser was moving: then it begins again with those. */
  async function catchUp() {
    const pages = follower.pages()
    if (!pages.length) return
    const top = base + pages.length - 1
    if (current > top) await go(top - current)
    while (current < top && !moved) {
      const next = pages[current + 1 - base]!
      if (entries[current + 1] === next.id) await go(1)
      // The second entry of a first page comes with the next touch, or Back would pass over it.
      else if (next === pages[current - base] && !touch.isRecent()) break
      else write('pushState', next, current + 1)
    }
    if (moved) return
    write('replaceState', pages.at(-1)!, current)
    keepForReload(pages)
  }

  function write(how: 'pushState' | 'replaceState', page: OpenedPage, at: number) {
    const address = page.route.confidential ? `/${page.route.path}` : page.address
    const entry: Entry = { position: at, start: entries[at - 1] === page.id ? at - 1 : at }
    window.history[how](entry, '', root + address)
    current = at
    entries.length = how === 'pushState' ? at : Math.max(entries.length, at)
    entries[at] = page.id
  }

  function go(steps: number) {
    return new Promise<void>((resolve) => {
      const done = () => {
        clearTimeout(giveUp)
        arrived = undefined
        resolve()
      }
      // A browser that swallows the event must not stop the app from moving on.
      const giveUp = setTimeout(() => {
        current = currentEntry().position
        done()
      }, 1000)
      arrived = done
      window.history.go(steps)
    })
  }

  return {
    follow,
    currentAddress,
    addressAfterReload: () => windowStorage.get(reloadKey) || undefined,

    /** From the next move on, the first page takes the first entry: going back from it leaves the app. */
    restart() {
      base = 0
    },

    /** Whether the first page lay on others before the app was loaded again. */
    hasClosedPages: () => base > 0,

    /** Goes back beyond the first page: to one that was closed by a reload, or out of the app. */
    leave() {
      window.history.go(base - 1 - current)
    },
  }
}

/** In place of a confidential page that can't go on, the nearest one below it that can. */
function keepForReload(pages: readonly OpenedPage[]) {
  const next = pages.findLast(({ route }) => !route.confidential || route.resumes)
  windowStorage.set(reloadKey, pages.at(-1)!.route.confidential ? (next?.address ?? '') : '')
}

function currentEntry(): Entry {
  return (window.history.state as Entry | null) ?? { position: 0, start: 0 }
}

export function currentAddress() {
  const { pathname, search } = window.location
  return pathname.slice(root.length) + search
}
