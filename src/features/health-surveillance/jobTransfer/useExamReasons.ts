import { watch } from 'vue'
import type { Read } from '@/core/read/useRead'
import { createReference } from '@/core/records/references'
import type { Health } from '@/features/examinations'
import { type CommandRequest, commandRequestService } from '@/features/tasks'
import { entityService, type EntityQuery, t, useRead } from '@/framework/recordScreen'
import { NotSaved } from '@/framework/records/entityDetail'
import type { ExamRequest, JobTransferExamination } from './jobTransfer'

const address = 'command-request'
const undecided = { includedApprovalStates: ['PENDING'] }
/** Others, such as one to delete the employee, are not for an examination to decide. */
const query = async (wanted: EntityQuery) =>
  (await entityService.queryList<ExamRequest>(address, wanted)).filter(
    ({ examReasons }) => examReasons?.length,
  )

/** The approval requests that called for an examination. */
export interface ExamReasons {
  readonly read: Read<ExamRequest[]>
  /** None of them is decided yet: the first save does that. */
  readonly areOpen: boolean
  /** Rejects a request at once: no examination is needed for it. */
  reject(request: ExamRequest): Promise<void>
}

/** Reads the requests about the employee, and decides them when the new examination and all its parts are stored. */
export function useExamReasons(health: Health<JobTransferExamination>): ExamReasons {
  const { record, screen, employee } = health
  const areOpen = screen.isNew
  const ids = (record.examReasonRefs ?? []).map(({ _id }) => _id)
  const wanted: EntityQuery = areOpen ? { contextEntityIds: [employee._id], ...undecided } : { ids }
  const read = useRead(() => (areOpen || ids.length > 0) && wanted, query)

  if (areOpen) {
    screen.needs(read)
    watch(
      () => read.data,
      (requests = []) => (record.examReasonRefs = requests.map((request) => createReference(request))),
    )
    screen.register({ order: 1000, name: t('JOB_TRANSFER_EXAM.DECISION'), save: decide })
  }

  async function decide(): Promise<void> {
    const reasonIds = (record.examReasonRefs ?? []).map(({ _id }) => _id)
    if (!reasonIds.length) return
    // An earlier try, or somebody else, may have decided some of them.
    const requests = await query({ ids: reasonIds, ...undecided })
    const relatedExamRef = health.createReference()
    for (const request of requests) await entityService.update(address, { ...request, relatedExamRef })

    const { approveCommandRequest, rejectCommandRequest } = commandRequestService
    const send = record.result === 'CANNOTWORK' ? rejectCommandRequest : approveCommandRequest
    for (const request of requests)
      if (!(await send(createReference(request) as CommandRequest)))
        throw new NotSaved('An approval request could not be decided')
  }

  return {
    read,
    areOpen,
    async reject(request) {
      if (await commandRequestService.rejectCommandRequest(request)) await read.reload()
    },
  }
}
