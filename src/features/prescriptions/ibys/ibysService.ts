import { noteCreated, unansweredRecords } from '@/core/records/findCreated'
import { post } from '@/core/records/requests'
import type { TulanRecord } from '@/core/records/types'
import { openDialog } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { signAndSend } from '../signing/signAndSend'
import {
  type IbysTransaction,
  mustExplain,
  type ReportedRecord,
  type SignatureType,
  type SubmissionTarget,
} from './ibys'

const requests = 'com.halvestor.tulan.integration.ibys.dto'

/** What is reported: health records or training sessions. */
export type SubmissionContext = 'EXAMINATION' | 'TRAINING'

const queryClasses: Record<SubmissionContext, string> = {
  EXAMINATION: `${requests}.IbysSendWithExamQueryRequest`,
  TRAINING: `${requests}.IbysSendWithTrainingQueryRequest`,
}
const getQueryDtoClass = (context: string): string | undefined => queryClasses[context as SubmissionContext]

async function validationErrorBootbox(transaction: IbysTransaction): Promise<void> {
  const { default: SubmissionErrors } = await import('./SubmissionErrors.vue')
  await openDialog(SubmissionErrors, { transaction })
}

const recordsOf = ({ relatedEntities, relatedTrainingSessions }: IbysTransaction) =>
  [relatedEntities ?? [], relatedTrainingSessions ?? []].flat()

/** The submission whose answer was lost: it has all that would be sent now. */
async function findSubmission(unsent: readonly TulanRecord[]): Promise<IbysTransaction | undefined> {
  const submissions = await unansweredRecords<IbysTransaction>('ibys')
  return submissions.find((submission) => {
    const ids = new Set(recordsOf(submission).map(({ _id }) => _id))
    return unsent.every(({ _id }) => ids.has(_id!))
  })
}

/** Signed on the user's computer, or at once where nothing is needed there. */
async function submit(
  path: string,
  request: { signatureType: SignatureType; [field: string]: unknown },
  /** What a submission would send now. */
  readUnsent: () => Promise<readonly TulanRecord[]>,
): Promise<IbysTransaction | null | undefined> {
  async function send(): Promise<IbysTransaction | null> {
    const findOutcome = async () => findSubmission(await readUnsent())
    const answer = await post<IbysTransaction | null>(`ibys/action/${path}`, { data: request, findOutcome })
    noteCreated(answer)
    return answer
  }
  const sent =
    request.signatureType === 'VELSIGN'
      ? await signAndSend({ label: 'DIRECTIVE.VELSIGN.BG', waiting: 'DIRECTIVE.VELSIGN.BBY', send })
      : { answer: await send() }
  if (!sent) return undefined
  const { answer } = sent
  const reads: Promise<unknown>[] = []
  events.emit('ibysSendCompleted', reads)
  if (answer?.transactionState === 'STEP1_INPROGRESS')
    myalert('pop-success', t('ibys-detail.SUBMISSION_MADE_MINISTRYS_ANSWER'))
  if (answer && mustExplain(answer)) await validationErrorBootbox(answer)
  // Until then the page offers to report again what has just been reported.
  await Promise.all(reads)
  return answer
}

/**
 * Reports records to the ministry through the server. A submission resolves with what the ministry answered,
 * which the user has been told by then, or with undefined when the user gave up before it was signed.
 */
export const ibysService = {
  getQueryDtoClass,
  validationErrorBootbox,

  /** The records that a submission of the query would send. */
  queryItems: (
    query: object,
    relevantEntityClass: string,
    context: string,
    showError?: boolean,
  ): Promise<TulanRecord[]> =>
    post('ibys/query/entities', {
      data: { _class: getQueryDtoClass(context), query, relevantEntityClass },
      showError,
    }),

  informSingleRecordToMinistery: (
    { _id: id, type, _class }: ReportedRecord,
    signatureType: SignatureType,
    target: SubmissionTarget = 'ACTUAL',
  ) =>
    submit(
      'send-ibys/by-id',
      {
        _class: `${requests}.IbysSendByIdRequest`,
        target,
        signatureType,
        id,
        entityClass: type ?? _class,
      },
      async () => [{ _id: id }],
    ),

  async informMultipleRecordsToMinistery(
    query: object,
    signatureType: SignatureType,
    target: SubmissionTarget = 'ACTUAL',
    relevantEntityClass: string,
    context: string,
  ) {
    const _class = getQueryDtoClass(context)
    if (!_class) throw new Error(`Nothing can be reported in the context "${context}"`)
    return submit('send-ibys', { _class, target, query, signatureType, relevantEntityClass }, () =>
      ibysService.queryItems(query, relevantEntityClass, context, false),
    )
  },
}
