import { companyService } from '@/core/companies/companyService'
import { knownUser } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import type { TulanRecord } from '@/core/records/types'
import type { NamedEntry } from '@/framework/fields/picker/entries'
import { queryByName } from '@/framework/fields/picker/nameSearch'

export type ChooserName =
  | 'managing-entity'
  | 'import'
  | 'company'
  | 'machinery'
  | 'subcontractor'
  | 'employee'
  | 'drug'

export type Candidate = NamedEntry & Pick<TulanRecord, 'companyRef'>

export interface Chooser {
  /** By this parameter the next page knows the record. */
  adds: string
  /** Key of the field's label. */
  label: string
  /** All records that there are; of those that `search` finds, enough to know that there are several. */
  candidates(): Promise<readonly Candidate[]>
  search?(text: string): Promise<Candidate[]>
}

const companies = () => companyService.getAuthorizedCompanies({ onlyNameAndId: true })
const company = { adds: 'companyId', label: 'COMPANY.NAME', candidates: companies }
const fields = ['name', 'uniqueName', 'companyRef']

export const choosers: Readonly<Record<ChooserName, Chooser>> = {
  company,
  // Both ask for the company first.
  import: company,
  employee: { ...company, adds: 'employeeId' },
  'managing-entity': {
    adds: 'managingEntityId',
    label: 'ORGANIZATION',
    candidates: async () => (await knownUser()).managingEntities,
  },
  machinery: {
    adds: 'machineryId',
    label: 'MACHINERY.NAME_WORK_EQ',
    candidates: () => entityService.queryList('machinery', { fields, pageSize: 2, currentPage: 1 }),
    search: (text) => queryByName('machinery/query', text, { fields }),
  },
  subcontractor: {
    adds: 'subcontractorId',
    label: 'SUBCONTRACTOR.NAME',
    candidates: () => entityService.queryList('subcontractor', { excludedProhibitionStates: ['PROHIBITED'] }),
  },
  drug: {
    adds: 'drugId',
    label: 'DRUG.NAME',
    candidates: () => entityService.queryList('pharma/drug', {}),
  },
}
