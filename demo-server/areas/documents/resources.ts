/*
 * Keeps uploaded documents: a record with names, dates and owners, and under the same id a second
 * one with the bytes. Uploads arrive as a form or as Base64 in JSON and meet in `storeFile`. Lists
 * and files that are read through the routes pass `mayRead`, which goes beyond plain rights and
 * also looks at owners and authors. `answerFile` then decides whether a browser may show a file or
 * has to save it. The seed puts sample documents straight into the store, in the same two places.
 */
import type { Context, Hono } from 'hono'
import type { EntityQuery } from '../../../src/offline/queryMatcher.ts'
import { defineArea } from '../../areas.ts'
import type { Env, Services, Reference } from '../../context.ts'
import { namedRecordId } from '../../records/recordIds.ts'
import type { Records } from '../../records/records.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { documentCategoriesIn } from '../general/systemLists.ts'
import { isShownIn } from '../lms/courseContent.ts'
import { userRef } from '../../seed/accounts.ts'
import { samplePdf, samplePhoto } from '../../seed/drawings.ts'
import { day, daysAgo } from '../../seed/random.ts'
import type { Store, StoredRecord } from '../../records/store.ts'

interface Document extends StoredRecord {
  name?: string
  mimeType?: string
  extension?: string
  image?: boolean
  ownerEntityRefs?: Reference[]
}

interface StoredFile extends StoredRecord {
  /** In Base64. */
  data: string
}

const path = 'resource/managed-resource'
const className = 'com.halvestor.tulan.model.resource.BinaryResource'
/**
 * Bytes are kept apart from the records, so that lists of documents don't carry them.
 */
const files = '#files'
/**
 * 15 * 1024 * 1024 bytes, measured on the decoded file.
 */
const largestFile = 15_728_640

/** Everything else is only ever downloaded: a page or a drawing could bring scripts along. */
const shownInPage = /^(image\/(png|jpeg|gif|webp|bmp)|video\/\w+|application\/pdf|text\/plain)$/

const idOf = (reference: unknown) => (reference as Reference | undefined)?._id
/**
 * One shared owner is enough. A document without owners belongs to nobody.
 */
const belongsTo = (document: StoredRecord, ids: unknown[]) =>
  !!(document as Document).ownerEntityRefs?.some(({ _id }) => ids.includes(_id))

/** What a subcontractor's representative sees the documents of. */
const ofFirms = ['subcontractor', 'subcontractor-job', 'subcontractor-employee', 'subcontractor-machinery']

/** Without the right to list documents users see their own and those about themselves. */
function mayRead(records: Records, document: Document): boolean {
  // The reasons add up: the first that holds lets the user read, and the next ones are tried
  // otherwise.
  if (records.holds('MANAGEDRESOURCE_LIST') || records.holds('MANAGEDRESOURCE_ALL')) return true
  // Whoever is asked a question of a quiz sees its picture.
  const owners = (document.ownerEntityRefs ?? []) as Reference[]
  if (owners.some(({ type }) => type?.endsWith('.question.Question'))) return true
  if (isShownIn(records.all('lms-course'), document._id)) return true
  const { _id, employeeRef, relatedContractorRefs } = records.user
  // An owner counts if it is found under one of the four types of `ofFirms`. If none is, the last
  // line still decides.
  if (relatedContractorRefs && owners.some((owner) => ofFirms.some((path) => records.find(path, owner._id))))
    return true
  // The user can be an owner in two ways, as an account or as the employee behind it.
  return idOf(document.createdByRef) === _id || belongsTo(document, [_id, idOf(employeeRef)])
}

/**
 * Filtered one by one after the query, as the reasons in `mayRead` differ from document to
 * document. The newest come first, which the route for an owner's picture relies on.
 */
const queryDocuments = (records: Records, query: EntityQuery) =>
  records
    .query<Document>(path, query)
    .filter((document) => mayRead(records, document))
    .toSorted((a, b) => Number(b.documentDate) - Number(a.documentDate))

const picturesOf = (records: Records, ownerId: string) =>
  queryDocuments(records, { entityIds: [ownerId], image: true })

function describe(name: string, mimeType: string) {
  // `Kazan.PNG` gives `png` and `plan.tar.gz` gives `gz`. A name without an ending of 2 to 5
  // letters or digits gives undefined.
  const extension = /\.(\w{2,5})$/.exec(name)?.[1]?.toLowerCase()
  return {
    name,
    mimeType,
    extension,
    image: mimeType.startsWith('image/'),
    video: mimeType.startsWith('video/') || undefined,
  }
}

interface NewFile {
  fileName: string
  mimeType: string
  data: Buffer
  fields: object
}

function storeFile(records: Records, store: Store, { fileName, mimeType, data, fields }: NewFile) {
  if (data.length > largestFile) throw new Refusal(413, 'FILE_SIZE_EXCEED')
  // The record comes first because its new id is the key of the file. Both are written within one
  // `together`.
  return records.together(() => {
    const own = { ...describe(fileName, mimeType), size: data.length }
    // Later entries win: fields that were sent replace the derived ones, an empty name gives way
    // to that of the file, and the class is fixed whatever was sent.
    const document = records.create(path, {
      documentDate: Date.now(),
      ...own,
      ...fields,
      ...(!('name' in fields && fields.name) && { name: fileName }),
      _class: className,
    })
    store.put<StoredFile>(files, { _id: document._id, data: data.toString('base64') })
    return document
  })
}

async function readForm(c: Context<Env>): Promise<NewFile> {
  const form = await c.req.formData()
  const file = form.get('resource')
  // A missing `resource`, or one sent as plain text, is no file.
  if (!(file instanceof File)) throw new Refusal(400, 'MALFORMED_REQUEST')
  return {
    fileName: file.name,
    mimeType: file.type || 'application/octet-stream',
    data: Buffer.from(await file.arrayBuffer()),
    fields: JSON.parse(String(form.get('data') ?? '{}')) as object,
  }
}

/** What a change of this kind may touch. */
const changes: Record<string, string[]> = {
  'update-dates': ['name', 'description', 'documentDate', 'expiryDate'],
  'update-entity-refs': ['ownerEntityRefs'],
}

/** Whoever asks must be allowed to read it. */
export function answerFile(c: Context<Env>, store: Store, document?: Document): Response {
  // No document and a document without bytes end alike, in a 404.
  const file = document && store.get<StoredFile>(files, document._id)
  if (!file) throw notFound()
  const { mimeType = '', name = 'document', extension } = document
  const isShown = shownInPage.test(mimeType)
  // A renamed document keeps its ending for the download: `Kazan dairesi` with the extension `png`
  // becomes `Kazan dairesi.png`, while `Kazan.PNG` stays as it is.
  const fileName = extension && !name.toLowerCase().endsWith(`.${extension}`) ? `${name}.${extension}` : name
  return c.body(Buffer.from(file.data, 'base64'), 200, {
    'Content-Type': isShown ? mimeType : 'application/octet-stream',
    'Content-Disposition': `${isShown ? 'inline' : 'attachment'}; filename*=UTF-8''${encodeURIComponent(fileName)}`,
    'Cache-Control': 'private, max-age=300',
  })
}

/**
 * Reads the store directly and doesn't ask `mayRead`, so the caller has to know that the picture
 * may be shown. Without a picture the result is undefined, which `answerFile` turns into a 404.
 */
export const newestPictureOf = (store: Store, ownerId: string): Document | undefined =>
  store
    .all<Document>(path)
    .filter((document) => document.image && belongsTo(document, [ownerId]))
    .toSorted((a, b) => Number(b.documentDate) - Number(a.documentDate))[0]

function addRoutes(app: Hono<Env>, { store }: Services): void {
  // A document the user may not read is passed on as undefined and so looks just like a missing
  // one.
  const answer = (c: Context<Env>, document?: Document) =>
    answerFile(c, store, document && mayRead(c.var.records, document) ? document : undefined)

  const binary = '/tulan/resource/binary-resource'
  app.post(binary, async (c) => c.json(storeFile(c.var.records, store, await readForm(c))))
  app.post(`${binary}/base-64`, async (c) => {
    const { binaryData, resource, base64EncodedString } = await c.req.json<{
      binaryData: { fileName: string; mimeType: string }
      resource: object
      base64EncodedString: string
    }>()
    // Decoded here, so that the limit and the stored size mean the same as for a form.
    const data = Buffer.from(base64EncodedString, 'base64')
    return c.json(storeFile(c.var.records, store, { ...binaryData, data, fields: resource }))
  })
  // The size is part of the address but makes no difference to the answer.
  app.get(`${binary}/query-exists-by-owner-entity/:size/:id`, (c) =>
    c.json({ exists: picturesOf(c.var.records, c.req.param('id')).length > 0 }),
  )
  // The first is the newest picture that this user may read; an empty list leads to a 404.
  app.get(`${binary}/query-by-owner-entity/:size/:id`, (c) =>
    answer(c, picturesOf(c.var.records, c.req.param('id'))[0]),
  )
  app.get(`${binary}/get-binary-resource-ids-by-owner-entity/:id`, (c) =>
    c.json(queryDocuments(c.var.records, { entityIds: [c.req.param('id')] }).map(({ _id }) => _id)),
  )
  // Smaller sizes are the picture itself.
  app.get(`${binary}/:size{thumbnail|medium}/:id`, (c) =>
    answer(c, c.var.records.find(path, c.req.param('id'))),
  )
  app.get(`${binary}/:id`, (c) => answer(c, c.var.records.find(path, c.req.param('id'))))

  app.post(`/tulan/${path}/query`, async (c) =>
    c.json({ list: queryDocuments(c.var.records, await c.req.json<EntityQuery>()) }),
  )
  // The pattern admits just the two keys of `changes`, so the lookup below finds its list.
  app.put(`/tulan/${path}/:change{update-dates|update-entity-refs}`, async (c) => {
    const { records } = c.var
    const documents = await c.req.json<Document[]>()
    const names = changes[c.req.param('change')]!
    const changed = records.together(() =>
      documents.map((document) => {
        // Other fields that were sent are ignored. A listed field that is null or absent becomes
        // undefined and covers the stored value, so callers send the whole set: `update-dates`
        // without a description passes none on.
        const fields = names.map((name) => [name, document[name] ?? undefined])
        // Starts from the stored record, so that everything outside the list stays.
        return records.update(path, { ...records.get(path, document._id), ...Object.fromEntries(fields) })
      }),
    )
    return c.json(changed)
  })
  for (const address of [`/tulan/${path}/:id`, '/tulan/resource/:id'])
    app.delete(address, (c) => {
      const id = c.req.param('id')!
      const result = c.var.records.remove(path, id)
      // The bytes go after the record and only if it was removed; otherwise it would be left
      // without its file.
      if (result.removed) store.remove(files, id)
      return c.json(result)
    })
}

export interface SampleDocument {
  name: string
  /**
   * Id of one of the categories from `documentCategoriesIn`.
   */
  category: string
  /**
   * In days before now; the document's date and its creation date both follow from it.
   */
  age: number
  file: { mimeType: string; data: Buffer }
  owner: StoredRecord
  otherOwners?: Reference[]
  /** The first of the owner's, or the owner itself, unless given. */
  companyRef?: Reference
  /** The safety specialist unless given. */
  createdByRef?: Reference
  /** In days. */
  validFor?: number
}

function samples({ store }: Services): SampleDocument[] {
  const photo = (number: number) => ({ mimeType: 'image/png', data: samplePhoto(number) })
  const pdf = (title: string, ...lines: string[]) => ({
    mimeType: 'application/pdf',
    data: samplePdf(title, lines),
  })
  // Each location takes two photo numbers of its own: the first 0 and 1, the second 2 and 3.
  const ofLocations = store.all('location').flatMap((owner, index): SampleDocument[] => [
    { owner, name: 'Giriş ve yükleme alanı.png', category: 'RC10', age: 40, file: photo(index * 2) },
    { owner, name: 'Yaya yolu işaretlemesi.png', category: 'RC10', age: 12, file: photo(index * 2 + 1) },
    {
      owner,
      name: 'Acil durum planı.pdf',
      category: 'RC13',
      age: 200,
      file: pdf('Acil Durum Planı', String(owner.name), 'Toplanma yeri: ana giriş karşısı'),
      validFor: 730,
    },
  ])
  // The inspection report is 380 days old and valid for 365, so it expired 15 days ago.
  const ofCompanies = store.all('company').flatMap((owner): SampleDocument[] => [
    {
      owner,
      name: 'Yıllık çalışma planı.pdf',
      category: 'RC25',
      age: 150,
      file: pdf('Yıllık Çalışma Planı', String(owner.name)),
    },
    {
      owner,
      name: 'Vinç periyodik kontrol raporu.pdf',
      category: 'RC111',
      age: 380,
      file: pdf('Periyodik Kontrol Raporu', String(owner.name), 'Sonuç: kullanıma uygun'),
      validFor: 365,
    },
  ])
  // Takes two recent sets and at most three findings of each. The finding is the second owner, so
  // a photo turns up under the set as well as under the finding.
  const ofWalks = store
    .all('non-conformity-set')
    .filter(({ dateOfAudit }) => Number(dateOfAudit) > daysAgo(40))
    .slice(0, 2)
    .flatMap((owner) =>
      (owner.ncrRefs as Reference[]).slice(0, 3).map((finding, index): SampleDocument => ({
        owner,
        otherOwners: [finding],
        name: `Tespit ${index + 1}.png`,
        category: 'RC10',
        age: 30,
        file: photo(index),
      })),
    )
  // `addSampleDocument` copies `ownerId` from the owner, so the tenant is given its own id there.
  const ofTenants = store.all('managing-entity').map((tenant): SampleDocument => ({
    owner: { ...tenant, ownerId: tenant._id },
    name: 'Acil durum planı şablonu.pdf',
    category: 'RC90',
    age: 300,
    file: pdf('Acil Durum Planı', String(tenant.name)),
  }))
  return [...ofWalks, ...ofLocations, ...ofCompanies, ...ofTenants]
}

/** Stores a sample file as if somebody had uploaded it for these records, of which the first counts. */
export function addSampleDocument(
  store: Store,
  { owner, otherOwners = [], name, category, age, file, validFor, companyRef, createdByRef }: SampleDocument,
): StoredRecord {
  // The owner's class becomes the type of the reference.
  const { _id: ownerEntityId, _class: type, name: ownerName, companyRefs } = owner
  const ownerRef = { type, _id: ownerEntityId, name: ownerName }
  // Made from the owner and the name, so two samples of one owner need different names.
  const _id = namedRecordId(`document ${ownerEntityId} ${name}`)
  store.put<StoredFile>(files, { _id, data: file.data.toString('base64') })
  // Written to the store without `records.create`, so the author, the dates and the tenant's
  // `ownerId` have to be given here. The expiry date counts from the document's date and not from
  // today.
  return store.put(path, {
    ...describe(name, file.mimeType),
    _id,
    _class: className,
    ownerId: owner.ownerId,
    size: file.data.length,
    resourceCategoryRef: documentCategoriesIn('tr').find((one) => one._id === category),
    ownerEntityRefs: [ownerRef, ...otherOwners],
    companyRef: companyRef ?? (companyRefs as unknown[] | undefined)?.[0] ?? ownerRef,
    documentDate: daysAgo(age),
    expiryDate: validFor && daysAgo(age) + validFor * day,
    creationDate: daysAgo(age),
    createdByRef: createdByRef ?? userRef('safety'),
  })
}

/**
 * Samples hang on records that are already stored, hence the seeds named in `after` below. A type
 * without records simply adds no documents.
 */
function seedDocuments(services: Services): void {
  for (const sample of samples(services)) addSampleDocument(services.store, sample)
}

export default defineArea({
  recordTypes: [
    {
      path,
      className,
      name: 'RESOURCE',
      rights: {
        modifyOthers: 'OTHERUSER_RELATED_DATA_MODIFY',
        deleteOthers: 'OTHERUSER_RELATED_DATA_DELETE',
      },
    },
  ],
  filters: {
    [path]: {
      // The three filters by owner are one test under different names; `entityRef` takes a single
      // reference instead of a list of ids.
      entityIds: (wanted, document) => belongsTo(document, wanted as unknown[]),
      entityRef: (wanted, document) => belongsTo(document, [idOf(wanted)]),
      taskIds: (wanted, document) => belongsTo(document, wanted as unknown[]),
      resourceCategoryIds: (wanted, document) =>
        (wanted as unknown[]).includes(idOf(document.resourceCategoryRef)),
    },
  },
  seeds: { documents: { after: ['incidents', 'equipment'], fill: seedDocuments } },
  routes: addRoutes,
})
