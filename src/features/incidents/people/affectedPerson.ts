import type { ModuleId } from '@/catalog'
import { createReference } from '@/core/records/references'
import type { EntityReference } from '@/core/records/types'
import { viewer } from '@/core/session/viewer'
import { outSourceClass, subcontractorEmployeeClass, thirdPartyType } from '@/features/employees'
import { addStemming } from '@/features/risk'
import type { ChosenJob } from '@/features/subcontractors'

export type AffectedPersonType = 'EMPLOYEE' | 'SUBCONTRACTOR' | 'THIRD_PARTY'

const guests: Record<string, AffectedPersonType> = {
  [outSourceClass]: 'THIRD_PARTY',
  [thirdPartyType]: 'THIRD_PARTY',
  [subcontractorEmployeeClass]: 'SUBCONTRACTOR',
}

/** The kind of somebody who is not on the company's own staff. */
export const guestTypeOf = ({ type = '' }: EntityReference): AffectedPersonType | undefined => guests[type]

interface TypeChoice {
  buttons: AffectedPersonType[]
  /** The only kind that the tenant knows; it replaces what a record says. */
  preset?: AffectedPersonType
}

/** The kinds of people that the tenant's modules allow. */
export function personTypeChoice(
  isEnabled = (module: ModuleId) => !!viewer()?.isModuleEnabled(module),
): TypeChoice {
  const hasSubcontractors = isEnabled('SUBCONTRACTOR')
  if (isEnabled('EMPLOYEE'))
    return {
      buttons: hasSubcontractors ? ['EMPLOYEE', 'SUBCONTRACTOR', 'THIRD_PARTY'] : ['EMPLOYEE', 'THIRD_PARTY'],
    }
  if (!hasSubcontractors) return { buttons: [], preset: 'THIRD_PARTY' }
  return isEnabled('INCIDENT_OSHA')
    ? { buttons: ['SUBCONTRACTOR', 'THIRD_PARTY'] }
    : { buttons: ['SUBCONTRACTOR'], preset: 'SUBCONTRACTOR' }
}

/**
 * The kind that an incident shows when it opens; nothing where neither tenant nor person tells it.
 *
 * @example record.affectedPersonType = affectedPersonTypeOf(person) ?? record.affectedPersonType
 */
export const affectedPersonTypeOf = (person?: EntityReference | null): AffectedPersonType | undefined =>
  personTypeChoice().preset ?? (person ? (guestTypeOf(person) ?? 'EMPLOYEE') : undefined)

export const mayChooseJob = (): boolean =>
  !!viewer()?.isModuleEnabled('SUBCONTRACTOR') && !!viewer()?.hasPermission('SUBCONTRACTOR_JOB_LIST')

interface Stemming {
  stemmingEntityRefs?: EntityReference[]
}

/** The subcontractor job among a record's origins, where the tenant has subcontractors. */
export const subcontractorJobOf = ({ stemmingEntityRefs }: Stemming): ChosenJob | undefined =>
  viewer()?.isModuleEnabled('SUBCONTRACTOR')
    ? stemmingEntityRefs?.find(({ type }) => type?.toLowerCase().includes('subcontractorjob'))
    : undefined

/** Takes a job and its firm out of the record's origins, or that job would be shown again after the save. */
export function removeSubcontractorJob(record: Stemming, jobId: string): void {
  record.stemmingEntityRefs = record.stemmingEntityRefs?.filter(
    ({ _id, type = '' }) => _id !== jobId && !/(^|\.)subcontractor$/i.test(type),
  )
}

/** Before a save: adds the job and then its firm to the record's origins, each of them once. */
export function addSubcontractorJob(record: Stemming, job?: ChosenJob | null): void {
  if (job?._id && !record.stemmingEntityRefs?.some(({ _id }) => _id === job._id))
    addStemming(record, createReference(job), job.subcontractorRef)
}
