/*
 * Manages tags and keeps the references to them on other records in step. Which types can carry
 * tags comes from the entity registry, and `replaceTag` walks their records whenever a tag is
 * changed, merged or removed. New and changed tags pass through `checked` before they are stored.
 * The area also fills in sample tags, adds filters by tag and by type, and tells a reader whether
 * a tag may be deleted.
 */
import { entityRegistry } from '../../../src/catalog/recordTypes/entityRegistry.ts'
import { defineArea, type SeedContext } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { type Records, typeOf } from '../../records/records.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { forbidden, Refusal } from '../../refusal.ts'
import { refTo } from '../../seed/samples.ts'
import { ownersByType } from './owners.ts'

interface Tag extends StoredRecord {
  /**
   * The class names the tag is offered for. The filter below takes a missing or empty list as "all
   * types", but `ownersOf` names types without tagged records only if they are listed here.
   */
  restrictToClasses?: string[]
}

/**
 * The registry's base paths start with "tulan/", while the store is addressed without it, so the
 * prefix is cut off.
 */
const taggablePaths = new Set(
  [...entityRegistry.values()]
    .filter(({ interfaces }) => interfaces.includes('Taggable'))
    .map(({ registry }) => registry.restBasePath.replace('tulan/', '')),
)

const tagsOf = (record: StoredRecord) => (record.tags ?? []) as Reference[]
const carries = (record: StoredRecord, ids: unknown[]) => tagsOf(record).some(({ _id }) => ids.includes(_id))
/** Aliases such as ".Incident" name the same class as its full name. */
const shortName = (className: unknown) => String(className).split('.').at(-1)

/** Puts another tag, or none, in the place of one on every record that carries it. */
function replaceTag(store: Store, id: string, by?: StoredRecord): void {
  // `filter` builds its own list before the first `put`, so storing changed records does not
  // disturb the loop over them.
  for (const path of taggablePaths)
    for (const record of store.all(path).filter((one) => carries(one, [id]))) {
      // Other tags stay where they are. With tags A, B, C, replacing B by D gives A, D, C; without
      // a replacement the empty list vanishes in `flatMap` and leaves A, C.
      const tags = tagsOf(record).flatMap((tag) => (tag._id !== id ? tag : by ? refTo('tag', by) : []))
      // A record may already carry the replacement. Merging A into B on a record with both gives B
      // twice, and the map keyed by id brings that back to one.
      store.put(path, { ...record, tags: [...new Map(tags.map((tag) => [tag._id, tag])).values()] })
    }
}

/** The types that the tag is offered for are named also while no record of them carries it. */
const ownersOf = ({ _id, restrictToClasses }: Tag, records: Records) =>
  ownersByType(
    records,
    [...taggablePaths].map(typeOf),
    (record) => carries(record, [_id]),
    ({ className }) => restrictToClasses?.includes(className),
  )

/**
 * `availableOperations` is worked out for each reader by the GET route. It is dropped here so that
 * a client sending back what it read does not get it stored.
 */
function checked({ availableOperations: _availableOperations, ...tag }: Tag, records: Records): Tag {
  const name = String(tag.name ?? '').trim()
  if (!name) throw new Refusal(400, 'MALFORMED_REQUEST')
  // The fallback to the user's first owner serves only the comparison below; the returned tag is
  // not given an owner here.
  const ownerId = tag.ownerId ?? records.user.ownerIds[0]
  // Names must differ within one owner, ignoring case, so "Audit" and "AUDIT" collide. A tag is
  // not compared with itself, which lets an update keep its name.
  const isTaken = (other: Tag) =>
    other.ownerId === ownerId &&
    other._id !== tag._id &&
    String(other.name).toUpperCase() === name.toUpperCase()
  if (records.all('tag').some(isTaken)) throw new Refusal(409, 'TAG_NAME_TAKEN')
  return { ...tag, name }
}

function mayDelete(tag: Tag, records: Records): boolean {
  const { deleteOwn, deleteOthers } = typeOf('tag').rights
  // A tag without a recorded creator counts as someone else's and needs the right to delete
  // others' tags.
  const isOwn = (tag.createdByRef as Reference | undefined)?._id === records.user._id
  // Delegation is looked at only when the user lacks the right itself.
  return records.holds((isOwn ? deleteOwn : deleteOthers)!) || records.isDelegated('DELETE', 'tag', tag)
}

/** By tag: the types that carry it, and one of how many records does. */
const sampleUses: Record<string, [paths: string[], every: number]> = {
  'Yüksekte çalışma': [['risk', 'near-miss', 'non-conformity'], 17],
  'Bakım duruşu': [['non-conformity', 'preventive', 'machinery'], 23],
  'Yeni ekipman': [['machinery', 'risk'], 19],
}

function tagSamples({ store }: SeedContext): void {
  for (const tag of store.all('tag')) {
    // A tag not named in the samples gets no paths, so the loop below does nothing for it.
    const [paths = [], every = 1] = sampleUses[String(tag.name)] ?? []
    for (const path of paths) {
      // Positions are counted among the records of the tag's own owner. The records are read again
      // for each tag, so one that was tagged a moment ago keeps that tag when a second is
      // appended.
      const own = store.all(path).filter(({ ownerId }) => ownerId === tag.ownerId)
      // Starts at the fourth record: with 17 these are the indexes 3, 20, 37. A type with three
      // records or fewer gets no tag.
      const tagged = own.filter((_, index) => index % every === 3)
      store.putAll(
        path,
        tagged.map((record) => ({ ...record, tags: [...tagsOf(record), refTo('tag', tag)] })),
      )
    }
  }
}

export default defineArea({
  seeds: { tags: { after: ['cooperation', 'incidents', 'equipment'], fill: tagSamples } },
  filters: {
    '*': { tagsIdsIn: (wanted, record) => carries(record, [wanted].flat()) },
    tag: {
      // A tag without types is for all of them.
      relatedClasses: (wanted, { restrictToClasses = [] }: Tag) =>
        !restrictToClasses.length ||
        [wanted].flat().some((className) => restrictToClasses.map(shortName).includes(shortName(className))),
    },
  },
  afterRemove: { tag: ({ _id }, { store }) => replaceTag(store, _id) },
  routes(app, { store }) {
    function readable(records: Records, id: string): Tag {
      records.demand(typeOf('tag').rights.read)
      return records.get('tag', id)
    }

    app.get('/tulan/tag/tag-owners/:id', (c) =>
      c.json(ownersOf(readable(c.var.records, c.req.param('id')), c.var.records)),
    )
    app.get('/tulan/tag/:id', (c) => {
      const tag = readable(c.var.records, c.req.param('id'))
      const status = mayDelete(tag, c.var.records) ? 'AUTHORIZED' : 'NOT_AUTHORIZED'
      return c.json({ ...tag, availableOperations: { operations: { DELETE: { status } } } })
    })
    app.post('/tulan/tag', async (c) => {
      const { records } = c.var
      return c.json(records.create('tag', checked(await c.req.json<Tag>(), records)))
    })
    app.put('/tulan/tag', async (c) => {
      const { records } = c.var
      const tag = records.update('tag', checked(await c.req.json<Tag>(), records))
      // Replacing the tag by itself puts a fresh reference on every record that carries it, so a
      // new name shows there too.
      replaceTag(store, tag._id, tag)
      return c.json(tag)
    })
    app.put('/tulan/tag/merge-and-delete-tags/:id', async (c) => {
      const { records } = c.var
      const { fromTagIds, toTagId } = await c.req.json<{ fromTagIds?: string[]; toTagId: string }>()
      // The id in the path must be one of the tags to merge. The target must not be, or it would
      // be removed along with them after taking their place.
      if (
        !Array.isArray(fromTagIds) ||
        !fromTagIds.includes(c.req.param('id')) ||
        fromTagIds.includes(toTagId)
      )
        throw new Refusal(400, 'MALFORMED_REQUEST')
      const target = records.get('tag', toTagId)
      records.together(() => {
        for (const id of fromTagIds) {
          // Has to come before the removal: `afterRemove` strips a removed tag from all records,
          // and by then nothing would show which of them should get the target.
          replaceTag(store, id, target)
          if (!records.remove('tag', id).removed) throw forbidden()
        }
      })
      return c.json(target)
    })
  },
})
