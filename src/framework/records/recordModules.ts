import type { RecordAddress } from '@/catalog'
import type { RightId } from '@/catalog/rights'
import type { TulanRecord } from '@/core/records/types'
import type { Destination, Redirects } from './entityDetail'

/** What a record screen takes from its module. */
export interface RecordModule {
  address: RecordAddress
  /** Keys of texts. */
  listTitle: string
  newTitle?: string
  createRight?: RightId
  /** Names of the states that the module has. */
  states: { record?: string; new?: string; list?: string; companyList?: string }
}

const modules = new WeakMap<object, RecordModule>()

export const registerRecordModule = (declaration: object, module: RecordModule): void =>
  void modules.set(declaration, module)

export function recordModuleOf(declaration: object): RecordModule {
  const module = modules.get(declaration)
  if (!module) throw new Error("The screen's module is not registered, or has no definition")
  return module
}

/** The list of the record's company; without one, the list of all companies. */
export function listOf(
  { list, companyList }: RecordModule['states'],
  { companyRef, companyRefs }: TulanRecord,
): Destination | undefined {
  const companyId = (companyRef ?? companyRefs?.[0])?._id
  if (companyId && companyList) return { state: companyList, params: { companyId } }
  return list ? { state: list } : undefined
}

/** A created record opens on its own page; a discarded or deleted one leads to a list. */
export function defaultRedirects({ states }: RecordModule): Redirects<TulanRecord> {
  const toList = (record: TulanRecord) => listOf(states, record)
  return { create: states.record ?? toList, cancelNew: states.list ?? toList, delete: toList }
}
