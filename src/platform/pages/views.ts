import type { Component } from 'vue'
import { readAddress, type PageAddress } from './address'
import type { PagePath } from './contract'

export type ViewLoader = () => Promise<unknown>

const loaders = new Map<string, ViewLoader>()
let loadMissing: ViewLoader | undefined

/** Which file draws which page: each is fetched when its page first opens. */
export function registerViews(views: Record<string, ViewLoader>, missing?: ViewLoader) {
  for (const [file, load] of Object.entries(views)) {
    loaders.set(file.replace(/^.*?(?=pages\/)/, '').replace(/\.vue$/, ''), load)
  }
  loadMissing = missing
}

/** False for a route whose page is still to be built. Nothing may lead there. */
export function canOpen(address: PageAddress | PagePath): boolean {
  return loadMissing !== undefined || loaders.has(readAddress(address).path)
}

export async function loadView(path: string): Promise<Component> {
  const load = loaders.get(path) ?? loadMissing
  if (!load) throw new Error(`No view for ${path}`)
  return ((await load()) as { default: Component }).default
}
