import { get } from '@/core/records/requests'
import type { EntityReference } from '@/core/records/types'
import { confirm, inform } from '@/ui/dialogs/dialogs'
import { codeText, t } from '@/ui/translate'
import type { SubcontractorJobState } from '../job/subcontractorJob'
import type { JobWithDocuments } from './requiredDocuments'

const warn = (message: string) => () =>
  inform({ title: t('SUBCONTRACTOR.DOCUMENT_WARNING'), message: t(message) })

/** What the server is asked about a job's documents, and what the user is before the job moves on. */
export const subcontractorService = {
  /** By the id of each of the firm's employees or machines: whether every document that the job asks for is there. */
  hasAllDocumentCategory: (kind: 'employee' | 'machinery', jobId: string): Promise<Record<string, boolean>> =>
    get(['subcontractor-job/has-all-document-category', kind, jobId]),

  showMissingDocumentWarning: warn('SUBCONTRACTOR.DOCUMENT_NOT_UPLOADED'),
  showRejectedDocumentWarning: warn('SUBCONTRACTOR.DOCUMENT_REJECTED'),
  showNotApprovedDocumentWarning: warn('SUBCONTRACTOR.DOCUMENT_NOT_APPROVED'),

  /** True: the user wants to say first which documents are needed. */
  showNotDefinedDocumentWarning: (): Promise<boolean> =>
    confirm({
      title: t('SUBCONTRACTOR.DOCUMENT_WARNING'),
      message: t('SUBCONTRACTOR.DOCUMENT_UPLOAD_STATE.UNDEFINED_DOCUMENT_NOTIFICATION'),
      confirmLabel: t('SUBCONTRACTOR.DOCUMENT_UPLOAD_STATE.DETERMINE_DOCUMENT_BEFORE_CONTINUE'),
      cancelLabel: t('SUBCONTRACTOR.DOCUMENT_UPLOAD_STATE.CONTINUE_WITHOUT_DETERMINING_DOCUMENT'),
    }),

  /** True: the job is approved all the same. */
  showNotCompletedTrainingWarning: (): Promise<boolean> =>
    confirm({
      title: t('SUBCONTRACTOR.TRAINING_NOT_COMPLETED_WARNING'),
      message: t('SUBCONTRACTOR.TRAINING_NOT_COMPLETED'),
      confirmLabel: t('ACTIONS.APPROVE'),
      cancelLabel: t('ACTIONS.CANCEL'),
      confirmStyle: 'danger',
    }),

  /** Asks only when somebody of the job has no mobile number; true: the job goes on. */
  async showEmployeeMissingPhoneNumberWarning(
    job: JobWithDocuments,
    employees: readonly (Partial<EntityReference> & { cellPhone?: string })[],
  ): Promise<boolean> {
    const unreachable = new Set(employees.filter(({ cellPhone }) => !cellPhone).map(({ _id }) => _id))
    const names = (job.relatedEmployeeRefs ?? [])
      .filter(({ _id }) => unreachable.has(_id))
      .map(({ name }) => name)
    if (!names.length) return true
    return confirm({
      title: t('SUBCONTRACTOR_JOB.MISSING_EMPLOYEE_PHONE_HEADER'),
      message: t('SUBCONTRACTOR_JOB.MISSING_EMPLOYEE_PHONE_MESSAGE', {
        employees: ['', ...names].join('\n'),
      }),
      confirmLabel: t('ACTIONS.CONTINUE'),
      cancelLabel: t('ACTIONS.CANCEL'),
      confirmStyle: 'danger',
    })
  },

  askApprovalBeforeChangingState: (state: SubcontractorJobState): Promise<boolean> =>
    confirm({
      message: t('SUBCONTRACTOR_JOB.STATE_CHANGE', { state: codeText(`SUBCONTRACTOR.JOB_STATES.${state}`) }),
      confirmLabel: t('ACTIONS.CONTINUE'),
      cancelLabel: t('ACTIONS.CANCEL'),
      confirmStyle: 'success',
    }),
}
