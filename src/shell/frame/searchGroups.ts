import { typeInfo } from '@/core/records/typeInfo'
import type { EntityReference } from '@/core/records/types'
import type { ShownItem } from '@/framework/menu/menuItem'
import { findText } from '@/ui/translate'

export interface FoundRecord extends EntityReference {
  companyName?: string
}

/** A place in a crawled document. */
export interface FoundDocument {
  name: string
  url: string
  originHost?: string
  /** Pieces of markup around the found words. */
  highlightedContent?: { original?: string; revised?: string }[]
}

interface RecordGroup {
  _class: string
  /** A text's key, or the text. */
  name: string
  entities: FoundRecord[]
}

interface DocumentGroup {
  _class: '.NamedElasticSearchResult'
  name: string
  entities: FoundDocument[]
}

/** What the server found of one kind. */
export type FoundGroup = RecordGroup | DocumentGroup

interface Heading {
  name: string
  /** How much of the results' width it takes. */
  width: 'quarter' | 'half' | 'full'
}

/** A group as it is shown. Records are drawn by the cell renderer of this name. */
export type ResultBlock = Heading &
  (
    | { kind: 'menu'; entries: ShownItem[] }
    | { kind: 'documents'; entries: FoundDocument[] }
    | { kind: 'records'; renderer: string; entries: FoundRecord[] }
  )

const records = 'com.halvestor.tulan.rest.dto.NamedNameableEntityList'
const unit = 'com.halvestor.tulan.model.managingentity.OrganizationalUnitWithQueryCompanyBucket'

const isOfDocuments = (group: FoundGroup): group is DocumentGroup =>
  group._class === '.NamedElasticSearchResult'
const hasUnits = ({ entities }: RecordGroup) => entities[0]?.type === unit
const hasHeading = ({ name = '' }: FoundGroup) => name !== name.toUpperCase() || findText(name) !== undefined

/** Where the group's name is a key without a text, its heading is what the type is called; types without pages are left out. */
function withHeading(group: FoundGroup): FoundGroup[] {
  if (hasHeading(group)) return [group]
  if (isOfDocuments(group)) return []
  const [first] = group.entities
  const name = first && typeInfo.getDetailAddress(first) && typeInfo.getTypeInfo(first.type)?.name
  return name ? [{ ...group, name }] : []
}
const isOf = (name: string) => (group: RecordGroup) => group._class === name

type Kind = Pick<Heading, 'width'> & { renderer: string; holds: (group: RecordGroup) => boolean }

/** Records without a page of their own would be names that lead nowhere. */
const withPages = (group: RecordGroup): RecordGroup => ({
  ...group,
  entities: group.entities.filter((entity) => typeInfo.getDetailAddress(entity)),
})
const isOfCompanies = ({ entities }: RecordGroup) => entities[0]?.type === 'COMPANY'

/** In the order in which they are shown. */
const recordKinds: Kind[] = [
  {
    width: 'quarter',
    renderer: 'ENTITY_RELATION',
    holds: (group) => group._class === records && !hasUnits(group),
  },
  { width: 'quarter', renderer: 'VIDEO', holds: isOf('.NamedVideoResult') },
  { width: 'half', renderer: 'ORGUNIT', holds: hasUnits },
  { width: 'half', renderer: 'COUNTRY', holds: isOf('.NamedCountryResult') },
  { width: 'half', renderer: 'ROOTCAUSE_CATEGORYITEM', holds: isOf('.NamedRootCauseCategoryItemResult') },
  { width: 'half', renderer: 'SUSTAINABILITY_CATEGORY', holds: isOf('.NamedSustainabilityStandartResult') },
]

/** Records that the results would show alike, such as two employees of one name in one company. */
export function namesakesIn(blocks: readonly ResultBlock[]): FoundRecord[] {
  const alike = new Map<string, FoundRecord[]>()
  for (const found of blocks.flatMap((block) => (block.kind === 'records' ? block.entries : []))) {
    const info = typeInfo.getTypeInfo(found.type, found)
    const number = info && 'uniqueName' in info ? info.uniqueName : found.uniqueName
    const shown = [found.type, number, found.name, found.companyName].join('\n')
    alike.set(shown, [...(alike.get(shown) ?? []), found])
  }
  return [...alike.values()].filter(({ length }) => length > 1).flat()
}

/** The found groups kind by kind, without the empty ones and those of unknown kinds. */
export function resultBlocks(menu: ShownItem[], found: FoundGroup[]): ResultBlock[] {
  const groups = found.filter((group) => group?.entities?.length).flatMap(withHeading)
  // Most who search want to get to a company.
  const recordGroups = groups
    .filter((group): group is RecordGroup => !isOfDocuments(group))
    .toSorted((one, other) => Number(isOfCompanies(other)) - Number(isOfCompanies(one)))
  const blocks: ResultBlock[] = [
    { kind: 'menu', name: 'SEARCH.PAGES', width: 'quarter', entries: menu },
    ...recordKinds.flatMap(({ width, renderer, holds }) =>
      recordGroups
        .filter(holds)
        .map(renderer === 'ENTITY_RELATION' ? withPages : (group) => group)
        .map(({ name, entities }) => ({
          kind: 'records' as const,
          name,
          width,
          renderer,
          entries: entities,
        })),
    ),
    ...groups.filter(isOfDocuments).map(({ name, entities }) => ({
      kind: 'documents' as const,
      name,
      width: 'full' as const,
      entries: entities,
    })),
  ]
  return blocks.filter(({ entries }) => entries.length)
}
