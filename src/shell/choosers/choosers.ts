import type { RecordAddress } from '@/catalog'
import { knownUser } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { get } from '@/core/records/requests'
import type { EntityQuery, TulanRecord } from '@/core/records/types'
import type { NamedEntry } from '@/framework/fields/picker/entries'
import { queryByName } from '@/framework/fields/picker/nameSearch'
import { byName } from '@/framework/lists/byName'
import type { Condition } from '@/framework/table/columns'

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
  /**
   * All records that there are; of those that `search` finds, enough to know that there are several.
   * Nothing when they can't be read: an empty list would say that there are none.
   * `companyId` is that of the page which the user comes from.
   */
  candidates(companyId?: string): Promise<readonly Candidate[] | undefined>
  search?(text: string, companyId?: string): Promise<Candidate[]>
  /** Offered where there is none yet: the page that makes the first one. */
  first?: Condition & { label: string; state: string }
}

const companies = () =>
  get<Candidate[]>('company/authorized', { params: { onlyNameAndId: true } }).catch(() => undefined)

const query = (address: RecordAddress, wanted: EntityQuery) =>
  entityService.queryList<Candidate>(address, wanted).catch(() => undefined)

const company: Chooser = {
  adds: 'companyId',
  label: 'COMPANY.NAME',
  candidates: companies,
  first: {
    label: 'COMPANY.NEW',
    state: 'managing-entity.new-company-wizard-hse',
    module: { not: 'PHARMA' },
    permission: 'COMPANY_CREATE',
  },
}
const machinesOf = (companyId?: string) => ({
  fields: ['name', 'uniqueName', 'companyRef'],
  ...(companyId && { companyIds: [companyId] }),
})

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
    candidates: (companyId) => query('machinery', { ...machinesOf(companyId), pageSize: 2, currentPage: 1 }),
    search: async (text, companyId) =>
      byName(await queryByName<Candidate>('machinery/query', text, machinesOf(companyId))),
    first: { label: 'MACHINERY.NEW', state: 'company.newMachinery', permission: 'MACHINERY_CREATE' },
  },
  subcontractor: {
    adds: 'subcontractorId',
    label: 'SUBCONTRACTOR.NAME',
    candidates: () => query('subcontractor', { excludedProhibitionStates: ['PROHIBITED'] }),
    first: {
      label: 'SUBCONTRACTOR.NEW',
      state: 'managing-entity.subcontractor-new',
      permission: 'SUBCONTRACTOR_CREATE',
    },
  },
  drug: {
    adds: 'drugId',
    label: 'DRUG.NAME',
    candidates: () => query('pharma/drug', {}),
  },
}
