/*
 * Reads what an inspection's form needs and builds the fields of a new inspection. The reads of
 * templates, items, findings, actions and photos check the user's rights first, and give an empty
 * list or undefined without a request when these are lacking. Preparing a device for offline use
 * goes through the same template reads as the form.
 */
import type { RightId } from '@/catalog'
import { page } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import type { TulanRecord } from '@/core/records/types'
import { queryDocuments, type StoredDocument } from '@/framework/documents/documents'
import type { PendingValues } from '@/framework/router/stateDef'
import { startedOfflineService } from '@/offline/start'
import type { ChecklistSpec } from '../checklistSpec/checklistSpec'
import { readQuestions } from '../checklistSpec/questions'
import { type Inspection, type InspectionChecklistItem, inspectionClass } from './inspection'

/**
 * One of the rights is enough. Without a user the result is false.
 */
const holds = (...anyOf: RightId[]) => !!page.user?.hasPermissions({ anyOf })
const mayReadTemplates = () => holds('CHECKLIST_SPEC_READ', 'CHECKLIST_SPEC_LIST', 'CHECKLIST_SPEC_ALL')

/** The templates that can inspect a record of this type, or all. */
export const readTemplates = async (type?: string): Promise<ChecklistSpec[]> =>
  mayReadTemplates()
    ? entityService.queryList('checklist-spec', type ? { excludeNotApplicableToClass: type } : {})
    : []

/** "MOC" stands in where an inspection was made without a template. */
export const readTemplate = async (id?: string): Promise<ChecklistSpec | undefined> =>
  id && id !== 'MOC' && mayReadTemplates() ? entityService.queryById('checklist-spec', id) : undefined

/**
 * An empty list means no answers or no right to read them. For readDraft both count as not stored,
 * so a draft with answers is then kept.
 */
export const readItems = async (inspectionId: string): Promise<InspectionChecklistItem[]> =>
  holds('INSPECTION_READ', 'INSPECTION_LIST', 'INSPECTION_ALL')
    ? entityService.queryList('inspection-checklist-item', { inspectionIds: [inspectionId] })
    : []

export const readUncompleted = async (): Promise<Inspection[]> =>
  holds('INSPECTION_READ', 'INSPECTION_LIST', 'INSPECTION_ALL')
    ? entityService.queryList('inspection', { completed: false })
    : []

export const mayDeleteInspections = (): boolean =>
  holds('INSPECTION_DELETE_CREATEDBY_SELF', 'INSPECTION_DELETE_CREATEDBY_ALL', 'INSPECTION_ALL')

export const readFindings = async (inspectionId: string): Promise<TulanRecord[]> =>
  holds('NCR_READ', 'NCR_LIST', 'NCR_ALL')
    ? entityService.queryList('non-conformity', { stemmingEntityRefIds: [inspectionId] })
    : []

export const readActions = async (inspectionId: string): Promise<TulanRecord[]> =>
  holds('PREVENTIVE_READ', 'PREVENTIVE_LIST', 'PREVENTIVE_ALL')
    ? entityService.queryList('preventive', { stemmingEntityRefIds: [inspectionId] })
    : []

/**
 * Without ids no request is made, so an empty list can't turn into a query that has no owner to
 * filter by.
 */
export const readPhotos = async (entityIds: string[]): Promise<StoredDocument[]> =>
  entityIds.length && holds('MANAGEDRESOURCE_LIST', 'MANAGEDRESOURCE_ALL')
    ? queryDocuments({ entityIds, image: true, sort: true })
    : []

export async function newInspection({ params, company: pending }: PendingValues): Promise<Inspection> {
  const company = await pending
  // The order matters: class, owner and company come after the parsed template and replace what it
  // says of them. A missing or null template is parsed as an empty object.
  const inspection: Inspection = {
    ...(JSON.parse(params.inspectionTemplate ?? '{}') as Inspection),
    _class: inspectionClass,
    ownerId: company.ownerId,
    companyRef: createReference(company, 'COMPANY'),
  }
  // A draft goes on under its own number.
  if (inspection._id && inspection.uniqueName) return inspection
  // Fields with only an id or only a number get a new number, too. It is requested last, with
  // owner and company filled in.
  return { ...inspection, uniqueName: await entityService.generateIdentifier('inspection', inspection) }
}

/** Asks what the form will ask, so that the device has the answers without a connection. */
export async function preCacheChecklists(): Promise<void> {
  if (holds('INSPECTION_READ', 'INSPECTION_LIST', 'INSPECTION_ALL'))
    await (await startedOfflineService())?.preCacheList(inspectionClass, 'CHECKLIST')
  // The list only supplies the ids. Each template is read again by its id, and its questions are
  // read only if that gives one.
  const cacheOne = async ({ _id }: ChecklistSpec) => {
    const spec = await readTemplate(_id)
    if (spec) await readQuestions(spec)
  }
  // A template that fails doesn't stop the others. A failure of the list itself still rejects.
  await Promise.allSettled((await readTemplates()).map(cacheOne))
}
