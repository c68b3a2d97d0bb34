/*
 * Answers requests that cut across record types: lists of names by id, search by name, lookup of a
 * scanned code, reading any entity by type and id, and changing which records another one stems
 * from. A type arrives as a class, a short class name or a code; pathOf and pathsOf turn it into
 * the path its records are kept under, and typeName turns a path back for the answer. Reading goes
 * through the records of the request, where rights are asked for, while the change of stemming
 * links writes to the store itself and so has to demand its right first.
 */
import { entityRegistry } from '../../../src/catalog/recordTypes/entityRegistry.ts'
import { fold } from '../../../src/ui/fold.ts'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { newRecordId } from '../../records/recordIds.ts'
import type { Records } from '../../records/records.ts'
import { recordTypes, typeCodes, type RecordType } from '../../records/recordTypes.ts'
import { diagnoses } from '../health/diagnoses.ts'
import { jobContracts } from '../organisation/workLists.ts'
import { notFound, Refusal } from '../../refusal.ts'
import type { StoredRecord } from '../../records/store.ts'
import { personBehind } from '../../session/contentTokens.ts'

/**
 * The order here is the order of the groups in an answer; searchNames puts 'user' in front.
 */
const searched = [
  'employee',
  'company',
  'department',
  'zone',
  'location',
  'non-conformity',
  'near-miss',
  'incident',
  'preventive',
]
/**
 * Groups not listed here get a key made of the type's name, as searchNames does with
 * MULTIPLE_NAME.
 */
const groupNames: Record<string, string> = {
  employee: 'SEARCH.GROUP.EMPLOYEE',
  user: 'SEARCH.GROUP.USER',
  company: 'SEARCH.GROUP.COMPANY',
  location: 'SEARCH.GROUP.LOCATION',
}

/**
 * Takes the path now and the records later, so a list is read anew for each request.
 */
const namesOf = (path: string) => (records: Records) =>
  records.all(path).map(({ _id, name }) => ({ id: _id, name }))

/** Names of records that tables know by their id only. */
const nameLists: Record<string, (records: Records) => { id: string; name: unknown }[]> = {
  ManagingEntity: namesOf('managing-entity'),
  ManagingUser: namesOf('user'),
  // This list and the diagnoses come from constants of other areas, so they ignore the records
  // they are given.
  ProcessDefinition: () =>
    jobContracts.map(({ processDefinitionId, name }) => ({ id: processDefinitionId, name })),
  MedicalDiagnosis: () => diagnoses.map(({ _id, name }) => ({ id: _id, name })),
}

/**
 * The dot put in front makes a short name fit whole words only: 'FormInputItem' fits a class
 * ending in '.FormInputItem', 'InputItem' does not. A name that brings its own dot is used as it
 * is.
 */
const isOfType = (type: RecordType, name: string) =>
  name === type.className ||
  name === type.name ||
  type.className.endsWith(name.startsWith('.') ? name : `.${name}`)

/** The path of a type given as a class, a short class name or a code. */
function pathOf(name: string): string {
  // Codes are tried before classes, so a code wins if a name could be read as both.
  const [coded] = Object.entries(typeCodes).find(([, code]) => code === name) ?? []
  const path = coded ?? [...recordTypes.values()].find((type) => isOfType(type, name))?.path
  if (!path) throw notFound()
  return path
}

/** The paths of a type, or of all types that implement an interface such as "RiskResolvingEntity". */
function pathsOf(name: string): string[] {
  // A full class name and a short one end up the same here, since interfaces are compared by their
  // last part.
  const shortName = name.split('.').at(-1)!
  const implementing = [...entityRegistry].filter(([, { interfaces }]) => interfaces.includes(shortName))
  // A name that nothing implements is taken for a single type, so the result is never empty:
  // pathOf throws when that fails too.
  return implementing.length
    ? implementing.map(([, { registry }]) => registry.restBasePath.replace('tulan/', ''))
    : [pathOf(name)]
}

/**
 * Expects a path that has a code or a record type; with neither it throws.
 */
const typeName = (path: string) => typeCodes[path] ?? recordTypes.get(path)!.className

const referenceOf = (path: string, { _id, name, uniqueName, internalUniqueName }: StoredRecord) => ({
  type: typeName(path),
  _id,
  name,
  uniqueName,
  internalUniqueName,
})

const formRowClass = 'com.halvestor.tulan.model.form.FormInputItem'
const stemmers = (record: StoredRecord) => (record.stemmingEntityRefs ?? []) as Reference[]

/**
 * Both sides are folded before they are compared, and a missing name counts as empty text. The
 * limit of 50 comes after the filter, so it counts hits and not records looked at.
 */
function findNamed(records: Records, path: string, text: string) {
  const wanted = fold(text)
  const fits = (value: unknown) => fold(String(value ?? '')).includes(wanted)
  return records
    .query(path)
    .filter((record) => fits(record.name) || fits(record.uniqueName))
    .slice(0, 50)
    .map((record) => referenceOf(path, record))
}

/**
 * A type without a list right is open to all. Unlike a demand this answers false, so callers can
 * leave a type out instead of refusing the request.
 */
function mayList(records: Records, path: string): boolean {
  const right = recordTypes.get(path)?.rights.list
  return !right || records.holds(right)
}

/**
 * Each entry may be a type or an interface that stands for several types.
 */
interface NameSearch {
  nameLike?: string
  includedClassesOrInterfaces?: string[]
  excludedClassesOrInterfaces?: string[]
}

/**
 * Exclusions win over inclusions, and a path reached twice, by its class and by an interface, is
 * searched once. Groups without hits are dropped, so a blank text gives an empty answer.
 */
function searchNames(records: Records, search: NameSearch) {
  const {
    nameLike = '',
    includedClassesOrInterfaces: included = [],
    excludedClassesOrInterfaces = [],
  } = search
  const excluded = new Set(excludedClassesOrInterfaces.flatMap(pathsOf))
  const paths = included.length ? included.flatMap(pathsOf) : ['user', ...searched]
  return [...new Set(paths)]
    .filter((path) => !excluded.has(path) && mayList(records, path))
    .map((path) => ({
      _class: 'com.halvestor.tulan.rest.dto.NamedNameableEntityList',
      name: groupNames[path] ?? `${recordTypes.get(path)!.name}.MULTIPLE_NAME`,
      entities: nameLike.trim() ? findNamed(records, path, nameLike.trim()) : [],
    }))
    .filter(({ entities }) => entities.length)
}

export default defineArea({
  routes(app, { store }) {
    app.get('/tulan/generate-mongo-id', (c) => c.text(newRecordId()))

    app.get('/tulan/name-list/:list', (c) => {
      const list = c.req.param('list')
      // Without the check for own keys, a name such as 'toString' would reach a function inherited
      // from Object.
      if (!Object.hasOwn(nameLists, list)) throw notFound()
      return c.json(nameLists[list]!(c.var.records))
    })

    app.get('/tulan/name-like/qr/:code', (c) => {
      const scanned = c.req.param('code')
      // The codes of people hold a link that opens without an account.
      const code = personBehind(store, scanned)?._id ?? scanned
      // The first type with a match ends the search, so the order of recordTypes decides between
      // equal codes.
      for (const { path, gather } of recordTypes.values()) {
        if (gather) continue
        const found = c.var.records
          .all(path)
          .find(({ _id, uniqueName }) => _id === code || uniqueName === code)
        if (found) return c.json(referenceOf(path, found))
      }
      throw notFound()
    })
    app.post('/tulan/name-like/with-implementor-info', async (c) =>
      c.json(searchNames(c.var.records, await c.req.json<NameSearch>())),
    )

    app.get('/tulan/entity/any-entity/:type/:id', (c) => {
      const { type, id } = c.req.param()
      const path = pathOf(type)
      // Demanded before the lookup, so someone without the right is refused whether or not the id
      // exists.
      c.var.records.demand(recordTypes.get(path)?.rights.read)
      return c.json(c.var.records.get(path, id))
    })
    app.get('/tulan/entity/retrieve-related-records/:type/:id', (c) => {
      const { type, id } = c.req.param()
      const { records } = c.var
      const record = records.get(pathOf(type), id)
      // Relations are followed both ways: these are the records this one stems from, while
      // isRelated also finds those that stem from it or were triggered by it.
      const before = new Set(stemmers(record).map((one) => one._id))
      const types = [...recordTypes.values()].filter(({ path, gather }) => !gather && mayList(records, path))
      const related = types.map(({ path, className }) => {
        const isRelated = (one: StoredRecord) =>
          before.has(one._id) ||
          stemmers(one).some(({ _id }) => _id === id) ||
          (one.triggeringEntityRef as Reference | undefined)?._id === id
        return [className, records.all(path).filter(isRelated)] as const
      })
      // Rows of forms are no records of their own.
      const rows = [formRowClass, stemmers(record).filter((one) => one.type === formRowClass)] as const
      // Keyed by class name; types without related records are left out.
      return c.json(Object.fromEntries([...related, rows].filter(([, list]) => list.length)))
    })
    app.get('/tulan/entity/implementor/:class', (c) =>
      c.json(pathsOf(c.req.param('class')).map((path) => recordTypes.get(path)?.className ?? typeName(path))),
    )
    // The pattern lets just two values through, so whatever is not 'add-to-stemming' below is a
    // removal.
    app.post('/tulan/entity/:change{(add-to|remove-from)-stemming}/:id/:type', async (c) => {
      const { change, id, type } = c.req.param()
      const references = await c.req.json<Reference[]>()
      if (!Array.isArray(references)) throw new Refusal(400, 'MALFORMED_REQUEST')
      const path = pathOf(type)
      const record = c.var.records.get(path, id)
      c.var.records.demandChange(path, record, 'modify')
      const named = new Set(references.map(({ _id }) => _id))
      // Links named in the request are taken out in both cases, so adding one again replaces it.
      // With links A and B, adding B and C gives A, B, C; removing B and C gives A.
      const others = stemmers(record).filter(({ _id }) => !named.has(_id))
      const stemmingEntityRefs = change === 'add-to-stemming' ? [...others, ...references] : others
      return c.json(store.put(path, { ...record, stemmingEntityRefs }))
    })

    app.post('/tulan/error', async (c) => {
      const { url, serverError } = await c.req.json<{ url?: string; serverError?: unknown }>()
      console.warn('The client reports a failure', url, serverError)
      return c.json({ value: true })
    })
  },
})
