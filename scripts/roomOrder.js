import { dirname, relative, resolve, sep } from 'node:path'
import { fileURLToPath } from 'node:url'

const source = fileURLToPath(new URL('../src', import.meta.url))

/** The rooms of the house, lowest first: a room imports only from itself and from the ones before it. */
const rooms = [
  'core',
  'platform',
  'locales',
  'utils',
  'config',
  'api',
  'stores',
  'theme',
  'session',
  'hooks',
  'components',
  'pages',
]

/** The place of a file's room, or -1 for what stands in no room, such as the entry. */
const floorOf = (path) => rooms.indexOf(relative(source, path).split(sep)[0])

/** Holds however an import is written: by "@/", by a relative path, or when it is needed only. */
export const roomOrder = {
  create(context) {
    const floor = floorOf(context.filename)
    if (floor < 0) return {}

    function check({ source: imported }) {
      const name = imported?.value
      if (typeof name !== 'string' || !/^(@\/|\.)/.test(name)) return
      const target = name.startsWith('@/')
        ? resolve(source, name.slice(2))
        : resolve(dirname(context.filename), name)
      if (floorOf(target) <= floor) return
      const message = `${rooms[floor]} may not import from ${rooms[floorOf(target)]}: rooms build on those before them.`
      context.report({ node: imported, message })
    }

    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportAllDeclaration: check,
      ExportNamedDeclaration: check,
    }
  },
}
