/*
 * Builds the lists of follow-up actions offered after a company or a contract has been created.
 * Both exported functions pick from the common steps of stepsOf, add their own, and return them in
 * the order of the array. Some steps only name a target state and its parameters, while others
 * navigate in a click handler that reloads from the root.
 */
import type { EntityReference } from '@/core/records/types'
import { go, type StateParams, useState } from '@/framework/router/router'
import type { NextStep } from '@/framework/states/callToAction'
import { ownerKindOf } from '../job/jobOwner'

/** Opens the page with everything read anew, as the wizard has changed it. */
const reloading = (state: string, params?: StateParams) => ({
  // The navigation waits for the click, but state and params are fixed when the step is built. The
  // step for another company therefore leads back to the state that was open at that moment.
  click: () => go(state, params, { reload: 'root' }),
})

/** The pages of a company would inherit these from the contract wizard. */
const noOwner = { jobOwningEntityRef: null, jobContractId: null }

/**
 * The steps share one srefOpts object, so the owner parameters are cleared for each company page.
 * The use of satisfies checks the steps against NextStep and still keeps their keys known for
 * destructuring.
 */
function stepsOf(companyId: string | undefined) {
  const srefOpts = { companyId, ...noOwner }
  return {
    cockpit: { name: 'ACTIONS.GO_TO_COCKPIT', ...reloading('home') },
    employees: {
      name: 'ACTIONS.BATCH.EMPLOYEE',
      module: 'EMPLOYEE',
      sref: 'company.employee-import',
      srefOpts,
    },
    visits: {
      name: 'CALL_TO_ACTION.VISIT_PLAN_CREATE',
      module: 'VISIT',
      sref: 'company.list.visit',
      srefOpts,
    },
    plan: {
      name: 'ACTIONS.CREATE_ACTIVITY_PLAN',
      module: 'TASKMANAGEMENT',
      sref: 'company.activityplan',
      srefOpts,
    },
    company: { name: 'COMPANY.GO_TO_DETAIL', style: 'primary', ...reloading('company.main', srefOpts) },
  } satisfies Record<string, NextStep>
}

export function afterNewCompany(companyId: string | undefined): NextStep[] {
  const { cockpit, employees, visits, plan, company } = stepsOf(companyId)
  const another: NextStep = {
    name: 'CALL_TO_ACTION.CREATE_ANOTHER',
    module: 'MULTICOMPANY',
    ...reloading(useState().name),
  }
  return [cockpit, another, employees, visits, plan, company]
}

export function afterNewContract(companyId: string | undefined, owner: EntityReference): NextStep[] {
  const { cockpit, employees, plan, company } = stepsOf(companyId)
  const kind = ownerKindOf(owner.type)
  // A zone or department gets just two steps. The kind serves as state name and as the start of
  // the parameter name: a zone with id "z1" opens "zone" with zoneId "z1".
  if (kind !== 'company') {
    const name = kind === 'zone' ? 'ZONE.GO_TO' : 'DEPARTMENT.GO_TO'
    return [cockpit, { name, style: 'primary', ...reloading(kind, { [`${kind}Id`]: owner._id }) }]
  }
  // The company is passed as null too, so the wizard doesn't start with the one just handled.
  const another: NextStep = {
    name: 'COMPANY.ASSIGN_FOR_ANOTHER',
    module: 'MULTICOMPANY',
    ...reloading('company.new-contract-wizard', { companyId: null, ...noOwner }),
  }
  return [cockpit, another, plan, company, employees]
}
