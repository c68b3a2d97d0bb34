// @vitest-environment node
import { expect, test } from 'vitest'
import type { Reference } from '../context.ts'
import { recordTypes } from '../records/recordTypes.ts'
import type { StoredRecord } from '../records/store.ts'
import { useServer } from '../testing/testServer.ts'

const server = useServer()
const day = 86_400_000

/** References anywhere in a record, with where they stand. */
function* referencesIn(value: unknown, place = ''): Generator<[place: string, reference: Reference]> {
  // Arrays are walked like objects, with the index as the name, so a place reads like
  // .companyRefs.0. A record must not contain itself, or this would not end.
  if (typeof value !== 'object' || value === null) return
  const { _id, type } = value as Reference
  // The record itself has an empty place and is not taken for a reference. What is found is still
  // searched further inside.
  if (place && type && /^[0-9a-f]{24}$/.test(_id)) yield [place, value as Reference]
  for (const [name, inner] of Object.entries(value)) yield* referencesIn(inner, `${place}.${name}`)
}

/**
 * Records under resource/ are not searched for references, though the test below accepts them as
 * targets.
 */
const samples = () => {
  const { store } = server.get()
  const paths = [...recordTypes.keys()].filter((path) => !path.startsWith('resource/'))
  return paths.flatMap((path) => store.all(path).map((record) => ({ path, record })))
}

test('sample records refer to records that exist, of their own tenant', () => {
  const { store } = server.get()
  const known = new Map(
    [...recordTypes.keys(), 'user', 'managing-entity']
      .flatMap((path) => store.all(path))
      .map((one) => [one._id, one]),
  )
  // Causes are stored within their analysis, sources within their group.
  const withParts = [
    ...store
      .all('root-cause')
      .map(({ content, ownerId }) => ({ ownerId, parts: (content as { items?: StoredRecord[] })?.items })),
    ...store
      .all('crawl-container')
      .map(({ crawlResources, ownerId }) => ({ ownerId, parts: crawlResources as StoredRecord[] })),
  ]
  // Parts carry no tenant here, so each takes its container's, which the comparison below needs.
  for (const { ownerId, parts = [] } of withParts)
    for (const part of parts) known.set(part._id, { ...part, ownerId })
  const tenantOf = ({ ownerId, ownerIds }: StoredRecord) => ownerId ?? (ownerIds as string[])[0]
  /** A contractor contract names places of its client, who is another tenant. */
  const wantedTenant = (record: StoredRecord, place: string) =>
    place.startsWith('.contracting') ? (record.contractingEntityRef as Reference)._id : tenantOf(record)
  const wrong = samples().flatMap(({ path, record }) =>
    [...referencesIn(record)]
      // A row of a form is no record; the form stands beside it.
      .filter(([, { type }]) => !type?.endsWith('.FormInputItem'))
      .filter(([place, { _id, name }]) => {
        // A reference holds a copy of its target's name, so renaming a record without updating the
        // references to it fails here too.
        const target = known.get(_id)
        return !target || target.name !== name || tenantOf(target) !== wantedTenant(record, place)
      })
      .map(([place, { type, name }]) => `${path}${place} ${type} ${name}`),
  )
  // Repeats are dropped and 20 entries kept, so that a failure stays readable.
  expect([...new Set(wrong)].slice(0, 20)).toEqual([])
})

test('nothing that has been done lies in the future', () => {
  const done = ['creationDate', 'completionDate', 'findingDate', 'certificationDate', 'checkedAt']
  // A day's grace lets through times later today: a record dated 17:00 passes when the test runs
  // at 9:00.
  const now = Date.now() + day
  // A record without one of these fields passes, because Number(undefined) is NaN and compares as
  // false.
  const early = samples().flatMap(({ path, record }) =>
    done.filter((field) => Number(record[field]) > now).map((field) => `${path}.${field}`),
  )
  expect([...new Set(early)]).toEqual([])
})
