import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { Hono } from 'hono'
import type { Env, Parts } from './context.ts'
import type { Filter } from './query.ts'
import { recordTypes, type RecordType } from './recordTypes.ts'
import type { Records } from './records.ts'

/** A reference list: itself, or made for the user, the language ("TR", "EN") and what follows its name. */
export type ReferenceList =
  | unknown[]
  | ((asked: { records: Records; language: string; rest: string[] }) => unknown)

/** What generic records can't do for one part of the system. */
export interface Area {
  /** Record types beside those that every server has. */
  recordTypes?: RecordType[]
  /** Routes below `/rest`, for signed-in users; they win over the generic ones. */
  routes?: (app: Hono<Env>, parts: Parts) => void
  /** By name, as in `tulan/reference/<name>`. */
  references?: Record<string, ReferenceList>
  /** What words of a query mean, by record path; "*" for all paths. */
  filters?: Record<string, Record<string, Filter>>
  /** Sample data by name; each is filled in once. */
  seeds?: Record<string, (parts: Parts) => void | Promise<void>>
}

const registered: Area[] = []

export function registerArea(area: Area): void {
  registered.push(area)
  for (const type of area.recordTypes ?? []) recordTypes.set(type.path, type)
}

export const areas = {
  all: registered as readonly Area[],
  filters(path: string): Record<string, Filter> {
    const found = registered.map(({ filters }) => ({ ...filters?.['*'], ...filters?.[path] }))
    return Object.assign({}, ...found) as Record<string, Filter>
  },
  reference: (name: string): ReferenceList | undefined =>
    registered.find(({ references }) => references && Object.hasOwn(references, name))?.references?.[name],
}

/** Every file of the folder `areas` registers itself when it is loaded. */
export async function loadAreas(): Promise<void> {
  const folder = join(import.meta.dirname, 'areas')
  const files = readdirSync(folder).filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts'))
  for (const file of files.toSorted()) await import(/* @vite-ignore */ pathToFileURL(join(folder, file)).href)
}
