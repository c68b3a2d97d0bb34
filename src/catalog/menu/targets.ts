import type { MenuContext, MenuEntry } from './menuEntry'

/** Where an entry leads. The test ids spell out the parameters; tests rely on their exact form. */
export type MenuTarget = Required<Pick<MenuEntry, 'sref' | 'params' | 'testId'>>

/**
 * Points a menu entry at a page of the open company.
 * @example
 * { label: 'COMPANY.AUDIT', ...companyPage('company.audit') }
 */
export const companyPage = (sref: string): MenuTarget => ({
  sref,
  params: ({ company }) => ({ companyId: company?._id }),
  testId: `menu-item-${sref}({companyId: export.company._id})`,
})

/**
 * Points a menu entry at a page of the open employee.
 * @example
 * { label: 'EXAMINATION_POLICLINIC.NEW', ...employeePage('employee.examination.policlinic') }
 */
export const employeePage = (sref: string): MenuTarget => ({
  sref,
  params: ({ employee }) => ({ employeeId: employee?._id }),
  testId: `menu-item-${sref}({employeeId: export.employee._id})`,
})

/**
 * Points a menu entry at the spreadsheet import of a record type, which may first ask for a company.
 * @example
 * { label: 'MENU.IMPORT.EMPLOYEE', ...importPage('employee') }
 */
export const importPage = (redirectEntityPath: string): MenuTarget => ({
  sref: 'redirect.import',
  params: () => ({ redirectEntityPath }),
  testId: `menu-item-redirect.import({redirectEntityPath:'${redirectEntityPath}'})`,
})

/** The tenant that a record of a whole tenant is for; a page that is opened without one asks users of several. */
export const onlyTenantId = ({
  managingEntities: [only, ...others],
}: Pick<MenuContext['user'], 'managingEntities'>): string | undefined =>
  others.length ? undefined : only?._id
