/*
 * Defines ready-made menu entries that start something new: a document, an examination or an
 * appointment. Entries of one kind spread a shared constant for icon, module and permission, so
 * that they differ only in label and target. The targets are plain strings that read ids from
 * `export.company` or `export.employee`, so the compiler does not check the expressions inside
 * them.
 */
import type { MenuItem } from '../menuItem'

/**
 * Merges into the interface that '@/ui/events' declares. This works as an augmentation only while
 * the file has a top-level import or export.
 */
declare module '@/ui/events' {
  interface AppEvents {
    /**
     * `undefined` means that the event carries no data.
     */
    NewDocument: undefined
  }
}

const newExamination = {
  icon: 'fa-stethoscope',
  module: 'MANDATORY_EXAM',
  permission: 'MANDATORY_EXAMINATION_CREATE',
}
/**
 * Four entries share this; the `examTypeId` in their target tells them apart.
 */
const newAppointment = { icon: 'fa-calendar-plus', module: 'appointment', permission: 'APPOINTMENT_CREATE' }

/** Found by the header's search only. */
export const quickActions: MenuItem[] = [
  {
    label: 'MENU.GENERAL.DOCUMENT.NEW_FACILITY_DOC',
    sref: 'company.resources({companyId: export.company._id})',
    action: 'NewDocument',
    icon: 'fa-file-circle-plus',
    permission: 'UI_GENERAL_CREATE',
  },
  {
    label: 'MENU.HEALTHCARE.EXAMINATION.NEW_ADMITTANCE',
    sref: 'employee.examination.mandatory.admittance({employeeId: export.employee._id })',
    ...newExamination,
  },
  {
    label: 'MENU.HEALTHCARE.EXAMINATION.NEW_PERIODIC',
    sref: 'employee.examination.mandatory.periodic({employeeId: export.employee._id })',
    ...newExamination,
  },
  {
    label: 'MENU.HEALTHCARE.APPOINTMENT.NEW_ADMITTANCE',
    sref: "company.appointment({companyId:export.company._id, examTypeId:'AdmittanceExam',examTypeName:'İşe Giriş Muayenesi'})",
    ...newAppointment,
  },
  {
    label: 'MENU.HEALTHCARE.APPOINTMENT.NEW_PERIODIC',
    sref: "company.appointment({companyId:export.company._id, examTypeId:'PeriodicExam',examTypeName:'Periyodik Muayene'})",
    ...newAppointment,
  },
  {
    label: 'EXAMINATION_POLICLINIC.NEW_APPOINTMENT',
    sref: "company.appointment({companyId:export.company._id, examTypeId:'AdHocExam',examTypeName:'Poliklinik Muayene'})",
    ...newAppointment,
  },
  {
    label: 'MENU.HEALTHCARE.APPOINTMENT.NEW_VACCIN',
    sref: "company.appointment({companyId:export.company._id, examTypeId:'Vaccination',examTypeName:'Aşı'})",
    ...newAppointment,
  },
]
