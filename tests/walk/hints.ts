import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { RunningServer } from '../../demo-server/server.ts'

type Store = RunningServer['store']

export type Params = Record<string, unknown>

export interface Samples {
  /** The first sample record at an address that the account may see. */
  first<Kind = { _id: string }>(address: string, query?: object): Promise<Kind | undefined>
  /** The stand-in server's records, for adding one that the page needs. */
  store: Store
}

export interface WalkHint {
  /** Sample accounts to open it as, in place of the usual ones. */
  accounts?: string[]
  /** Values that the walk can't find itself; `null` leaves a parameter empty. */
  params?: Params | ((samples: Samples) => Promise<Params>)
  /** The state only leads on to this one. */
  leadsTo?: string
}

/**
 * Tells the walk how to open states, by their names; the default export of a `tests/**\/*.walk.ts`.
 *
 * @example
 * export default defineWalkHints({ 'company.resources': { params: { category: 'OTHER', action: null } } })
 */
export const defineWalkHints = (hints: Record<string, WalkHint>) => hints

export async function loadHints(): Promise<Record<string, WalkHint>> {
  const folder = join(import.meta.dirname, '..')
  const names = readdirSync(folder, { recursive: true, encoding: 'utf8' })
  const files = names.filter((name) => name.endsWith('.walk.ts')).map((name) => join(folder, name))
  const modules = await Promise.all(files.map((file) => import(pathToFileURL(file).href)))
  return Object.assign({}, ...modules.map((module) => module.default))
}
