import { inject, type InjectionKey, provide } from 'vue'
import type { Read } from '@/core/read/useRead'
import type { ResourceCategory } from '@/core/records/types'
import type { EntityDetail } from '@/framework/records/entityDetail'
import type { RequiredDocumentCategory, SubcontractorDocumentState } from '../documents/requiredDocuments'
import type { SubcontractorEmployee } from '../employee/subcontractorEmployee'
import type { SubcontractorMachinery } from '../machinery/subcontractorMachinery'
import type { Subcontractor } from '../subcontractor/subcontractor'
import type { SubcontractorJob } from './subcontractorJob'

/** What a job has to do with, and where its page shows it. */
export type JobSection = 'employees' | 'machineries' | 'documents'

/** A firm's job on its page, as all sections of that page see it. */
export interface JobPage {
  readonly screen: EntityDetail<SubcontractorJob>
  /**
   * Always stands for the current copy. Only the form edits it in place, while `screen.beingEdited`;
   * everything else goes through `change`.
   */
  readonly job: SubcontractorJob
  readonly subcontractor: Subcontractor
  /** The firm is prohibited: its job can only be read. */
  readonly isBarred: boolean

  /**
   * Changes the job on the server: `apply` gets the newest copy, which then is saved. Changes run one after
   * the other. `apply` may be called when the page already shows another copy, so it finds what it changes by
   * identity. Nothing is saved when it answers false. Rejects when the job is left as it was.
   *
   * @example await page.change((job) => { job.relatedEmployeeRefs = chosen })
   */
  change(apply: (newest: SubcontractorJob) => unknown): Promise<SubcontractorJob>
  /** The same for a request of its own that answers the changed job. */
  send(
    request: (newest: SubcontractorJob) => Promise<SubcontractorJob | null | undefined>,
  ): Promise<SubcontractorJob>
  /** Shows a copy that another request has brought. Nothing is saved. */
  renew(job: SubcontractorJob): void
  /** Reads the job again, after the changes that are under way. */
  refresh(): Promise<SubcontractorJob>

  /** Those of the job who are not prohibited. */
  readonly selectedEmployees: Read<SubcontractorEmployee[]>
  readonly selectedMachineries: Read<SubcontractorMachinery[]>
  /** The state of all documents of an employee or a machine, by id; of the job itself at "PER_JOB". */
  readonly documentStates: Readonly<Record<string, SubcontractorDocumentState>>
  /** The categories that documents may be required of, in the order of the tenant's list. */
  readonly resourceCategoriesMap: Readonly<
    Record<RequiredDocumentCategory['requiredDocumentScope'], readonly ResourceCategory[]>
  >

  /** Takes the user to a section of the page. */
  show(section: JobSection): void
  /** Lets the user choose among the firm's employees or machines; refused once the job is over. */
  choose(section: 'employees' | 'machineries'): Promise<void>
  /** Makes a new employee or machine of the firm in a dialog, for this job; refused once the job is over. */
  create(section: 'employees' | 'machineries'): Promise<void>
}

const key: InjectionKey<JobPage> = Symbol('subcontractor job')

export const provideJobPage = (page: JobPage): void => provide(key, page)

/**
 * The job's page, for the sections on it.
 *
 * @example const { job, change, selectedEmployees } = useJobPage()
 */
export const useJobPage = (): JobPage => inject(key)!

declare module '@/framework/sections/sections' {
  // `useJobPage` gives them all they need.
  interface SectionPlaces {
    /** The job's employees; shown while the job is viewed. */
    'subcontractorJob.employees': object
    /** Its machines, likewise. */
    'subcontractorJob.machineries': object
    /** Its required documents, also while the job is edited or new; never shown to the gate's staff. */
    'subcontractorJob.documents': object
  }
}
declare module '@/framework/sections/contributions' {
  interface Contributions {
    /** By "employees" or "machineries": the dialog that chooses them for the job of this page, and stores the choice. */
    subcontractorJobChoosers: (page: JobPage) => Promise<unknown>
  }
}
