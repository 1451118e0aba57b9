import type { Component } from 'vue'

export type ViewLoader = () => Promise<unknown>

const loaders = new Map<string, ViewLoader>()

/** Which file draws which page: each is fetched when its page first opens. */
export function registerViews(views: Record<string, ViewLoader>) {
  for (const [file, load] of Object.entries(views)) {
    loaders.set(file.replace(/^.*?(?=pages\/)/, '').replace(/\.vue$/, ''), load)
  }
}

export async function loadView(path: string): Promise<Component> {
  const load = loaders.get(path)
  if (!load) throw new Error(`No view for ${path}`)
  return ((await load()) as { default: Component }).default
}
