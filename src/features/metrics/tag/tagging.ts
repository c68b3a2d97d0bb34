import { i18nService } from '@/core/i18n/i18nService'
import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import { viewer } from '@/core/session/viewer'
import { propsFilter } from '@/framework/formats'
import { storeChanges } from '@/framework/records/lifeCycle/newest'
import { type Tag, type Taggable, tagClass } from './tag'

/** A tag, or without an `_id` a name that was typed. */
export type TagChoice = Pick<Tag, '_id' | 'name'>

const mostOffered = 25

export const worksForSeveral = () => (viewer()?.managingEntities.length ?? 0) > 1

export const classOf = ({ _class, type }: Taggable): string | undefined => _class || type

/** What the chooser lists for a typed text: the tag of that name first, a new name last. */
export function choicesFor(text: string, offered: readonly Tag[], chosen: readonly TagChoice[]): TagChoice[] {
  const name = text.trim()
  // In Turkish "Sac" isn't "Saç".
  const { compare } = new Intl.Collator(i18nService.locale, { sensitivity: 'base' })
  const isNamed = (tag: TagChoice) => compare(tag.name ?? '', name) === 0
  const free = offered.filter(({ _id }) => !chosen.some((tag) => tag._id === _id))
  const found = propsFilter(free, { name })
    .toSorted((one, other) => Number(isNamed(other)) - Number(isNamed(one)))
    .slice(0, mostOffered)
  return !name || offered.some(isNamed) || chosen.some(isNamed) ? found : [...found, { name }]
}

/** References to the tags; of those with the same name only the first stays. */
export const referencesTo = (tags: readonly TagChoice[]): EntityReference[] =>
  tags
    .filter(({ name }, index) => tags.findIndex((tag) => tag.name === name) === index)
    .map((tag) => createReference(tag, tagClass))

/** Unlike among the offered tags, accents make a difference here. */
export const namesakeOf = (name: string, all: readonly Tag[]): Tag | undefined =>
  all.find((tag) => tag.name?.toUpperCase() === name.toUpperCase())

export async function tenantOf({ ownerId, companyRef, companyRefs }: Taggable): Promise<string | undefined> {
  const companyId = (companyRef ?? companyRefs?.[0])?._id
  if (ownerId || !companyId) return ownerId
  return (await entityService.findById('company', companyId))?.ownerId
}

/** Whoever works for several tenants sees the tags of them all; a record gets those of its own. */
export async function tagsFor<Kind extends TulanRecord>(record: Taggable, tags: Kind[]): Promise<Kind[]> {
  if (!worksForSeveral()) return tags
  const tenant = await tenantOf(record)
  return tags.filter(({ ownerId }) => ownerId === tenant)
}

/** Opens the tag of that name to the record's type, or creates one if the tenant has none. */
export function storeTag(name: string, ownerId: string, record: Taggable, all: readonly Tag[]): Promise<Tag> {
  const known = namesakeOf(name, all)
  const classes = [...(known?.restrictToClasses ?? []), classOf(record) ?? []].flat()
  const restrictToClasses = [...new Set(classes)]
  return known
    ? storeChanges<Tag>('tag', known, { ...known, restrictToClasses })
    : entityService.create<Tag>('tag', { name, ownerId, restrictToClasses })
}
