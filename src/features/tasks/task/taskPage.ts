/*
 * Loads what a task's page needs and picks the first state of its wizard. The loaders get each
 * other's results as promises in `PendingValues`: the task comes first, the jobs wait for it, and
 * the selected job and the company wait for both.
 */
import { reactive } from 'vue'
import type { Company } from '@/core/companies/company'
import { companyService } from '@/core/companies/companyService'
import type { Job } from '@/core/companies/job'
import { entityService } from '@/core/records/entityService'
import { NoRecord, otherwise } from '@/core/records/requests'
import { isDeclared } from '@/framework/router/router'
import type { PendingValues } from '@/framework/router/stateDef'
import { type SimpleTask, withFormKey } from './task'

export async function loadTask({ params }: PendingValues): Promise<SimpleTask> {
  const task = await entityService.findById<SimpleTask>('simple-task', params.taskId)
  if (!task) throw new NoRecord()
  // Reactive, because dialogs and the completion later change this same object in place.
  return reactive(withFormKey(task))
}

/**
 * A task without a company has no jobs, and no query is sent for it.
 */
export async function loadRelatedJobs({ task }: PendingValues): Promise<Job[]> {
  const { companyRef } = await task
  if (!companyRef) return []
  return entityService.queryList<Job>('job', { jobOwningEntityIds: [companyRef._id] }).catch(otherwise([]))
}

export async function findSelectedJob({ task, relatedJobs }: PendingValues): Promise<Job | undefined> {
  const { processInstanceId } = await task
  const jobs = await relatedJobs
  // Without the check for an id, a task outside a process would match the first job that has no
  // `processInstanceId` either.
  return jobs.find(
    ({ properties }) => processInstanceId && properties?.processInstanceId === processInstanceId,
  )
}

export async function loadCompany({ task, relatedJobs }: PendingValues): Promise<Company | undefined> {
  const { companyRef, company } = await task
  if (!companyRef) return undefined
  // `companyRef` is spread after `ownerId`, so an owner that it holds itself wins.
  return companyService.instrumentCompany({
    ownerId: company?.ownerId,
    ...companyRef,
    jobs: await relatedJobs,
  })
}

/** The state of the wizard's first step: that of the form key, of the part before its dot, or a shared one. */
export function formStateOf({ taskFormKey = '' }: SimpleTask): string {
  // For "DOC.EDIT" this tries `task.wizard.DOC.EDIT`, then `task.wizard.DOC`. A key without a dot
  // gives the same name twice, which does no harm.
  const states = [taskFormKey, taskFormKey.split('.')[0]].map((key) => `task.wizard.${key}`)
  return states.find((name) => isDeclared(name)) ?? 'task.wizard.form'
}
