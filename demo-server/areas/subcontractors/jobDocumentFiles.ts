/*
 * Gives the documents of sample jobs their files and lists those of employees as records of their
 * own. The seed runs through the stored jobs, creates a managed resource for each document and
 * writes the job back with references to them. The record type stores nothing itself:
 * `documentsOf` derives its rows from the jobs whenever they are gathered, so a changed job shows
 * up there without further steps.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { userRef } from '../../seed/accounts.ts'
import { samplePdf } from '../../seed/drawings.ts'
import { day } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import { addSampleDocument } from '../documents/resources.ts'

const documentsPath = 'subcontractor-documents'
const jobsPath = 'subcontractor-job'

/**
 * The fields that are read or set here; further ones survive because documents are copied by
 * spreading.
 */
interface JobDocument {
  relatedEntityRef?: Reference
  relatedResources?: Reference[]
  documentDate?: number
  validUntil?: number
  creationDate?: number
  stateChangedBy?: Reference
}

interface Requirement {
  requiredDocumentScope: string
  category: Reference
  subCategory?: string
  documents?: JobDocument[]
}

interface Job extends StoredRecord {
  requiredDocumentCategories?: Requirement[]
  companyRef: Reference
  subcontractorRef: Reference
}

/** A file for every document that the sample jobs have. */
function addFiles(store: Store, job: Job): void {
  // Returns a changed copy and leaves storing the job to the caller, but does add the file to the
  // store.
  const withFile = (document: JobDocument, { category }: Requirement): JobDocument => {
    const { relatedEntityRef: entity, documentDate = 0, validUntil } = document
    // A document about no particular person or machine is named after the job.
    const about = entity?.name ?? String(job.name)
    // Dates become spans in days: a document dated 40 days ago and valid until 320 days from now
    // gets age 40 and `validFor` 360. Without an end date `validFor` stays undefined.
    const file = addSampleDocument(store, {
      owner: job,
      otherOwners: entity && [entity],
      companyRef: job.companyRef,
      createdByRef:
        job.subcontractorRef.name === 'Zielonka Çelik Montaj' ? userRef('subcontractor') : undefined,
      name: `${category.name} - ${about}.pdf`,
      category: category._id,
      age: (Date.now() - documentDate) / day,
      validFor: validUntil && (validUntil - documentDate) / day,
      file: { mimeType: 'application/pdf', data: samplePdf(String(category.name), [about]) },
    })
    // The new file replaces earlier references. The date of the decision, two days after the
    // document's own, is added only where somebody is named as having decided.
    return {
      ...document,
      relatedResources: [refTo('resource/managed-resource', file)],
      ...(document.stateChangedBy && { stateChangedDate: new Date(documentDate + 2 * day).toISOString() }),
    }
  }
  // Written once, after the files of all its documents exist.
  store.put<Job>(jobsPath, {
    ...job,
    requiredDocumentCategories: job.requiredDocumentCategories?.map((requirement) => ({
      ...requirement,
      documents: requirement.documents?.map((document) => withFile(document, requirement)),
    })),
  })
}

/** A certificate of last year, which its successor has replaced. */
function addReplaced(store: Store, person: StoredRecord): void {
  const name = `İSG eğitim belgesi (eski) - ${String(person.name)}.pdf`
  // Valid for 365 days and 500 days old, so it ran out 135 days ago.
  const document = addSampleDocument(store, {
    owner: person,
    name,
    category: 'RC102',
    age: 500,
    validFor: 365,
    file: { mimeType: 'application/pdf', data: samplePdf('İSG eğitim belgesi', [String(person.name)]) },
  })
  // Stored a second time under the same path, now with the archive flag.
  store.put('resource/managed-resource', { ...document, archived: true })
}

/** What was handed in for a job's employees, a row each. */
const documentsOf = ({ _id, ownerId, subcontractorRef, createdByRef, ...job }: Job): StoredRecord[] =>
  (job.requiredDocumentCategories ?? [])
    .filter(({ requiredDocumentScope }) => requiredDocumentScope === 'PER_EMPLOYEE')
    .flatMap(({ category, subCategory, documents = [] }) =>
      documents.map((document) => ({
        ...document,
        _id: [_id, category._id, subCategory, document.relatedEntityRef?._id].filter(Boolean).join('-'),
        _class: 'com.halvestor.tulan.model.subcontractor.dto.SubcontractorDocumentDTO',
        ownerId,
        subcontractorRef,
        createdByRef,
        categoryId: category._id,
        subCategory,
      })),
    )

export default defineArea({
  recordTypes: [
    {
      path: documentsPath,
      className: 'com.halvestor.tulan.model.subcontractor.dto.SubcontractorDocumentDTO',
      name: 'SUBCONTRACTOR_EMPLOYEE',
      rights: { list: 'SUBCONTRACTOR_EMPLOYEE_DOCUMENTS_LIST' },
      // Starts from the jobs that the caller's query returns. Ids are joined from job, category,
      // subcategory and entity, leaving out what is absent: job `J1`, category `RC102` and person
      // `P1` give `J1-RC102-P1`. They therefore stay the same between requests as long as these
      // parts do.
      gather: (records) => records.query<Job>(jobsPath).flatMap(documentsOf),
    },
  ],
  seeds: {
    subcontractorFiles: {
      after: ['subcontractors', 'jobTrainingSpecs'],
      // Files are added to the jobs first; then the first three people who aren't banned get an
      // old certificate each.
      fill({ store }) {
        for (const job of store.all<Job>(jobsPath)) addFiles(store, job)
        const people = store.all('subcontractor-employee').filter(({ state }) => state === 'NOT_PROHIBITED')
        for (const person of people.slice(0, 3)) addReplaced(store, person)
      },
    },
  },
})
