import { entityService } from '@/core/records/entityService'
import { ifRefused, post } from '@/core/records/requests'
import type { EntityQuery, EntityReference, QueryAnswer, TulanRecord } from '@/core/records/types'
import { typeInfo } from '@/core/records/typeInfo'
import { codeText, findText } from '@/ui/translate'
import { detailsOf, fieldsToTellApart } from './apart'
import { joinDetails } from './pickerItems'

/** Full class names of the server, aliases with a leading dot, or type codes such as "EMPLOYEE". */
export interface NameSearch {
  classes?: readonly string[]
  excludedClasses?: readonly string[]
  /** Only the records of these companies, and those that belong to none. */
  companyIds?: readonly string[]
}

interface FoundGroup {
  /** Key of its text; some types have theirs under another one. */
  name: string
  entities?: EntityReference[]
}

/** A record found by its name, under the name of its group when there are several. */
export interface FoundRecord extends EntityReference {
  groupName?: string
  /** What tells it from others of the same name. */
  details?: string
}

async function searchAll(text: string, search: NameSearch): Promise<FoundRecord[]> {
  const { classes = [], excludedClasses = [] } = search
  const body = {
    nameLike: text,
    includedClassesOrInterfaces: classes,
    excludedClassesOrInterfaces: excludedClasses,
  }
  const path = ['name-like', 'with-implementor-info'] as const
  const groups = (await entityService.customPostRequest<FoundGroup[] | null>(...path, body)) ?? []
  if (groups.length < 2) return groups[0]?.entities ?? []
  return groups.flatMap(({ name, entities = [] }) => {
    const groupName = findText(name) ?? typeInfo.getTypeInfo(entities[0]?.type)?.name ?? codeText(name)
    return entities.map((entity) => ({ ...entity, groupName }))
  })
}

/** The search of all companies answers with the first ones only, and these may all be those of others. */
async function searchWithin(companyIds: readonly string[], text: string, classes: readonly string[]) {
  const found = classes.map(async (type): Promise<FoundRecord[]> => {
    const address = typeInfo.getTypeInfo(type)?.address
    if (!address) return []
    const query = {
      companyIds: [...companyIds],
      fields: ['name', 'uniqueName'],
      pageSize: 50,
      currentPage: 1,
    }
    const records = await queryByName<EntityReference>(`${address}/query`, text, query).catch(ifRefused([]))
    return records.map((record) => ({ ...record, type }))
  })
  return (await Promise.all(found)).flat()
}

function isOfOthers({ companyRef, companyRefs }: TulanRecord, companyIds: readonly string[]): boolean {
  const own = [companyRef, ...(companyRefs ?? [])].flatMap((company) => company?._id ?? [])
  return own.length > 0 && !own.some((id) => companyIds.includes(id))
}

/** The search knows names and numbers; what else tells the records apart is read with one query a type. */
export async function withDetails(
  found: readonly FoundRecord[],
  companyIds?: readonly string[],
): Promise<FoundRecord[]> {
  const read = [...new Set(found.map(({ type = '' }) => type))].map(async (type) => {
    const { address, tellApart } = typeInfo.getTypeInfo(type) ?? {}
    if (!address || !(tellApart || companyIds)) return []
    const ids = found.filter((one) => one.type === type).map(({ _id }) => _id)
    const fields = new Set([...fieldsToTellApart(type), ...(companyIds ? ['companyRef', 'companyRefs'] : [])])
    const records = queryByName(`${address}/query`, '', { ids, fields: [...fields] })
    // They can be chosen by their names alone, unless nobody knows whose they are.
    return records.catch(companyIds ? ifRefused([]) : () => [])
  })
  const records = new Map((await Promise.all(read)).flat().map((record) => [record._id, record]))
  return found.flatMap((one) => {
    const record = records.get(one._id)
    if (companyIds && (!record || isOfOthers(record, companyIds))) return []
    const details = record && joinDetails(detailsOf(record, one.type))
    return details ? { ...one, details } : one
  })
}

export async function findByName(text: string, search: NameSearch = {}): Promise<FoundRecord[]> {
  const { companyIds, classes = [] } = search
  const [own, all] = await Promise.all([
    companyIds ? searchWithin(companyIds, text, classes) : [],
    searchAll(text, search),
  ])
  const once = new Map([...own, ...all].map((one) => [one._id, one]))
  return withDetails([...once.values()], companyIds)
}

/**
 * The records that a query such as "machinery/query" finds; a typed text has to be in their names. Whoever may
 * not see them stays on the page.
 */
export async function queryByName<Kind = TulanRecord>(
  path: string,
  text: string,
  query: EntityQuery = {},
): Promise<Kind[]> {
  const data = text ? { ...query, nameLike: text } : query
  const answer = await post<QueryAnswer<Kind> | Kind[] | null>(path, { data, showError: false })
  return Array.isArray(answer) ? answer : (answer?.list ?? [])
}
