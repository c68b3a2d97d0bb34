/*
 * Describes the healthcare branch of the main tree as data, which the menu service filters by
 * module, right and condition. The module 'healthcare' is checked on the branch before its
 * children are looked at, so most of them name just what they need beyond it.
 */
import type { MenuItem } from '../menuItem'

/**
 * Makes the event of the VELSIGN entry known to the type checker; it has no payload.
 */
declare module '@/ui/events' {
  interface AppEvents {
    medula: undefined
  }
}

/**
 * The status report has the condition 'false' and never shows. It is there as a fixed place that
 * other entries are put behind, so it must keep its label although users don't see it. VELSIGN has
 * both an event and children, and its condition is repeated on each child.
 */
export const health: MenuItem = {
  label: 'MENU.HEALTHCARE.HEALTHCARE',
  icon: 'fa-heart-pulse',
  module: 'healthcare',
  subItems: [
    // Others follow it.
    {
      label: 'MENU.HEALTHCARE.STATUS_REPORT',
      sref: 'company.medicalReport({companyId: export.company._id})',
      icon: 'fa-file-medical',
      visible: 'false',
    },
    {
      label: 'MENU.HEALTHCARE.EXAMINATION.EXAMINATION',
      icon: 'fa-stethoscope',
      module: 'healthcare',
      permission: 'MANDATORY_EXAMINATION_LIST',
    },
    {
      label: 'MENU.HEALTHCARE.APPOINTMENT.APPOINTMENTS',
      sref: 'company.appointment({companyId: export.company._id})',
      icon: 'fa-calendar-plus',
      module: 'appointment',
      permission: 'APPOINTMENT_LIST && EMPLOYEE_HEALTHRELATEDINFO_LIST',
    },
    {
      label: 'MENU.HEALTHCARE.TEST_ITEM.TEST_ITEM',
      icon: 'fa-vial',
      module: 'examinationtest',
      permission: 'EXAMINATION_TEST_ITEM_LIST',
    },
    {
      label: 'MENU.HEALTHCARE.VACCINATION.VACCINATION',
      id: 'menu-healthcare-vaccination',
      icon: 'fa-syringe',
      module: 'VACCINATION || IMMUNIZATION',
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
      visible: '!deviceDetectorService.isPhone',
      target: '_blank',
      subItems: [
        {
          label: 'MENU.HEALTHCARE.VELSIGN.VELSIGN_WINDOWS',
          sref: 'velsignlatestwin',
          icon: 'fab fa-windows',
          visible: '!deviceDetectorService.isPhone',
        },
        {
          label: 'MENU.HEALTHCARE.VELSIGN.VELSIGN_MACOS',
          sref: 'velsignlatestmac',
          icon: 'fab fa-apple',
          visible: '!deviceDetectorService.isPhone',
        },
      ],
    },
  ],
}
