/*
 * Builds the page object that a job's screen and its sections work with. Form saves go through
 * `useEntityDetail` and are combined by `mergeJob`; other changes go through `send`, which takes
 * its turn in the job's queue, reads the newest copy, lets the caller work on it and puts the
 * answer back into the form. Each copy received either way raises `version`, which the training
 * report watches to read itself again. Lists of chosen people, resource categories and document
 * states are derived beside it.
 */
import { computed, ref } from 'vue'
import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import { referenceService } from '@/core/records/referenceService'
import { get } from '@/core/records/requests'
import type { ResourceCategory } from '@/core/records/types'
import { viewer } from '@/core/session/viewer'
import { NotSaved } from '@/framework/records/entityDetail'
import { inTurn } from '@/framework/records/lifeCycle/newest'
import {
  inform,
  openRecordDialog,
  type RecordScreenProps,
  t,
  useEntityDetail,
  useRead,
} from '@/framework/recordScreen'
import { contributionsTo } from '@/framework/sections/contributions'
import {
  getDocumentStatesForEachEntity,
  isSubcontractorJobEndDateBeforeToday,
} from '../documents/requiredDocuments'
import { employeeOf, subcontractorEmployeeClass } from '../employee/subcontractorEmployee'
import { machineryOf, subcontractorMachineryClass } from '../machinery/subcontractorMachinery'
import type { Subcontractor } from '../subcontractor/subcontractor'
import type { JobPage, JobSection } from './jobPage'
import { mergeJob } from './mergeJob'
import jobModule from './module'
import type { SubcontractorJob } from './subcontractorJob'

export interface JobScreenProps extends RecordScreenProps {
  subcontractorJob: SubcontractorJob
  /** Its page has it; a dialog only knows what the job says of it. */
  subcontractor?: Subcontractor
}

export interface JobForm extends JobPage {
  /** Grows with every copy that the server gives. */
  readonly version: number
}

type People = 'employees' | 'machineries'

const people = {
  employees: {
    module: 'SUBCONTRACTOR_EMPLOYEE',
    address: 'subcontractor-employee',
    field: 'relatedEmployeeRefs',
    class: subcontractorEmployeeClass,
    newOne: employeeOf,
  },
  machineries: {
    module: 'SUBCONTRACTOR_MACHINERY',
    address: 'subcontractor-machinery',
    field: 'relatedMachineryRefs',
    class: subcontractorMachineryClass,
    newOne: machineryOf,
  },
} as const

export const anchors: Record<JobSection, string> = {
  employees: 'employeeSelection',
  machineries: 'machinerySelection',
  documents: 'documentSelection',
}

const address = 'subcontractor-job'

/** A job and all that is written of it: form, moves, documents and people share one queue. */
export function useJobForm(props: JobScreenProps): JobForm {
  // Without the firm's own record, the reference in the job stands in for it, so only the fields
  // of that reference are there. The spread makes a copy, and an empty object when the job names
  // no firm.
  const subcontractor: Subcontractor = props.subcontractor ?? { ...props.subcontractorJob.subcontractorRef }
  const version = ref(0)

  const screen = useEntityDetail<SubcontractorJob>({
    module: jobModule,
    record: () => props.subcontractorJob,
    props,
    after: {
      // The new page lies below the firm, so it needs both ids. The flag is the string 'true'
      // because it travels as a route parameter.
      create: ({ _id }) => ({
        state: 'subcontractor.job',
        params: {
          subcontractorId: subcontractor._id,
          subcontractorJobId: _id,
          justSavedSubcontractorJob: 'true',
        },
      }),
      cancelNew: () => ({
        state: 'subcontractor.main',
        params: { subcontractorId: subcontractor._id },
      }),
      delete: () => ({ state: 'subcontractors' }),
    },
    merge: mergeJob,
    // `void` drops the old number, so the callback returns nothing.
    postSave: () => void version.value++,
  })
  const job: SubcontractorJob = screen.record

  function renew(newest: SubcontractorJob): void {
    screen.renew(newest)
    version.value++
  }

  const store = (newest: SubcontractorJob) => entityService.update(address, newest)
  // The read happens inside the turn and past the cache, so a request starts from what the turn
  // before it stored. If it fails or gives no job, `renew` isn't reached and the form keeps what
  // it had.
  const send: JobPage['send'] = (request) =>
    inTurn(address, job, async () => {
      const saved = await request(await get([address, job._id], { cacheable: false }))
      if (!saved) throw new NotSaved('The server gave no job')
      renew(saved)
      return saved
    })

  // A new job or a disabled module gives false instead of a query. A job without people is
  // answered with an empty list and no request. Prohibited ones are excluded by the query, so the
  // list can be shorter than the job's references.
  const selected = (section: People) => {
    const { module, address: place, field } = people[section]
    return useRead(
      () =>
        !screen.isNew &&
        !!viewer()?.isModuleEnabled(module) && { ids: (job[field] ?? []).map(({ _id }) => _id) },
      async ({ ids }) =>
        ids.length
          ? entityService.queryList(place, {
              ids,
              excludedProhibitionStates: ['PROHIBITED'],
              pageSize: -1,
              notPaged: true,
            })
          : [],
    )
  }
  const selectedEmployees = selected('employees')
  const selectedMachineries = selected('machineries')

  const categories = useRead(referenceService.getResourceCategories)
  const resourceCategoriesMap = computed(() => {
    const map = { PER_JOB: [], PER_EMPLOYEE: [], PER_MACHINERY: [] } as Record<
      keyof JobPage['resourceCategoriesMap'],
      ResourceCategory[]
    >
    for (const category of categories.data ?? []) {
      const { categoryScope } = category
      // PERSON gives PER_EMPLOYEE and EQUIPMENT gives PER_MACHINERY; every other scope, a missing
      // one included, ends as false and falls to PER_JOB.
      const isOfOne =
        categoryScope === 'PERSON' ? 'PER_EMPLOYEE' : categoryScope === 'EQUIPMENT' && 'PER_MACHINERY'
      map[isOfOne || 'PER_JOB'].push(category)
    }
    return map
  })
  const documentStates = computed(() => getDocumentStatesForEachEntity(job))

  // Does nothing while the section's anchor isn't in the document.
  const show = (section: JobSection): void =>
    document.getElementById(anchors[section])?.scrollIntoView({ behavior: 'smooth' })

  async function mayStillChange(): Promise<boolean> {
    const isOver = isSubcontractorJobEndDateBeforeToday(job)
    if (isOver) await inform({ message: t('SUBCONTRACTOR.DOCUMENT_CANNOT_BE_UPDATED') })
    return !isOver
  }

  const page: JobForm = {
    screen,
    job,
    subcontractor,
    // The getters look the value up at each access; plain properties would keep what was there
    // when the page object was built.
    get isBarred() {
      return subcontractor.state === 'PROHIBITED'
    },
    get version() {
      return version.value
    },
    send,
    // `apply` may alter the newest copy in place. Only an exact false skips the update, so a
    // callback that returns nothing still stores; in both cases the form is renewed.
    change: (apply) => send(async (newest) => ((await apply(newest)) === false ? newest : store(newest))),
    renew,
    refresh: () => send(async (newest) => newest),
    selectedEmployees,
    selectedMachineries,
    get documentStates() {
      return documentStates.value
    },
    get resourceCategoriesMap() {
      return resourceCategoriesMap.value
    },
    show,
    // Scrolls first, so the section comes into view even when the job is over and the chooser
    // stays closed.
    async choose(section) {
      show(section)
      if (await mayStillChange()) await contributionsTo('subcontractorJobChoosers').get(section)?.(page)
    },
    // The record is saved by its dialog before the job refers to it, so it exists even if the
    // second step fails.
    async create(section) {
      if (!(await mayStillChange())) return
      const { class: recordClass, newOne, field } = people[section]
      const saved = await openRecordDialog(recordClass, newOne(subcontractor))
      if (!saved) return
      const isOn = (one: SubcontractorJob) => !!one[field]?.some(({ _id }) => _id === saved._id)
      try {
        // The check runs on the newest copy within the turn, so a record that is already on the
        // job isn't added twice.
        await page.change((newest) => {
          if (isOn(newest)) return false
          newest[field] = [...(newest[field] ?? []), createReference(saved, recordClass)]
          return true
        })
      } catch {
        // Only the answer may have been lost.
        const newest = await page.refresh().catch(() => job)
        // The user is told only if the reference is absent from the job as read again, or from the
        // form's own copy when that read fails too.
        if (!isOn(newest)) await inform({ message: t('SUBCONTRACTOR_JOB.NOT_ON_JOB', { name: saved.name }) })
      }
    },
  }
  return page
}
