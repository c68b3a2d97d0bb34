/*
 * Builds and compares form records in memory; nothing here reads or stores them. `newFilledForm`
 * sets what is fixed when a form is made, `fieldsOf` takes out what the page edits, and
 * `withFields` lays those fields over the form again in a new object. For a new form the first two
 * read the same `FormPlace`. The revision functions work on a list that the caller has read.
 */
import { createReference } from '@/core/records/references'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { AreaRecord } from '@/features/organisation'
import type { SimpleTask } from '@/features/tasks'
import { clock } from '@/ui/clock'
import type { FilledForm, FormTemplate } from '../tree/form'

const locationClass = 'com.halvestor.tulan.model.company.Location'
const zoneClass = 'com.halvestor.tulan.model.company.Zone'

/** What a form is opened for. */
export interface FormPlace {
  company?: TulanRecord & { naceCodeId?: string }
  zone?: TulanRecord | null
  location?: TulanRecord | null
  task?: SimpleTask
}

/** What the page's own fields edit, beside the tree. */
export interface FormFields extends Pick<AreaRecord, 'locationRef' | 'zoneRefs' | 'operationReferences'> {
  name?: string
  uniqueName?: string
  userSpecifiedCreationDate?: number
  nextMandatoryDate?: number
  companyRefs: EntityReference[]
}

/**
 * `??` passes over only null and undefined, so a date of 0 counts as set. A form without any date
 * gets the current time, which differs from call to call.
 */
export const revisionDateOf = (form: FilledForm): number =>
  form.userSpecifiedCreationDate ??
  form.lastModificationDate ??
  form.previousRevisionCreationDate ??
  form.initialRevisionCreationDate ??
  form.creationDate ??
  clock.now()

function companiesOf({ task, company }: FormPlace): EntityReference[] {
  // The company of the task goes before that of the page; a task without a company id falls back
  // to the page's.
  if (task?.companyId) return [{ type: 'COMPANY', _id: task.companyId, name: task.companyName }]
  return company ? [createReference(company, 'COMPANY')] : []
}

export function fieldsOf(loaded: FilledForm | undefined, place: FormPlace): FormFields {
  // Only a new form takes its values from the place. A loaded one keeps its own, whichever
  // company's page it is opened on.
  if (!loaded)
    return {
      userSpecifiedCreationDate: clock.now(),
      companyRefs: companiesOf(place),
      locationRef: place.location ? createReference(place.location, locationClass) : undefined,
      zoneRefs: place.zone ? [createReference(place.zone, zoneClass)] : undefined,
      operationReferences: [],
    }
  // `companyRefs` becomes an empty list if missing, because `withFields` reads its length; there
  // an empty list turns into undefined again.
  const { name, uniqueName, nextMandatoryDate, companyRefs = [], locationRef, zoneRefs } = loaded
  return {
    name,
    uniqueName,
    userSpecifiedCreationDate: revisionDateOf(loaded),
    nextMandatoryDate,
    companyRefs,
    locationRef,
    zoneRefs,
    operationReferences: loaded.operationReferences as FormFields['operationReferences'],
  }
}

/**
 * With a task the subject is its department or nothing, and the page's company does not step in.
 */
function subjectOf({ task, company }: FormPlace): EntityReference | undefined {
  if (!task) return company && createReference(company, 'COMPANY')
  return task.departmentId
    ? { type: 'DEPARTMENT', _id: task.departmentId, name: task.departmentName }
    : undefined
}

/** What a form is given once, when it is made. */
export const newFilledForm = ({ _id, name, type }: FormTemplate, place: FormPlace): FilledForm => ({
  templateRef: { _id, name, type },
  entityRef: subjectOf(place),
  taskRef: place.task,
})

/**
 * The fields overwrite the form even where they are undefined, so a caller must pass the full set
 * and not just the changes. `ownerId` only fills a gap: a form that has an owner keeps it.
 */
export const withFields = (form: FilledForm, fields: FormFields, ownerId?: string): FilledForm => ({
  ...form,
  ...fields,
  companyRefs: fields.companyRefs.length ? fields.companyRefs : undefined,
  locationRef: fields.locationRef ? createReference(fields.locationRef, locationClass) : undefined,
  ownerId: form.ownerId ?? ownerId,
})

/**
 * A form without a number counts as 0 and so sorts behind numbered revisions.
 */
const numberOf = (form: FilledForm) => form.revisionNumber ?? 0

/** Of equal numbers the first. */
export const getLatestRevision = (revisions: readonly FilledForm[]): FilledForm | undefined =>
  revisions.toSorted((one, other) => numberOf(other) - numberOf(one))[0]

/** The revision that has replaced an archived form, if one has. The form may have been read before that. */
export function successorOf(form: FilledForm, revisions: readonly FilledForm[]): FilledForm | undefined {
  // The list may be empty, and then there is no latest one and no successor.
  const latest = getLatestRevision(revisions)
  const isArchived = form.archived || revisions.some(({ _id, archived }) => archived && _id === form._id)
  // A form without a number has no successor. Number 2 against a latest of 3 gives the latest; 3
  // against 3 gives none.
  return isArchived && form.revisionNumber && latest && numberOf(latest) > form.revisionNumber
    ? latest
    : undefined
}
