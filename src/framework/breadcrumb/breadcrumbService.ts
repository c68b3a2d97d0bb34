import type { Transition } from '@uirouter/core'
import { ref } from 'vue'
import { page } from '@/core/page'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import { type StateParams, useRouter } from '@/framework/router/router'
import { t } from '@/ui/translate'

/** A page on the way to the one that is shown; without a state it is only named. */
export interface Crumb {
  label: string
  state?: string
  params?: StateParams
}

type Company = Pick<EntityReference, 'name'> & { _id?: string }
type CompanyRecord = Pick<TulanRecord, 'name' | 'companyRef' | 'companyRefs'> & { title?: string }

const longest = 200
const roots = ref<Crumb[]>([])
const shown = ref<Crumb[]>([])

/** What the states on their way in add; shown together with their page, and forgotten if it doesn't open. */
let opening: { transition: Transition; crumbs: Crumb[] } | undefined

const { transitionService } = useRouter()
transitionService.onStart({}, (transition) => {
  if (!transition.dynamic()) opening = { transition, crumbs: [] }
})
transitionService.onSuccess({}, (transition) => {
  if (opening?.transition !== transition) return
  shown.value = opening.crumbs
  opening = undefined
})
transitionService.onError({}, (transition) => {
  if (opening?.transition === transition) opening = undefined
})

const trail = (): Crumb[] => opening?.crumbs ?? shown.value

function textOf(label: string): string {
  if (label === label.toUpperCase() || /breadcrumb/i.test(label)) return t(label)
  return label.length > longest ? `${label.slice(0, longest)}...` : label
}

/** The trail of the current page, built anew by the `onEnter` of the states that a navigation enters. */
export const breadcrumbService = {
  /** Stand before every trail; their labels are keys. */
  get roots(): readonly Crumb[] {
    return roots.value
  },
  /** A page may rename its own, the last one, once its record is there. */
  get crumbs(): Crumb[] {
    return shown.value
  },

  addRoot(label: string, state: string): void {
    roots.value.push({ label, state })
  },

  reset() {
    trail().splice(0)
    return this
  },

  /** Keys and labels in capitals are translated. */
  addCustomItem(label: string, state?: string, params?: StateParams) {
    trail().push({ label: textOf(label), state, params })
    return this
  },

  addRootItem(label: string, state?: string) {
    return this.addCustomItem(label, state)
  },

  addEntityName(record: { name?: string } | null | undefined, state?: string, params?: StateParams) {
    if (record && state) trail().push({ label: record.name ?? '', state, params })
    return this
  },

  addCompanies() {
    trail().push({ label: page.companiesName ?? '', state: 'companies' })
    return this
  },

  addCompany(company: Company | null | undefined) {
    if (!company?._id || !company.name) return this
    return this.addEntityName(company, 'company.main', { companyId: company._id })
  },

  /** The company, and a list of its records. */
  addCompanyList(company: Company | null | undefined, label: string, state?: string) {
    return this.addCompanies().addCompany(company).addCustomItem(label, state, { companyId: company?._id })
  },

  /** The record's company, the company's list of such records, and the record itself. */
  addCompanyRefItem(
    record: CompanyRecord | null | undefined,
    label: string,
    state?: string,
    own: Omit<Crumb, 'label'> = {},
  ) {
    return this.addCustomCompanyRefItem(record, { ...own, list: { label, state } })
  },

  /** The same, with or without the list. */
  addCustomCompanyRefItem(
    record: CompanyRecord | null | undefined,
    { list, state, params }: Omit<Crumb, 'label'> & { list?: Crumb },
  ) {
    if (!record) return this
    const company = record.companyRef ?? record.companyRefs?.[0]
    const name = record.name || record.title
    this.addCompanies().addCompany(company)
    if (list && company?._id) this.addCustomItem(list.label, list.state, { companyId: company._id })
    return name ? this.addCustomItem(name, state, params) : this
  },

  /** The employee whom a page is about, below a list of their company. */
  addEmployee(
    employee: (CompanyRecord & { _id?: string }) | null | undefined,
    list: Crumb = { label: 'BREADCRUMB.EMPLOYEES', state: 'company.list.employees' },
  ) {
    const params = { employeeId: employee?._id }
    return this.addCustomCompanyRefItem(employee, { list, state: 'employee.main', params })
  },
}
