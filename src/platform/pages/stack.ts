import { computed, shallowReactive } from 'vue'
import { readAddress, type Destination, type PageAddress } from './address'
import type { ChannelEnd } from './channel'
import type { HearsOf, PagePath, TellsOf } from './contract'
import { createHistory } from './history'
import { createPage, type BackHandler, type OpenedPage } from './page'
import type { Route } from './route'

/** The pages on top of each other, the visible one last. */
const stack = shallowReactive<OpenedPage[]>([])
/** Tab pages stay alive while another tab or a page above them is shown. */
const tabs = shallowReactive<OpenedPage[]>([])

const routes = new Map<string, Route>()
let home: () => string

export const openPages: readonly OpenedPage[] = stack
export const topPage = computed(() => stack.at(-1))
export const livingPages = computed(() => [...new Set([...tabs, ...stack])])

const history = createHistory({
  pages: historyPages,
  back: (steps) => void requestBack(steps),
  reopen: (address) => replaceAll(standsAlone(address) ? address : home()),
})

/**
 * One entry for each page. A first page with something to close, such as a drawer, takes a second one: without it,
 * the browser's Back would leave the app at once.
 */
function historyPages(): readonly OpenedPage[] {
  const [first] = stack
  return stack.length === 1 && first!.backHandlers.size ? [first!, first!] : stack
}

export function registerRoutes(table: readonly Route[], findHome: () => string) {
  for (const route of table) routes.set(route.path, route)
  home = findHome
}

/**
 * For what follows an answer. Call it with the question: the result says whether the user is still where they asked, and
 * hasn't gone back meanwhile.
 */
export function markPlace(): () => boolean {
  const page = topPage.value
  return () => page === topPage.value && !page?.state.leaving
}

/** The route that an address leads to. */
export function findRoute(address: string): Route | undefined {
  return routes.get(readAddress(address).path)
}

/** Opens a page on top of the current one. The result speaks with the opened page. */
export function openPage<Path extends PagePath>(
  address: Destination<Path>,
): ChannelEnd<HearsOf<Path>, TellsOf<Path>> {
  const page = createPage(routeOf(address), address)
  change(() => stack.push(page))
  return page.openerChannel as ChannelEnd<HearsOf<Path>, TellsOf<Path>>
}

/** Opens a page in place of the current one. */
export function redirectTo(address: Destination) {
  const page = createPage(routeOf(address), address)
  change(() => {
    const left = stack.pop()
    stack.push(page)
    if (left) unload([left])
  })
}

/** Closes every page, tabs included, and opens one. */
export function relaunch(address: Destination) {
  history.restart()
  replaceAll(address)
}

/** Lets a page that has turned to something else show that after a reload, too. */
export function changeAddress(page: OpenedPage, address: string) {
  page.address = address
  void history.follow()
}

/** Shows a tab page as it was left; pages above the tabs are closed. */
export function switchTab(address: Destination) {
  const route = routeOf(address)
  history.restart()
  change(() => {
    const closed = stack.splice(0).filter((page) => !tabs.includes(page))
    let tab = tabs.find((page) => page.route === route)
    if (!tab) tabs.push((tab = createPage(route, address)))
    stack.push(tab)
    unload(closed)
  })
}

/** Opens an address, also one that came from outside, in the way that its route asks for. */
export function showAddress(address: string) {
  const known = address as PageAddress
  if (routeOf(address).tab === undefined) redirectTo(known)
  else switchTab(known)
}

/** Whether the top page lies on another one, also if a reload has closed that. */
export const hasPageBelow = () => stack.length > 1 || history.hasClosedPages()

/** Goes back without asking the pages that are left. */
export function goBack(steps = 1) {
  if (stack.length > 1) {
    change(() => unload(stack.splice(Math.max(1, stack.length - steps))))
  } else if (topPage.value?.route.quit || history.hasClosedPages()) {
    history.leave()
  } else {
    showAddress(home())
  }
}

/** The latest handler is asked first. Returns the function that takes it off again. */
export function addBackHandler(page: OpenedPage, handler: BackHandler) {
  page.backHandlers.add(handler)
  void history.follow()
  return () => {
    page.backHandlers.delete(handler)
    void history.follow()
  }
}

/** What the back arrow, the back key and the back gesture do: the page may deal with it itself. */
export async function requestBack(steps = 1) {
  const page = topPage.value
  for (const handler of [...(page?.backHandlers ?? [])].reverse()) {
    if (await handler()) return history.follow()
  }
  // The page may have closed by itself while it asked the user.
  if (page !== topPage.value) return history.follow()
  goBack(steps)
}

/** The address that the browser was opened or reloaded with, or nothing when it names no page that can stand alone. */
export function startAddress(): string | undefined {
  const address = history.currentAddress()
  if (findRoute(address)?.confidential) return history.addressAfterReload()
  return standsAlone(address) ? address : undefined
}

/** The address of a confidential page doesn't hold what the page needs. */
function standsAlone(address: string): boolean {
  const route = findRoute(address)
  return route !== undefined && !route.confidential
}

function routeOf(address: string): Route {
  const route = findRoute(address)
  if (!route) throw new Error(`No such page: ${readAddress(address).path}`)
  return route
}

function replaceAll(address: string) {
  const route = routeOf(address)
  const page = createPage(route, address)
  change(() => {
    const closed = [...new Set([...stack.splice(0), ...tabs.splice(0)])]
    stack.push(page)
    if (route.tab !== undefined) tabs.push(page)
    unload(closed)
  })
}

/** Every move goes through here, so pages always learn that they are hidden or shown, and the browser follows. */
function change(move: () => void) {
  const before = topPage.value
  move()
  const after = topPage.value
  if (before !== after) {
    before?.events.emit('hide', undefined)
    after?.events.emit('show', undefined)
  }
  void history.follow()
}

// Another app or window was in front. What the page shows may have changed meanwhile, and can be asked for where there is a line.
document.addEventListener('visibilitychange', () => {
  if (!document.hidden && navigator.onLine) topPage.value?.events.emit('show', undefined)
})

function unload(pages: OpenedPage[]) {
  for (const page of pages) {
    const tab = tabs.indexOf(page)
    if (tab >= 0) tabs.splice(tab, 1)
    page.events.emit('unload', undefined)
  }
}
