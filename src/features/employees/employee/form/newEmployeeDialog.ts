/*
 * Opens the employee form for a person who doesn't exist yet, and hands the outcome of the dialog
 * back to whoever asked. The company is settled before the form opens, since the new record starts
 * with a reference to it.
 */
import { createReference } from '@/core/records/references'
import type { TulanRecord } from '@/core/records/types'
import type { RecordDialogOptions } from '@/framework/fields/picker/recordForms'
import { openRecord } from '@/framework/records/recordDialog'
import { companyOfNewRecord } from '@/framework/states/ownerOfNewRecord'
import { t } from '@/ui/translate'
import { newEmployee } from '../employeeRecords'

/** The short form, for somebody who is missing where an employee is to be chosen. */
export async function openNewEmployee(
  defaults: Partial<TulanRecord>,
  { title, props }: RecordDialogOptions,
): Promise<TulanRecord | undefined> {
  const company = defaults.companyRef ?? (await companyOfNewRecord())
  // Without a company no dialog opens, and the caller gets undefined.
  if (!company) return undefined
  const companyRef = createReference(company, 'COMPANY')
  return openRecord({
    title: title ?? t('ACTIONS.NEW.EMPLOYEE'),
    // Later spreads win: `defaults` override the blank employee, `companyRef` overrides the one in
    // `defaults`, and the caller's `props` can replace any of these props, even the whole
    // `employee`.
    screen: () => import('./EmployeeForm.vue'),
    props: { employee: { ...newEmployee(), ...defaults, companyRef }, isNew: true, minified: true, ...props },
  })
}
