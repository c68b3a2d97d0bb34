import type { RecordAddress } from '@/catalog'
import type { EnrichedEntity, StateNaming } from './definition'

export const deriveEntityPath = (restBasePath: string) =>
  restBasePath.replace(/^tulan\//, '') as RecordAddress

const toCamelCase = (text: string): string =>
  text.replace(/-([a-z])/g, (_, letter: string) => letter.toUpperCase())

export const capitalised = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1)

export const toConstantCase = (text: string): string => text.toUpperCase().replaceAll('-', '_')

export interface StateNames {
  sref: string
  listState: string
  editState: string
}

/** A path that ends in "s" names the list and the record alike. */
export function deriveStateNames(entityPath: string, naming: StateNaming): StateNames {
  const editState = naming === 'camelCase' ? toCamelCase(entityPath) : entityPath
  const sref = editState.endsWith('s') ? editState : `${editState}s`
  return { sref, listState: sref, editState }
}

/** Where the server keeps the records, as "incident" or "healthcare/intervention". */
export const recordAddress = ({ restBasePath, entityPath }: EnrichedEntity) =>
  (restBasePath.replace(/^\/rest\/(tulan\/)?/, '') || entityPath) as RecordAddress

/** What a page calls its record: "nearMiss", with the parameter "nearMissId", for "near-miss". */
export const recordName = ({ entityPath }: Pick<EnrichedEntity, 'entityPath'>): string =>
  toCamelCase(entityPath)

type Named = Pick<EnrichedEntity, 'entityPath' | 'editState' | 'stateParent'>

export function newRecordState({ entityPath, editState, stateParent }: Named): string {
  if (stateParent === 'managing-entity') return `managing-entity.${entityPath}-new`
  return `${stateParent ?? 'company'}.new${capitalised(toCamelCase(editState))}`
}

/** Adds the icon family to a bare name. */
export const iconClasses = (icon: string | undefined): string | undefined =>
  icon?.replace(/^fa-\S*$/, 'fa $&')
