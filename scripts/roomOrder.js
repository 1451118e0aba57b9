import { dirname, relative, resolve, sep } from 'node:path'
import { fileURLToPath } from 'node:url'

const folder = (path) => fileURLToPath(new URL(`../${path}`, import.meta.url))
const source = folder('src')

/** The rooms of both houses, lowest first: a room imports only from itself and from the ones before it. */
const houses = [
  {
    root: source,
    rooms: [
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
    ],
  },
  {
    root: folder('server'),
    rooms: [
      'base',
      'previews',
      'access',
      'places',
      'site',
      'users',
      'auth',
      'messages',
      'applications',
      'organizations',
      'worksheets',
      'records',
      'actions',
      'exports',
      'processes',
      'reports',
      'shares',
      'copies',
      'demo',
    ],
  },
]

/** The place of a file's room, or -1 for what stands in no room, such as the entry. */
const floorOf = ({ root, rooms }, path) => rooms.indexOf(relative(root, path).split(sep)[0])

/** Holds however an import is written: by "@/", by a relative path, or when it is needed only. */
export const roomOrder = {
  create(context) {
    const house = houses.find((each) => floorOf(each, context.filename) >= 0)
    if (!house) return {}
    const floor = floorOf(house, context.filename)

    function check({ source: imported }) {
      const name = imported?.value
      if (typeof name !== 'string' || !/^(@\/|\.)/.test(name)) return
      const target = name.startsWith('@/')
        ? resolve(source, name.slice(2))
        : resolve(dirname(context.filename), name)
      const above = floorOf(house, target)
      if (above <= floor) return
      const message = `${house.rooms[floor]} may not import from ${house.rooms[above]}: rooms build on those before them.`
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
