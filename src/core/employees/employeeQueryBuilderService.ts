import type { EmployeeQuery } from './employeeQuery'

type Ids = string | readonly string[]

/** An id that nobody has: the query finds no one. */
const nobody = 'notexistantdummyid'

/** Puts an `EmployeeQuery` together in chained calls. */
class EmployeeQueryBuilder {
  private query: EmployeeQuery = {}

  createQuery(): this {
    this.query = {}
    return this
  }
  resetQuery(): this {
    return this.createQuery()
  }
  /** The query itself: later calls go on changing it until the next start. */
  getQuery(): EmployeeQuery {
    return this.query
  }

  addQueryItem(field: keyof EmployeeQuery, value: unknown): this {
    Object.assign(this.query, { [field]: value })
    return this
  }
  addArrayQueryItem(field: keyof EmployeeQuery, value?: Ids): this {
    if (value === undefined) return this
    const present = (this.query[field] ?? []) as string[]
    return this.addQueryItem(field, [...present, ...[value].flat()])
  }

  setCompanyIds(ids: string[]): this {
    return this.addQueryItem('companyIds', ids)
  }
  addCompanyIds(ids?: Ids): this {
    return this.addArrayQueryItem('companyIds', ids)
  }
  addInDepartment(ids?: Ids): this {
    return this.addArrayQueryItem('departmentIds', ids)
  }
  addLocation(id?: string): this {
    return this.addArrayQueryItem('locationIds', id)
  }
  addEmployeeIds(ids?: Ids): this {
    return this.addArrayQueryItem('ids', ids)
  }
  addEmployeesInRiskGroupsId(ids?: Ids): this {
    return this.addArrayQueryItem('includeOnlyEmployeesInRiskGroupIds', ids)
  }
  addRegistrationTypesNotIn(types?: Ids): this {
    return this.addArrayQueryItem('registrationTypesNotIn', types)
  }
  addHasValidCertificateOfCertSpecs(ids?: Ids): this {
    return this.addArrayQueryItem('hasValidCertificateOfCertSpecs', ids)
  }
  addNotHasValidCertificateOfCertSpecs(ids?: Ids): this {
    return this.addArrayQueryItem('notHasValidCertificateOfCertSpecs', ids)
  }
  addDateCheckForCertificate(date: EmployeeQuery['certificateValidOn']): this {
    return this.addQueryItem('certificateValidOn', date)
  }
  setFields(fields: string[]): this {
    return this.addQueryItem('fields', fields)
  }
  setNotPaged(notPaged = true): this {
    return this.addQueryItem('notPaged', notPaged)
  }

  /**
   * Of the employees that are listed by id those stay whom the criteria list too; other criteria replace. An
   * empty list leaves nobody: leave `ids` out of the criteria of a saved group that names no employees.
   */
  intersectQuery(criteria: EmployeeQuery): this {
    for (const [name, value] of Object.entries(criteria)) {
      const field = name as keyof EmployeeQuery
      if (!field.includes('ids')) this.addQueryItem(field, value)
      else this.intersectIds(field, value as string[])
    }
    return this
  }

  private intersectIds(field: keyof EmployeeQuery, ids: readonly string[] = []): void {
    const present = new Set(this.query[field] as string[] | undefined)
    if (!present.size) return
    const common = ids.filter((id) => present.has(id))
    this.addQueryItem(field, common.length ? common : [nobody])
  }
}

/** The page has one query at a time, which the next start replaces. */
export const employeeQueryBuilderService = new EmployeeQueryBuilder()
