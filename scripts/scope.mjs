import { existsSync, readdirSync } from 'node:fs'
import { join, relative, resolve, sep } from 'node:path'
import { refuse, root } from './setup.mjs'

const exists = (path) => existsSync(join(root, path))

/** What an area has outside `src/`: its browser flows and its share of the stand-in server. */
const companionsOf = (area) => [`tests/${area}`, `tests/${area}.spec.ts`, `demo-server/areas/${area}`]

function pathsOf(name) {
  const path = relative(root, resolve(root, name)).split(sep).join('/') || '.'
  if (exists(path)) {
    const [, area] = /^src\/[^/]+\/([^/]+)$/.exec(path) ?? []
    return [path, ...(area ? companionsOf(area) : [])]
  }
  const layers = readdirSync(join(root, 'src')).map((layer) => `src/${layer}/${path}`)
  return [`src/${path}`, ...layers, ...companionsOf(path)]
}

/**
 * The folders and files that the names on a command line stand for. An area or a layer, by its name or its
 * folder, brings its flows and its stand-in routes; any other path stands for itself.
 *
 * @example
 * scopeOf(['organisation']) // ['src/features/organisation', 'tests/organisation']
 */
export function scopeOf(names) {
  const paths = names.flatMap((name) => {
    const found = pathsOf(name).filter(exists)
    if (!found.length) {
      const inside = filesIn('src').filter((path) => path.endsWith(`/${name}`))
      const hint = inside.length ? `, but there is ${inside.join(', ')}` : ''
      refuse(`"${name}" is no area, folder or file of this project${hint}.`)
    }
    return found
  })
  return [...new Set(paths)]
}

export const isInScope = (file, scope) =>
  scope.some((path) => path === '.' || file === path || file.startsWith(`${path}/`))

/** The files below some folders, relative to the project and with forward slashes. */
export const filesIn = (...folders) =>
  folders.flatMap((folder) =>
    readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' }).map(
      (name) => `${folder}/${name.split(sep).join('/')}`,
    ),
  )
