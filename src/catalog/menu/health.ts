/*
 * Declares the health branch of the side menu as one entry, which the main tree takes in after the
 * safety branches. Several entries have neither a state nor entries below them: they give features
 * a labelled place to add their own. Renaming a label also changes the default id by which others
 * find the entry.
 */
import type { MenuEntry } from './menuEntry'
import { companyPage } from './targets'

export const health: MenuEntry = {
  label: 'MENU.HEALTHCARE.HEALTHCARE',
  icon: 'fa-heart-pulse',
  module: 'HEALTHCARE',
  subItems: [
    // Never shown: features place their entries after it.
    { label: 'MENU.HEALTHCARE.STATUS_REPORT', visible: () => false },
    {
      label: 'MENU.HEALTHCARE.EXAMINATION.EXAMINATION',
      icon: 'fa-stethoscope',
      module: 'HEALTHCARE',
      permission: 'MANDATORY_EXAMINATION_LIST',
    },
    {
      label: 'MENU.HEALTHCARE.APPOINTMENT.APPOINTMENTS',
      ...companyPage('company.appointment'),
      icon: 'fa-calendar-plus',
      module: 'APPOINTMENT',
      permission: { allOf: ['APPOINTMENT_LIST', 'EMPLOYEE_HEALTHRELATEDINFO_LIST'] },
    },
    {
      label: 'MENU.HEALTHCARE.TEST_ITEM.TEST_ITEM',
      icon: 'fa-vial',
      module: 'EXAMINATIONTEST',
      permission: 'EXAMINATION_TEST_ITEM_LIST',
    },
    {
      label: 'MENU.HEALTHCARE.VACCINATION.VACCINATION',
      id: 'menu-healthcare-vaccination',
      icon: 'fa-syringe',
      module: { anyOf: ['VACCINATION', 'IMMUNIZATION'] },
      permission: 'VACCINATION_LIST',
    },
    {
      label: 'MENU.HEALTHCARE.CHRONIC.CHRONICS',
      sref: 'chronics',
      icon: 'fa-notes-medical',
      permission: 'SENSITIVE_PERSONALINFO_LIST',
    },
    {
      label: 'MENU.HEALTHCARE.VELSIGN.VELSIGN',
      event: 'medula',
      icon: 'fa-signature',
      module: 'IBYS',
      permission: 'MANDATORY_EXAMINATION_CREATE',
      // Hides the branch in the phone app. Both downloads below repeat the check, so each states
      // the condition for itself and needs the same change.
      visible: ({ isPhone }) => !isPhone,
      target: '_blank',
      subItems: [
        {
          label: 'MENU.HEALTHCARE.VELSIGN.VELSIGN_WINDOWS',
          sref: 'velsignlatestwin',
          icon: 'fab fa-windows',
          // Must agree with the check on the parent.
          visible: ({ isPhone }) => !isPhone,
        },
        {
          label: 'MENU.HEALTHCARE.VELSIGN.VELSIGN_MACOS',
          sref: 'velsignlatestmac',
          icon: 'fab fa-apple',
          // The same condition as for its neighbour.
          visible: ({ isPhone }) => !isPhone,
        },
      ],
    },
  ],
}
