/*
 * Supplies the record for the incident page, either read by its id or made up from the route's
 * parameters.
 */
import { pageContext } from '@/core/context'
import { knownUser } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import { NoRecord } from '@/core/records/requests'
import type { PendingValues } from '@/framework/router/stateDef'
import type { Incident } from './incident'
import { takeStoredClass } from './incidentRules'

declare module '@/core/context' {
  interface PageContext {
    incident: Incident
  }
}

/**
 * Rejects with NoRecord if nothing is found, so the context and the caller only ever get an
 * existing incident.
 */
export async function storedIncident({ params: { incidentId } }: PendingValues): Promise<Incident> {
  // The id 'new' yields false before any request is made, and so ends in NoRecord like an id
  // without a record.
  const incident = incidentId !== 'new' && (await entityService.findById<Incident>('incident', incidentId))
  if (!incident) throw new NoRecord()
  takeStoredClass(incident)
  pageContext.incident = incident
  return incident
}

/**
 * The person type and the first relationship depend on the same employeeRef, so they are filled in
 * together or not at all.
 */
export async function newIncident({ zone, params: { employeeRef } }: PendingValues): Promise<Incident> {
  const user = await knownUser()
  return {
    createdByRef: undefined,
    zoneRef: createReference(await zone) ?? undefined,
    affectedPersonType: employeeRef ? 'EMPLOYEE' : undefined,
    employeeRelationships: employeeRef
      ? [{ harmType: 'INJURY', employeeRef: createReference(employeeRef, 'EMPLOYEE') }]
      : [],
    witnessRelationships: [],
    relatedMachineryRefs: [],
    relatedPreventiveRefs: [],
    lostDays: 0,
    duringRoutineWork: true,
    processSpecifiedInRiskAssessment: true,
    rootCauseIsRequired: user.isModuleEnabled('ROOTCAUSE'),
  }
}
