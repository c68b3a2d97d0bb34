import { post } from '@/core/records/requests'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import { incidentClass } from '@/features/incidents'
import { riskBandColumn, riskClass, type RiskScoring } from '@/features/risk'
import type { RecordGroup } from '@/framework/related/recordGroups'
import { showReferences } from '@/framework/fields/showReferences'
import type { KindName } from '@/framework/renderers/rendererService'
import { type Column, column } from '@/framework/table/columns'
import { machineryClass } from '../machinery/machinery'
import { relatedCompanyTitle } from '../machinery/machineryColumns'
import type { Operation, OperationReference } from './operation'

/** What the server tells of a record that refers to an operation. */
export interface RelatedRecord extends TulanRecord {
  operationReferences?: OperationReference[]
  state?: string
  riskScoring?: RiskScoring
  controlMeasures?: string
  lostDays?: number
}

const ncrSetClass = 'com.halvestor.tulan.model.ncr.NonConformitySet'

/** Sets of findings are only counted: the findings in them have a table. */
export const listedGroups = (groups: readonly RecordGroup[]): RecordGroup[] =>
  groups.filter(({ type, records }) => type !== ncrSetClass && records.length)

export const recordsOfStep = (records: readonly RelatedRecord[], stepId?: string | null): RelatedRecord[] =>
  records.filter(
    ({ operationReferences }) =>
      stepId && operationReferences?.some(({ operationStepRef }) => operationStepRef?._id === stepId),
  )

/** A copy of the operation that has the records below itself and below their steps. */
export function withRecords(operation: Operation, records: readonly RelatedRecord[]) {
  // Each would show the operation once more below itself.
  const leaves = (some: readonly RelatedRecord[]) =>
    some.map(({ operationReferences: _back, ...leaf }) => leaf)
  const steps = operation.steps?.map((step) => ({
    ...step,
    stemmingEntityRefs: leaves(recordsOfStep(records, step._id)),
  }))
  return { ...operation, steps, stemmingEntityRefs: leaves(records) }
}

/** Those that the operation, or the given step of it, has already. */
export const alreadyRelated = (records: readonly RelatedRecord[], stepId?: string | null) =>
  stepId ? recordsOfStep(records, stepId) : records

export const without = <Kind extends TulanRecord>(records: readonly Kind[], others: readonly TulanRecord[]) =>
  records.filter(({ _id }) => !others.some((other) => other._id === _id))

export const relate = (records: EntityReference[], { _id }: Operation, stepId?: string | null) =>
  post(['operation/add-operation-references-to-records', _id, ...(stepId ? [stepId] : [])], { data: records })

/** These types have states that tasks have no words for. */
const ownStates: Record<string, KindName> = {
  [incidentClass]: 'INCIDENT_INVESTIGATION_STATE',
  [machineryClass]: 'MACHINERY_STATE',
  [riskClass]: 'RISK_STATE',
}

/** The first record says which of the optional columns its type has. */
export function relatedColumns(first: RelatedRecord = {}): Column<RelatedRecord>[] {
  const link = column<RelatedRecord>('LIST.GENERAL.NAME', 'name', (name, type, { uniqueName, ...row }) =>
    type === 'display' ? showReferences({ ...row, name: name || uniqueName }) : (name as string),
  )
  return [
    column('FORMS.REFERENCE', 'uniqueName', 'STRING', { card: 'start' }),
    { ...link, card: 'title' },
    column('INCIDENT.EMPLOYEE.REPORT_DATE', 'lostDays', 'INTEGER', { when: () => first.lostDays != null }),
    column('LIST.GENERAL.STATE', 'state', ownStates[first._class ?? ''] ?? 'TASKSTATE', {
      when: () => !!first.state,
      card: 'end',
    }),
    column('RISK.CURRENT_CONTROL_MEASURES', 'controlMeasures', 'STRING', {
      when: () => !!first.controlMeasures,
      card: 'text',
    }),
    riskBandColumn({ when: () => !!first.riskScoring, card: 'text' }),
    column('CREATED_BY', 'createdByRef', 'ENTITY_RELATION'),
    column(relatedCompanyTitle(), 'companyRef', 'COMPANY'),
    column('CREATION_DATE', 'creationDate', 'SORTDATE'),
  ]
}
