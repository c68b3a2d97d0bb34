/*
 * Builds the breadcrumb trail of the machine pages: the trail of one machine continues the list
 * trail of the company in its `companyRef`.
 */
import type { TulanRecord } from '@/core/records/types'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'

/** All machines, and those of one company. */
export const addMachineLists = (company: Pick<TulanRecord, '_id' | 'name'> | undefined) =>
  breadcrumbService
    .addRootItem('MACHINERY.ALL', 'machineries')
    .addCompanyList(company, 'MACHINERY.MULTIPLE_NAME', 'company.list.machineries')

export const addMachine = (machine: TulanRecord) =>
  addMachineLists(machine.companyRef).addEntityName(machine, 'machinery.main', { machineryId: machine._id })
