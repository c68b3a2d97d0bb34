/*
 * Remembers what an import created so that it can be undone. offerRollback stores a command
 * request with the record path and the new ids, and rollBack later takes such a request and
 * removes those records. The two functions meet in the fields `createdPath` and `createdIds`,
 * whose names must stay the same in both.
 */
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { forbidden } from '../../refusal.ts'

export const commandPackage = 'com.halvestor.tulan.model.command.'

/** The imports that can be undone, by record path. */
const rollbackNames: Record<string, string> = {
  form: 'RiskAssessmentFromRiskAssessment',
  preventive: 'PreventivesFromPreventive',
  machinery: 'MachineryFromMachinery',
  measurements: 'MeasurementsFromMeasurement',
  'non-conformity': 'NonconformitiesFromNonconformities',
  'ppe-item': 'PpesFromPpe',
  training: 'TrainingFromTraining',
  equipmentMaintenance: 'EquipmentMaintenanceFromEquipmentMaintenance',
  'subcontractor-employee': 'SubcontractorEmployeeFromSubcontractorEmployee',
  'subcontractor-machinery': 'SubcontractorMachineryFromSubcontractorMachinery',
  risk: 'RiskFromRisk',
  operation: 'OperationFromOperation',
  'healthcare/examination-test-item': 'ExaminationTestsFromExaminationTests',
  'health-vital': 'VitalsFromVitals',
}

/** Lets the user undo an import later. */
export function offerRollback(records: Records, path: string, created: StoredRecord[]): void {
  // A path without a name above, or an import that created nothing, leaves no request. For `risk`
  // the class name ends in `rollback.RollbackRiskFromRiskBulkImportCommandRequest`.
  if (!rollbackNames[path] || !created.length) return
  records.create('command-request', {
    _class: `${commandPackage}rollback.Rollback${rollbackNames[path]}BulkImportCommandRequest`,
    ownerId: created[0]!.ownerId,
    createdPath: path,
    createdIds: created.map(({ _id }) => _id),
  })
}

/** Deletes what is left of the import. */
export function rollBack({ createdPath, createdIds = [] }: StoredRecord, records: Records): void {
  const path = String(createdPath)
  // Ids that are no longer found are skipped; the first record that can't be removed stops the
  // loop with a refusal.
  for (const id of createdIds as string[])
    if (records.find(path, id) && !records.remove(path, id).removed) throw forbidden()
}
