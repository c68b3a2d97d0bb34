/*
 * Sends training sessions to the server and builds the addresses of their certificates. Creating a
 * session emits an event for either outcome; one that is already over can then go to
 * handlePastDateSessionCreation, which asks the user and completes it by the same function as an
 * ordinary completion. That function refuses a session without results before it sends a request.
 * The tenant's default certificate form is shared through one module variable until it is
 * invalidated. A single session can be reported to the ministry and is then read again, while the
 * other report actions just show a notice.
 */
import { entityService } from '@/core/records/entityService'
import { createIdArrayFromEntityArray } from '@/core/records/references'
import { get, NoRecord, post } from '@/core/records/requests'
import type { EntityReference } from '@/core/records/types'
import { type ConfigStrategy, managingEntityService } from '@/core/tenants/managingEntityService'
import type { Employee } from '@/features/employees'
import { ibysService } from '@/features/prescriptions'
import { reportAddress } from '@/framework/documents/print/reportFile'
import { clock } from '@/ui/clock'
import { ask, inform } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { t } from '@/ui/translate'
import { isEndDateInPast, timeOf, type TrainingSession } from './trainingSession'

declare module '@/ui/events' {
  // Makes the names that createTrainingSession emits known to the typed events; neither carries a
  // payload.
  interface AppEvents {
    /** What became of a new session. */
    ViewSubmitSucceeded: undefined
    ViewSubmitFailed: undefined
  }
}

/** Employees of the session's companies, by what the chosen trainings mean to them. */
export interface EmployeeTrainingClassificationMap {
  allEmployees?: Employee[]
  restrictToRequired?: Employee[]
  restrictToNonTrained?: Employee[]
  restrictToTrained?: Employee[]
}

/** What certificates show; the server knows further fields. */
export interface CertificateFormInfo {
  certificateTemplateId?: string
  /** In place of the tenant's name. */
  alternativeManagingEntityName?: string
  successfulCertificateHeader?: string
  failedCertificateHeader?: string
  trainingContentIncluded?: boolean
  /** In place of the training's own content. */
  alternativeTrainingContentText?: string
  overrideTrainingDuration?: boolean
  trainingDurationOverridenWith?: string
  [field: string]: unknown
}

/** Certificates that are printed together. */
export interface CertificateSelection {
  certificateIds?: string[]
  employeeRef?: EntityReference
  certificateFormInfo?: CertificateFormInfo
}

interface CertificateFormStrategy extends ConfigStrategy {
  certificateFormInfo?: CertificateFormInfo
}

/** Everything but letters, digits and "-_.~" is escaped. */
const encoded = (value: unknown): string =>
  encodeURIComponent(JSON.stringify(value)).replace(
    /[!'()*]/g,
    (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`,
  )

/**
 * The form travels in the query as JSON, so a null form is sent as the text "null".
 */
const certificateAddress = (form: CertificateFormInfo | null, ...segments: string[]): string =>
  `${reportAddress('training', 'certificate', ...segments)}?certificateFormInfoString=${encoded(form)}`

/**
 * Filled by getDefaultCertificateFormInfo and emptied by invalidateDefaultCertificateFormInfo.
 */
let defaultForm: CertificateFormInfo | undefined

async function completeTrainingSession(session: TrainingSession): Promise<TrainingSession> {
  // A missing result counts as two empty lists. At least one employee must be judged, passed or
  // failed, or NoRecord is thrown before the post.
  const { successfulEmployeeRefs = [], failedEmployeeRefs = [] } = session.result ?? {}
  if (!successfulEmployeeRefs.length && !failedEmployeeRefs.length) throw new NoRecord()
  const completed = await post<TrainingSession | null>('training/complete', {
    data: session,
    // Gives post a way to look up whether the completion has taken effect. The stored session
    // counts as the outcome only when it is marked completed; otherwise the answer is undefined.
    async findOutcome() {
      const now = await entityService.findById<TrainingSession>('training', session._id, { showError: false })
      return now?.completed ? now : undefined
    },
  })
  // An empty answer is a failure as well, so callers that get past this always hold a session.
  if (!completed) throw new NoRecord()
  return completed
}

/** Everybody who attended has passed. */
const completePrematureTrainingSession = (session: TrainingSession): Promise<TrainingSession> =>
  completeTrainingSession({
    ...session,
    result: { successfulEmployeeRefs: [...(session.attendeeRefs ?? [])] },
  })

/**
 * Takes no session and sends nothing, so it can serve several report actions with different
 * arguments.
 */
const notReadyBootbox = (): Promise<void> =>
  inform({ title: t('training-v2.inform-ministry'), message: t('TRAINING_SESSION.REPORT_FROM_PAGE') })

/** Sessions on the server, the addresses of their certificates, and their reports to the ministry. */
export const trainingService = {
  async createTrainingSession(session: TrainingSession): Promise<TrainingSession> {
    try {
      const created = await entityService.create('training', session)
      events.emit('ViewSubmitSucceeded')
      return created
    } catch (failure) {
      // The failure is thrown again after the event, so the caller learns of it as well as the
      // listeners.
      events.emit('ViewSubmitFailed')
      throw failure
    }
  },

  /** Offers to complete a new session that is over already. Resolves with the completed one, if it is. */
  async handlePastDateSessionCreation(session: TrainingSession): Promise<TrainingSession | undefined> {
    const endDate = timeOf(session.endDate)
    // A missing or unreadable end has to stop here, because isEndDateInPast would count it as
    // past. An end at exactly the present moment is not past yet.
    if (!endDate || !isEndDateInPast({ endDate }, clock.now())) return undefined
    // Without attendees nobody could pass, so the success button is left out and continuing is the
    // one choice.
    const hasAttendees = !!session.attendeeRefs?.length
    const marksSuccessful = await ask({
      title: t('FORMS.TRAINING.OLD_TRAINING_WARNING.HEADER'),
      message: t(
        hasAttendees
          ? 'FORMS.TRAINING.OLD_TRAINING_WARNING.MESSAGE'
          : 'TRAINING_SESSION.OVER_WITHOUT_ATTENDEES',
      ),
      buttons: [
        ...(hasAttendees
          ? [
              {
                label: t('FORMS.TRAINING.OLD_TRAINING_WARNING.MARK_SUCCESSFUL'),
                value: true,
                style: 'success' as const,
              },
            ]
          : []),
        { label: t('FORMS.TRAINING.OLD_TRAINING_WARNING.CONTINUE'), value: false, style: 'primary' as const },
      ],
    })
    return marksSuccessful ? completePrematureTrainingSession(session) : undefined
  },

  updateTrainingSession: (session: TrainingSession) => entityService.update('training', session),
  retrieveTrainingSession: (id?: string) => entityService.queryById<TrainingSession>('training', id),
  completeTrainingSession,
  completePrematureTrainingSession,

  /** Employees of the session's companies, by what its trainings mean to them on that day. */
  getEmployeeTrainingClassificationMap(
    { companyRefs, specRefs }: Pick<TrainingSession, 'companyRefs' | 'specRefs'>,
    date: number | string | undefined,
  ): Promise<EmployeeTrainingClassificationMap> {
    // Whole milliseconds, with the present moment in place of a missing or unreadable date: 1000.7
    // gives "1000", and "03/04/2026" gives local midnight of 3 April.
    const day = String(Math.trunc(timeOf(date) ?? clock.now()))
    return post(['training/training-spec/employee-training-classification', day], {
      data: {
        companyIds: createIdArrayFromEntityArray(companyRefs),
        specIds: createIdArrayFromEntityArray(specRefs),
      },
    })
  },

  /** Employees who still need each training, by its id. */
  getMissingEmployeeCounts: (companyIds: readonly string[]): Promise<Record<string, number>> =>
    post('training/training-specs/missing-employee-counts', { data: companyIds }),

  // An answer kept from before a completion would hide the certificates made by it, so this one is
  // not cacheable.
  existCertificates: (sessionId: string, showError = true): Promise<boolean> =>
    get(['training/certificate/exist-for-session', sessionId], { cacheable: false, showError }),

  // The employee's id becomes a last segment of the path; without it the address stands for the
  // whole session.
  getCertificateDownloadLink: (form: CertificateFormInfo | null, sessionId: string, employeeId?: string) =>
    certificateAddress(form, 'for-session', sessionId, ...(employeeId ? [employeeId] : [])),
  getCertificateDownloadLinkForEmployee: (form: CertificateFormInfo | null, certificateId: string) =>
    certificateAddress(form, certificateId),
  getSelectedCertificatesDownloadLink(form?: CertificateFormInfo, selection?: CertificateSelection): string {
    // Writes into the caller's own object, which keeps the form afterwards. If either argument is
    // missing, the selection is encoded as it came.
    if (form && selection) selection.certificateFormInfo = form
    const address = reportAddress('training', 'print-specified-certificates')
    return `${address}/?certificatesString=${encoded(selection)}`
  },
  downloadCertificateFromUrl(address?: string): void {
    if (!address) return
    const { deviceBridge } = window
    // Where the window has a device bridge, it gets the address and no link is made.
    if (deviceBridge) return deviceBridge.writeUrl(address)
    const link = document.createElement('a')
    link.href = address
    // An empty download attribute asks the browser to save the target and leaves the file name to
    // it. The link is in the page just long enough to be clicked.
    link.download = ''
    document.body.append(link)
    link.click()
    link.remove()
  },

  getCertificateTypes: () => [
    { label: t('FORMS.TRAINING.CERTIFICATE_FILE.CLASSICAL'), value: 'certificate-classic' },
    { label: t('FORMS.TRAINING.CERTIFICATE_FILE.PLAIN'), value: 'certificate-simple' },
  ],

  /** The tenant's own, the same object for everybody; null when there is none or it can't be read. */
  async getDefaultCertificateFormInfo(): Promise<CertificateFormInfo | null> {
    if (defaultForm) return defaultForm
    const strategy = await managingEntityService
      .getConfigStrategyByClass<CertificateFormStrategy>('CertificateForm')
      .catch(() => null)
    const form = strategy?.certificateFormInfo
    // A missing form or a failed read is not remembered, so the next call tries again.
    if (!form) return null
    // Done in place before the form is kept, so calls served from the kept form do not translate
    // the headers again. Empty headers are left alone.
    for (const header of ['successfulCertificateHeader', 'failedCertificateHeader'] as const)
      if (form[header]) form[header] = t(form[header])
    return (defaultForm = form)
  },
  // The next request for the form reads the strategy again; whoever holds the old object keeps it.
  invalidateDefaultCertificateFormInfo: (): void => void (defaultForm = undefined),

  /** Resolves with the session as the server has it afterwards, or with nothing when the user gave up. */
  async informTrainingSessionToMinistery(
    session: TrainingSession,
    signatureType: Parameters<typeof ibysService.informSingleRecordToMinistery>[1],
  ): Promise<TrainingSession | undefined> {
    const sent = await ibysService.informSingleRecordToMinistery(session, signatureType)
    // The check is for undefined alone: another empty answer, such as null, would still lead to
    // reading the session again.
    return sent === undefined ? undefined : trainingService.retrieveTrainingSession(session._id)
  },

  // A session is reported from its own page.
  notReadyBootbox,
  informTrainingSessionsToMinistery: notReadyBootbox,
  informTrainingSessionByIdToMinistery: notReadyBootbox,
  informTrainingSessionEmployee: notReadyBootbox,
  informCertificateToMinistery: notReadyBootbox,
}
