/*
 * Maps the full class name of a request to the sentence that describes it and the values which
 * that sentence needs. Rollbacks have a sentence alone, while approvals may add values and a
 * detail button. Both tables are keyed by short names and get their package when the map is built.
 * The map also accepts undefined as a key, so a request without a class can be looked up and
 * simply finds nothing.
 */
import { dateWithTime } from '@/framework/formats'
import { commandPackage, type CommandRequest } from './commandRequest'

/**
 * Takes the sentence's values from a request. The keys have to match the placeholders of the
 * translated text, and undefined is allowed because the description shows a dash for it.
 */
type Values = (request: CommandRequest) => Record<string, string | undefined>

export interface RequestKind {
  /** Key of the sentence that describes such a request; it always gets `creationDate`. */
  message: string
  /**
   * Without it, the sentence gets the creation date alone.
   */
  values?: Values
  /**
   * Adds the detail button whether or not the user may decide. It has no effect on a rollback,
   * which gets its own button instead.
   */
  hasDetail?: boolean
}

/**
 * The text keys follow no single pattern, some under the kind of record and some under
 * COMMAND.MESSAGES, so they can't be derived from the class names. An entry added here reaches
 * both `requestKinds` and `bulkImportRollbackClasses`.
 */
const bulkImportRollbacks = {
  RollbackRiskAssessmentFromRiskAssessmentBulkImportCommandRequest:
    'RISK_ASSESSMENT.ROLLBACK_FROM_BULK_IMPORT_COMMAND_REQUEST',
  RollbackPreventivesFromPreventiveBulkImportCommandRequest:
    'PREVENTIVE.ROLLBACK_FROM_BULK_IMPORT_COMMAND_REQUEST',
  RollbackMachineryFromMachineryBulkImportCommandRequest:
    'MACHINERY.ROLLBACK_FROM_BULK_IMPORT_COMMAND_REQUEST',
  RollbackMeasurementsFromMeasurementBulkImportCommandRequest:
    'MEASUREMENT.ROLLBACK_FROM_BULK_IMPORT_COMMAND_REQUEST',
  RollbackNonconformitiesFromNonconformitiesBulkImportCommandRequest:
    'COMMAND.MESSAGES.ROLLBACK_NONCONFORMITIES_FROM_NONCONFORMITIES_BULK_IMPORT_COMMAND_REQUEST',
  RollbackPpesFromPpeBulkImportCommandRequest: 'PPE_ITEM.ROLLBACK_FROM_BULK_IMPORT_COMMAND_REQUEST',
  RollbackTrainingFromTrainingBulkImportCommandRequest:
    'COMMAND.MESSAGES.ROLLBACK_TRAINING_FROM_TRAINING_BULK_IMPORT_COMMAND_REQUEST',
  RollbackEquipmentMaintenanceFromEquipmentMaintenanceBulkImportCommandRequest:
    'EQUIPMENT_MAINTENANCE.ROLLBACK_EQUIPMENT_MAINTENANCE_FROM_EQUIPMENT_MAINTENANCE_BULK_IMPORT_COMMAND_REQUEST',
  RollbackSubcontractorEmployeeFromSubcontractorEmployeeBulkImportCommandRequest:
    'COMMAND.MESSAGES.ROLLBACK_SUBCONTRACTOR_EMPLOYEE_FROM_SUBCONTRACTOR_EMPLOYEE_BULK_IMPORT_COMMAND_REQUEST',
  RollbackSubcontractorMachineryFromSubcontractorMachineryBulkImportCommandRequest:
    'COMMAND.MESSAGES.ROLLBACK_SUBCONTRACTOR_MACHINERY_FROM_SUBCONTRACTOR_MACHINERY_BULK_IMPORT_COMMAND_REQUEST',
  RollbackRiskFromRiskBulkImportCommandRequest: 'RISK.ROLLBACK_FROM_BULK_IMPORT_COMMAND_REQUEST',
  RollbackOperationFromOperationBulkImportCommandRequest:
    'OPERATION.ROLLBACK_FROM_BULK_IMPORT_COMMAND_REQUEST',
  RollbackExaminationTestsFromExaminationTestsBulkImportCommandRequest:
    'EXAMINATION_TEST_ITEM.ROLLBACK_FROM_EXAMINATION_TEST_BULK_IMPORT_COMMAND_REQUEST',
  RollbackVitalsFromVitalsBulkImportCommandRequest:
    'COMMAND.MESSAGES.ROLLBACK_VITALS_FROM_VITALS_BULK_IMPORT_COMMAND_REQUEST',
}

/**
 * The first entry isn't the rollback of a bulk import. It is described like the others, but stays
 * out of `bulkImportRollbackClasses`.
 */
const rollbacks = {
  RollbackRisksFromRiskAssessmentCommandRequest: 'RISK_ASSESSMENT.ROLLBACK_RISKS_FROM_COMMAND_REQUEST',
  ...bulkImportRollbacks,
}

/**
 * The base of several approvals. For a request by Ann with the reason "Moved" it gives {
 * userNameSurname: 'Ann', reason: 'Moved' }.
 */
const whoAndWhy: Values = ({ createdByRef, requestReason }) => ({
  userNameSurname: createdByRef?.name,
  reason: requestReason,
})

/**
 * The employee and the account are separate records: the account is what the request is about, so
 * its name comes from `contextEntityRef`.
 */
const employeeAccount: Values = ({ employeeRef, contextEntityRef }) => ({
  employeeName: employeeRef?.name,
  employeeInternalUniqueName: employeeRef?.internalUniqueName,
  username: contextEntityRef?.name,
})

/**
 * Adds the old company and the date to who and why. The date is formatted here, because the values
 * of a sentence are texts.
 */
const transfer: Values = (request) => ({
  ...whoAndWhy(request),
  examDateToPreserve: dateWithTime(request.examDateToPreserve),
  fromCompanyName: request.fromCompanyRef?.name,
})

/**
 * Keyed by the class name without its package. A class missing from here and from the rollbacks
 * gets an empty message and no buttons.
 */
const approvals: Record<string, RequestKind> = {
  SubcontractorEmployeeTransferApprovalRequest: {
    message: 'COMMAND.MESSAGES.SUBCONTRACTOR_EMPLOYEE_TRANSFER_APPROVAL_REQUEST',
    values: (request) => ({ ...whoAndWhy(request), toSubcontractor: request.toValue?.name }),
  },
  TrainingSpecTemplateCreationApprovalRequest: {
    message: 'COMMAND.MESSAGES.TRAINING_SPEC_TEMPLATE_CREATION_APPROVAL_REQUEST',
    values: (request) => ({ ...whoAndWhy(request), specName: request.template?.name }),
    hasDetail: true,
  },
  DeleteUnownedEntityApprovalCommandRequest: {
    message: 'COMMAND.MESSAGES.DELETION_APPROVAL_REQUEST',
    values: whoAndWhy,
  },
  ModifyUnownedEntityApprovalCommandRequest: {
    message: 'COMMAND.MESSAGES.MODIFICATION_APPROVAL_REQUEST',
    values: whoAndWhy,
  },
  AssociateUserWithAnotherManagingEntityCommandRequest: {
    message: 'COMMAND.MESSAGES.ASSOCIATE_WITH_ANOTHER_MANAGING_ENTITY_REQUEST',
    // Two users are involved: the one who filed the request and the one whom it is about.
    values: ({ createdByRef, contextEntityRef, toManagingEntityRef }) => ({
      requestingUsername: createdByRef?.name,
      forUsername: contextEntityRef?.name,
      toManagingEntity: toManagingEntityRef?.name,
    }),
  },
  ArchiveUserOnEmployeeDismissalApprovalCommandRequest: {
    message: 'COMMAND.MESSAGES.ARCHIVE_USER_ON_EMPLOYEE_DISMISSAL',
    values: employeeAccount,
  },
  UnarchiveUserOnEmployeeRevivalApprovalCommandRequest: {
    message: 'COMMAND.MESSAGES.UNARCHIVE_USER_ON_EMPLOYEE_REVIVAL',
    values: employeeAccount,
  },
  PreserveExaminationDateOnEmployeeTransferApprovalCommandRequest: {
    message: 'COMMAND.MESSAGES.PRESERVE_EXAMINATION_APPROVAL_REQUEST',
    values: transfer,
  },
  PreserveTrainingCertificatesOnEmployeeTransferApprovalCommandRequest: {
    message: 'COMMAND.MESSAGES.PRESERVE_CERTIFICATES_APPROVAL_REQUEST',
    values: transfer,
  },
  PreservePredefinedGroupMembershipsOnEmployeeTransferApprovalCommandRequest: {
    message: 'COMMAND.MESSAGES.PRESERVE_PREDEFINED_GROUP_MEMBERSHIPS_APPROVAL_REQUEST',
    // Leaves out who and why, so this sentence can name the two companies and the creation date,
    // but no reason.
    values: ({ fromCompanyRef, toCompanyRef }) => ({
      fromCompanyName: fromCompanyRef?.name,
      toCompanyName: toCompanyRef?.name,
    }),
  },
}

/**
 * The lower-case "rollback." matters beyond the lookup: `isRollback` searches for it with case,
 * and the capital in names such as RollbackRiskFromRiskBulkImportCommandRequest wouldn't match.
 */
const rollbackClass = (name: string) => `${commandPackage}rollback.${name}`

/**
 * Full names, ready to compare with the `_class` of a request.
 */
export const bulkImportRollbackClasses = Object.keys(bulkImportRollbacks).map(rollbackClass)

/** By the full name of the class. */
export const requestKinds = new Map<string | undefined, RequestKind>([
  ...Object.entries(rollbacks).map(([name, message]) => [rollbackClass(name), { message }] as const),
  ...Object.entries(approvals).map(([name, kind]) => [`${commandPackage}approval.${name}`, kind] as const),
])
