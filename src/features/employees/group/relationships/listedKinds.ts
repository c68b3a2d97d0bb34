/*
 * Holds the fixed table of record kinds that a group's page lists, each with its class name, title
 * key and module. A kind added here needs a module id that the catalog's type knows.
 */
import type { ModuleId } from '@/catalog'

interface ListedKind {
  recordClass: string
  title: string
  module: ModuleId
  /** Its list offers a new record for the group. */
  offersNew?: boolean
}

/**
 * Callers give the name from below the model package, so 'risk.Risk' becomes a full class name
 * ending in model.risk.Risk. A row without the fourth argument has offersNew undefined, which
 * reads as no offer.
 */
const kind = (name: string, title: string, module: ModuleId, offersNew?: boolean): ListedKind => ({
  recordClass: `com.halvestor.tulan.model.${name}`,
  title,
  module,
  offersNew,
})

/** The kinds of records that a group's page lists, in this order; others are only counted. */
export const listedKinds = [
  kind('ppe.PersonalProtectiveEquipmentSpec', 'PPE_SPEC.MULTIPLE_NAME', 'PPE_EMPLOYEE_SET', true),
  kind('health.vaccination.ImmunizationProgram', 'IMMUNIZATION_PROGRAM.IMMUNE_MULTIPLE_NAME', 'IMMUNIZATION'),
  kind('training.CustomTrainingSpec', 'TRAINING_SPEC.MULTIPLE_NAME', 'CUSTOM_TRAINING'),
  kind(
    'health.examination.ExaminationTestItemSpec',
    'EXAMINATION_TEST_ITEM_SPEC.MULTIPLE_NAME',
    'EXAMINATIONTEST_SPEC',
    true,
  ),
  kind('chemical.ChemicalProduct', 'SEARCH.GROUP.CHEMICAL', 'CHEMICAL', true),
  kind('risk.Risk', 'SEARCH.GROUP.RISK_MANAGEMENT', 'RISK_MANAGEMENT'),
  kind(
    'permission.ActivityPermissionRequirementSpec',
    'ACTIVITY_PERMISSION_SPEC.TITLE',
    'EMPLOYEESET_HEALTHPERMIT',
    true,
  ),
  kind(
    'health.psychology.PsychologicalExaminationSpec',
    'PSYCHOTECHNIC_EXAM.MULTIPLE_NAME',
    'PSYCHOLOGICAL_EXAMINATION',
  ),
]
