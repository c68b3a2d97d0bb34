/*
 * Lists, as plain data, the shortcut buttons that can be offered to a role. A row is tied to a
 * right, and a module condition stands either on the row, when its buttons share it, or on the
 * buttons themselves. Nothing is checked here: whoever shows the rows has to apply the rights and
 * modules.
 */
import type { ModuleCondition, RightId } from '@/catalog'

/** The commonest tasks of a role, each with the module that it needs. */
export interface QuickAccessRow {
  right: RightId
  /**
   * Stands for the whole row, as with METRIC, whose buttons name no module of their own.
   */
  module?: ModuleCondition
  /**
   * A button's own module matters where a row mixes them: the doctor's has both MANDATORY_EXAM and
   * ADHOC_EXAM.
   */
  buttons: { label: string; state: string; params?: Record<string, unknown>; module?: ModuleCondition }[]
}

/**
 * Shared by the worker's two list buttons, which ask for the user's own entries. Both hold the
 * same object, so changing it through one would change the other.
 */
const own = { createdByUser: true }

/**
 * States such as company.newNcr or employee.new-prescription are listed without the id of a
 * company or employee, because a shortcut knows none.
 */
export const quickAccessRows: QuickAccessRow[] = [
  {
    right: 'UI_EASYACCESS_MENU_WORKER',
    buttons: [
      { label: 'NCR.NEW', state: 'company.newNcr', module: 'NCR' },
      { label: 'NCR.LIST_BY', state: 'nonConformities', params: own, module: 'NCR' },
      { label: 'EASY_ACCESS.NEW_SUGGESTION', state: 'company.newSuggestion', module: 'SUGGESTION' },
      { label: 'EASY_ACCESS.LIST_SUGGESTIONS', state: 'suggestions', params: own, module: 'SUGGESTION' },
    ],
  },
  {
    right: 'UI_EASYACCESS_MENU_METRIC',
    module: 'METRIC',
    buttons: [
      { label: 'METRIC.NEW', state: 'company.newMetric' },
      { label: 'METRIC.LIST', state: 'metrics' },
      { label: 'METRIC.BULK_IMPORT', state: 'company.bulk-metric' },
    ],
  },
  {
    right: 'UI_EASYACCESS_MENU_SUBCONTRACTOR',
    module: 'SUBCONTRACTOR',
    buttons: [
      { label: 'EASY_ACCESS.SUBCONTRACTOR_NEW', state: 'managing-entity.subcontractor-new' },
      { label: 'EASY_ACCESS.SUBCONTRACTOR_LIST', state: 'subcontractors' },
      { label: 'EASY_ACCESS.SUBCONTRACTOR_JOB_LIST', state: 'subcontractor-jobs' },
      { label: 'EASY_ACCESS.SUBCONTRACTOR_JOB_NEW', state: 'subcontractor.new-job' },
    ],
  },
  {
    right: 'UI_EASYACCESS_MENU_DOCTOR',
    buttons: [
      {
        label: 'EASY_ACCESS.NEW_RETURNTOWORK_EXAM',
        state: 'employee.new-returntowork-assessment',
        module: 'MANDATORY_EXAM',
      },
      {
        label: 'EASY_ACCESS.NEW_PERIODIC_EXAM',
        state: 'employee.examination.mandatory.periodic',
        module: 'MANDATORY_EXAM',
      },
      {
        label: 'EASY_ACCESS.NEW_ADMITTANCE_EXAM',
        state: 'employee.examination.mandatory.admittance',
        module: 'MANDATORY_EXAM',
      },
      { label: 'EXAMINATION_POLICLINIC.NEW', state: 'employee.examination.policlinic', module: 'ADHOC_EXAM' },
      {
        label: 'HSE_PRESCRIPTION.ACTIONS.CREATE',
        state: 'employee.new-prescription',
        module: 'MANDATORY_EXAM',
      },
      {
        label: 'EASY_ACCESS.NEW_EXAMINATIONREFERRAL',
        state: 'employee.examinationReferral-new',
        module: 'MANDATORY_EXAM',
      },
    ],
  },
  {
    right: 'UI_EASYACCESS_MENU_HR',
    buttons: [
      { label: 'EASY_ACCESS.IMPORT_EMPLOYEE', state: 'company.employee-import', module: 'EMPLOYEE' },
      { label: 'EASY_ACCESS.LIST_TRAININGS', state: 'trainings', module: 'TRAINING' },
    ],
  },
  {
    right: 'UI_EASYACCESS_MENU_PSYCHOLOGIST',
    module: 'PSYCHOLOGICAL_EXAMINATION',
    buttons: [
      { label: 'PSYCHOTECHNIC_EXAM.LIST', state: 'psychotechnic-examinations' },
      { label: 'PSYCHOTECHNIC_EXAM.NEW', state: 'employee.new-psychotechnic-examination' },
    ],
  },
]
