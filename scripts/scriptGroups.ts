import { fileURLToPath } from 'node:url'
import type { Rolldown } from 'vite'

/**
 * The app's script comes in a few large pieces in place of hundreds of crumbs, each of which a phone would ask for on its
 * own. These are the pages that people meet, in the order in which they mostly do: what several of them need comes with
 * the first one that needs it, in a piece of the second name, and what only one of them needs in a piece of the first.
 */
const steps = [
  ['sign-in', 'start', 'pages/auth/login/password/index.vue'],
  ['registration', 'start', 'core/validation/formats.ts'],
  ['organizations', 'kit', 'pages/organization/list/index.vue'],
  ['captcha', 'kit', 'pages/auth/captcha/index.vue'],
  ['workbench', 'kit', 'pages/workbench/home/index.vue'],
  ['messages', 'kit', 'pages/message/home/index.vue'],
  ['settings', 'kit', 'pages/settings/home/index.vue'],
  ['profile', 'kit', 'pages/settings/personal/index.vue'],
  ['application', 'kit', 'pages/worksheets/index.vue'],
  ['worksheet', 'worksheets', 'pages/worksheets/worksheet-table/index.vue'],
  ['contacts', 'people', 'pages/teams/contacts.vue'],
  ['records', 'records', 'pages/worksheets/worksheet-form/index.vue'],
  ['records', 'records', 'components/worksheet/fields/subForm/Editor.vue'],
  ['records', 'records', 'pages/worksheets/worksheet-form/subForm.vue'],
  ['new-record', 'records', 'pages/worksheets/worksheet-form/create.vue'],
  ['invitation', 'people', 'pages/teams/invite.vue'],
  ['approvals', 'people', 'pages/approval-processes/index.vue'],
] as const

export const pieceNames = [
  ...new Set<string>([...steps.map(([, shared]) => shared), ...steps.map(([own]) => own)]),
]

/** What stands nowhere in here is left to the build: rarely opened pages, and large libraries for one purpose. */
export function scriptGroups(): Rolldown.CodeSplittingGroup[] {
  let pieces: Map<string, string> | undefined
  return pieceNames.map((name, index) => ({
    name: (id, modules) => ((pieces ??= assignPieces(modules)).get(id) === name ? name : null),
    debugName: name,
    // A piece needs only those before it.
    priority: pieceNames.length - index,
  }))
}

/** The name of the piece that each module belongs to. */
function assignPieces(modules: Rolldown.ChunkingContext): Map<string, string> {
  const pieces = new Map<string, string>()
  const sharedFrom = new Map<string, string>()
  for (const [own, shared, file] of steps) {
    for (const id of importsOf(file, modules)) {
      pieces.set(id, sharedFrom.get(id) ?? own)
      if (!sharedFrom.has(id)) sharedFrom.set(id, shared)
    }
  }
  for (const id of importsOf('../index.html', modules)) pieces.set(id, 'start')
  return pieces
}

/** A module and all that it imports, directly or through others. */
function importsOf(file: string, modules: Rolldown.ChunkingContext): Set<string> {
  const found = new Set([fileURLToPath(new URL(`../src/${file}`, import.meta.url))])
  for (const id of found)
    for (const imported of modules.getModuleInfo(id)?.importedIds ?? []) found.add(imported)
  return found
}
