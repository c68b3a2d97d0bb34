import type { TypeInfoEntry, TypeInfoTable } from '@/catalog/typeInfo/typeInfoEntry'
import { navigation } from '@/core/http/hooks'
import { findText, t } from '@/ui/translate'
import type { EntityReference } from './types'

export type { TypeInfoEntry, TypeInfoTable }

/** What is known of the record that is to be shown. */
export interface ShownRecord {
  id?: string
  name?: string
  uniqueName?: string
  internalUniqueName?: string
  durationScope?: string
  /** The reference or row that it was found in. */
  entityArrayItem?: object
}

const longestUniqueName = 10

const entries = new Map<string, TypeInfoEntry>()
const aliases = new Map<string, string>()

/** `a.b.c` of an object; empty when there is nothing. */
function textAt(values: object, path: string): string {
  const value = path
    .split('.')
    .reduce<unknown>((inner, name) => (inner as Record<string, unknown> | undefined)?.[name], values)
  return encodeURIComponent(String(value ?? ''))
}

function shownUniqueName({ uniqueName, internalUniqueName }: ShownRecord): string | undefined {
  if (internalUniqueName) return internalUniqueName
  return uniqueName && uniqueName.length <= longestUniqueName ? uniqueName : undefined
}

function entryOf(type = ''): TypeInfoEntry | undefined {
  const alias = aliases.get(type) ?? ''
  // A subclass points to its base class, which a module may have made an alias itself.
  return entries.get(type) ?? entries.get(alias) ?? entries.get(aliases.get(alias) ?? '')
}

function getTypeInfo(type: string | undefined, record: ShownRecord = {}): TypeInfoEntry | null {
  const entry = entryOf(type)
  if (!entry) return null
  const info = { ...entry }
  if (info.href)
    info.href = info.href.replace(/\$\{([^}]+)\}/g, (_, path: string) => textAt({ type, ...record }, path))
  if (info.uniqueName?.startsWith('internal')) info.uniqueName = shownUniqueName(record)
  if (info.name) info.name = t(info.name)
  return info
}

type Target = EntityReference & Omit<ShownRecord, 'id'>

/** The address of a record's page, such as "employee/<id>"; undefined when it has none. */
function getDetailAddress(target: Target): string | undefined {
  const { type, _id } = target
  // A reference to a row of a form leads to that row.
  const entityArrayItem = { formInputItemFocus: _id, ...target }
  const href = getTypeInfo(type, { entityArrayItem, ...target, id: _id })?.href
  if (!href || href === '#') return undefined
  // An address with a query names the record itself.
  return href.includes('?') ? href : `${href}/${encodeURIComponent(_id)}`
}

export const typeInfo = {
  getTypeInfo,

  /** What a single record is called, while most entries have the name of their list. */
  getNameOfOne(type: string | undefined): string | undefined {
    const key = entryOf(type)?.name
    return key && (findText(key.replace(/\.MULTIPLE_NAME$/, '.NAME')) ?? t(key))
  },

  getDetailAddress,

  /** Later entries replace earlier ones. The keys share the entry of the one at `mainIndex`. */
  setTypeInfo(keys: string | string[], entry: TypeInfoEntry, mainIndex = 0): void {
    const all = [keys].flat()
    const main = all[mainIndex]!
    entries.set(main, entry)
    if (all.length > 1) for (const key of all) aliases.set(key, main)
  },

  /** The entries that the page starts with. */
  setTable({ valueMap, keyMap }: TypeInfoTable): void {
    for (const [key, entry] of Object.entries(valueMap)) entries.set(key, entry)
    for (const [key, main] of Object.entries(keyMap)) aliases.set(key, main)
  },

  /** Opens the page of the referenced record, if there is one. */
  gotoEntityDetailPage(target: Target): void {
    const address = getDetailAddress(target)
    if (address) navigation.open(address)
  },
}
