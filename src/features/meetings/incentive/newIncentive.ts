/*
 * Prepares new incentives in two ways, neither of which stores anything by itself. For a reward or
 * punishment it returns the starting values for a page, and for a fine it opens that page in a
 * dialog with them. Only a fine carries `subcontractorRelated`, by which other code tells the two
 * apart.
 */
import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import { NoRecord } from '@/core/records/requests'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import { openRecord } from '@/framework/records/recordDialog'
import type { PendingValues } from '@/framework/router/stateDef'
import { t } from '@/ui/translate'
import { type Incentive, incentiveClass } from './incentive'

/** What a reward or punishment of the employee whom the address names begins with. */
export async function incentiveOfEmployee({ params, company }: PendingValues): Promise<Incentive> {
  const employee = await entityService.findById<TulanRecord & { departmentRef?: EntityReference }>(
    'employee',
    params.employeeId,
  )
  // Without the employee there is nobody to refer to, so opening stops here instead of starting an
  // incomplete record.
  if (!employee) throw new NoRecord()
  // The company arrives as a promise; the new record takes its owner from it, not from the
  // employee.
  const { _id, ownerId, name } = await company
  return {
    _class: incentiveClass,
    ownerId,
    companyRef: createReference({ _id, name }, 'COMPANY'),
    employeeRef: createReference(employee, 'EMPLOYEE'),
    departmentRef: employee.departmentRef,
    stemmingEntityRefs: [],
  }
}

/** Fines a firm: the given one, or one that the user chooses. */
export const openNewFine = (firm?: TulanRecord): Promise<Incentive | undefined> =>
  openRecord<Incentive>({
    title: t('INCENTIVE.ACTIONS.NEW_FINE'),
    // Without a given firm the page begins with no `subcontractorRef`, and the user chooses one
    // there.
    screen: () => import('./IncentivePage.vue'),
    props: {
      incentive: {
        _class: incentiveClass,
        subcontractorRelated: true,
        subcontractorRef: createReference(firm) ?? undefined,
      },
      isNew: true,
    },
  })
