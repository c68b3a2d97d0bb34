/*
 * Builds the object that the pages of one company share and hands it down through Vue's provide
 * and inject. provideCompany has to run in the setup of a component above those that call
 * useCompany. Saving and approving change the one company object in place, so that its holders see
 * the new values, while deleting and activating lead to the home page.
 */
import { inject, type InjectionKey, markRaw, provide } from 'vue'
import type { Company, CompanyRecord } from '@/core/companies/company'
import type { Job } from '@/core/companies/job'
import { jobApprovalService } from '@/core/companies/jobService'
import { entityService } from '@/core/records/entityService'
import { post } from '@/core/records/requests'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { storeChanges } from '@/framework/records/lifeCycle/newest'
import { useNavigation } from '@/framework/router/router'
import { type ShownStat, useStats } from '@/framework/tiles/useStats'
import { events } from '@/ui/events'
import { type AuditReport, auditRiskOf, type AuditRisk } from './auditRisk'

/** What every page of a company has in common. */
export interface CompanyContext {
  readonly company: Company
  readonly audit?: AuditReport
  readonly auditRisk: AuditRisk
  /** The company's figures; read when a page first asks for them. */
  readonly stats: ShownStat[]
  /** Accepts the user's own assignment in the job. */
  approveAssignment(job: Job): Promise<Company>
  saveCompany(): Promise<Company>
  /** Asks first. */
  deleteCompany(): Promise<void>
  /** Takes it out of the archive, with all its records. */
  activateCompany(): Promise<void>
}

const key: InjectionKey<CompanyContext> = Symbol('company')

/** For the pages below the state `company`. */
export const useCompany = (): CompanyContext => inject(key)!

/**
 * Saving leaves the jobs out of both the stored and the current record, so a job replaced by
 * approveAssignment is not taken for a change.
 */
const withoutJobs = ({ jobs: _jobs, ...record }: CompanyRecord): CompanyRecord => record

export function provideCompany(company: Company, audit?: AuditReport): CompanyContext {
  const { go } = useNavigation()
  let stats: ShownStat[] | undefined
  let stored = copyOf({ ...company })
  const context: CompanyContext = {
    company,
    audit,
    auditRisk: auditRiskOf(audit),
    get stats() {
      const queryParams = { companyId: company._id }
      // Lists of the whole tenant name the company in their filter.
      const stateParams = { ...queryParams, companyName: company.name }
      return (stats ??= useStats({ context: 'COMPANY', stateParams, queryParams, company }))
    },
    async approveAssignment(job) {
      const approved = await jobApprovalService.approveJobAssignment(job)
      // Replaces just the job with the same id; it stays as it was when the call gives nothing
      // back.
      company.jobs = company.jobs?.map((other) => (other._id === job._id ? (approved ?? other) : other))
      return company
    },
    async saveCompany() {
      const data = withoutJobs(company)
      // The id decides: with one, the stored and the current state go to storeChanges; without
      // one, the whole record is posted as new.
      const saved = await (company._id
        ? storeChanges<CompanyRecord>('company', withoutJobs(stored), data)
        : post<object>('company', { data }))
      events.emit('OrgStructureChanged')
      Object.assign(company, saved)
      // Taken again after the merge, so that the next save starts from the server's answer.
      stored = copyOf({ ...company })
      return company
    },
    async deleteCompany() {
      const result = await entityService.deleteEntity('company', company)
      // Without a result that says removed, the user stays on the page and no event goes out.
      if (!result || !result.removed) return
      events.emit('OrgStructureChanged')
      await go('home', {}, { replace: true })
    },
    async activateCompany() {
      await post(['company', company._id, 'unarchive'], { data: {} })
      events.emit('OrgStructureChanged')
      await go('home')
    },
  }
  // Marked raw so that Vue makes no proxy of the context itself; the company in it keeps its own
  // reactivity.
  provide(key, markRaw(context))
  return context
}
