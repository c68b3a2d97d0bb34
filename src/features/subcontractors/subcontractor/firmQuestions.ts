import { entityService } from '@/core/records/entityService'
import type { TulanRecord } from '@/core/records/types'
import { NotSaved } from '@/framework/records/entityDetail'
import { isGranted } from '@/framework/table/columns'
import { ask, confirm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import type { Subcontractor } from './subcontractor'

/** The record's firm still has these. */
const stillHas: Record<string, string> = {
  'true,true': 'SUBCONTRACTOR.DELETE_EXISTING_EMPLOYEES_AND_MACHINERIES',
  'true,false': 'SUBCONTRACTOR.DELETE_EXISTING_EMPLOYEES',
  'false,true': 'SUBCONTRACTOR.DELETE_EXISTING_MACHINERIES',
}

/** What is said before a firm is deleted. */
export function deletionMessage(employeeCount: number, machineryCount: number): string {
  const notice = stillHas[`${employeeCount > 0},${machineryCount > 0}`]
  const question = t('SUBCONTRACTOR.DELETE_SUBCONTRACTOR')
  return notice ? `${t(notice, { employeeCount, machineryCount })}\n\n${question}` : question
}

/** Rejects unless the user wants the firm to go, with all that it has. */
export async function approveDeletion({ _id }: Subcontractor): Promise<void> {
  const ofFirm = { subcontractorIds: [_id!], pageSize: -1, notPaged: true }
  // Whoever doesn't work with them, or may not see them, can delete the firm all the same.
  const [employees, machineries] = await Promise.all([
    isGranted({ module: 'SUBCONTRACTOR_EMPLOYEE', permission: 'SUBCONTRACTOR_EMPLOYEE_LIST' })
      ? entityService.queryList('subcontractor-employee', ofFirm)
      : [],
    isGranted({ module: 'SUBCONTRACTOR_MACHINERY', permission: 'SUBCONTRACTOR_MACHINERY_LIST' })
      ? entityService.queryList('subcontractor-machinery', {
          ...ofFirm,
          excludedProhibitionStates: ['PROHIBITED'],
        })
      : [],
  ])
  const isApproved = await confirm({
    title: t('ACTIONS.APPROVAL_REQUIRED'),
    message: deletionMessage(employees.length, machineries.length),
    confirmLabel: t('ACTIONS.DELETE'),
    confirmStyle: 'danger',
    cancelLabel: t('ACTIONS.CANCEL'),
  })
  if (!isApproved) throw new NotSaved()
}

const runningStates = ['APPROVED', 'IN_PROGRESS']

/** Whether a firm may be barred although it is at work; not asked while it isn't. */
export async function approveProhibition({ _id }: Subcontractor): Promise<boolean> {
  if (!isGranted({ permission: 'SUBCONTRACTOR_JOB_LIST' })) return true
  const jobs = await entityService.queryList<TulanRecord & { jobState?: string }>('subcontractor-job', {
    subcontractorIds: [_id!],
  })
  const running = jobs.filter(({ jobState }) => runningStates.includes(jobState ?? ''))
  if (!running.length) return true
  const subcontractorJobNames = `\n\n${running.map(({ name }) => name).join('\n')}`
  const answer = await ask({
    title: t('ACTIONS.APPROVAL_REQUIRED'),
    message: t('SUBCONTRACTOR.SET_SUBCONTRACTOR_PROHIBITED_MESSAGE', { subcontractorJobNames }),
    buttons: [
      { label: t('ACTIONS.CANCEL'), value: false, style: 'default' },
      { label: t('ACTIONS.APPROVE'), value: true, style: 'danger' },
    ],
  })
  // Escape keeps what was chosen.
  return answer !== false
}
