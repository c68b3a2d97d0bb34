/*
 * Lists shortcuts that start something new: a document, an examination or an appointment.
 * Examinations take the open employee and appointments the open company. What such entries have in
 * common is spread in from two fragments, so a change of module or right there reaches each entry
 * of that kind. The appointment entries lead to one and the same state and differ in the exam type
 * they pass.
 */
import type { MenuEntry } from './menuEntry'
import { companyPage } from './targets'

/**
 * A fragment without label or target, meant to be spread. It shares no key with the entries that
 * use it, so its place after their own keys overrides nothing.
 */
const newExamination: MenuEntry = {
  icon: 'fa-stethoscope',
  module: 'MANDATORY_EXAM',
  permission: 'MANDATORY_EXAMINATION_CREATE',
}
const newAppointment: MenuEntry = {
  icon: 'fa-calendar-plus',
  module: 'APPOINTMENT',
  permission: 'APPOINTMENT_CREATE',
}

/** Found by the header's search only. */
export const quickActions: MenuEntry[] = [
  {
    label: 'MENU.GENERAL.DOCUMENT.NEW_FACILITY_DOC',
    ...companyPage('company.resources'),
    action: 'NewDocument',
    icon: 'fa-file-circle-plus',
    permission: 'UI_GENERAL_CREATE',
  },
  {
    label: 'MENU.HEALTHCARE.EXAMINATION.NEW_ADMITTANCE',
    sref: 'employee.examination.mandatory.admittance',
    // The testId ends in "_id })" with a space, which employeePage would leave out, so the target
    // is spelled out here.
    params: ({ employee }) => ({ employeeId: employee?._id }),
    testId: 'menu-item-employee.examination.mandatory.admittance({employeeId: export.employee._id })',
    ...newExamination,
  },
  {
    label: 'MENU.HEALTHCARE.EXAMINATION.NEW_PERIODIC',
    sref: 'employee.examination.mandatory.periodic',
    params: ({ employee }) => ({ employeeId: employee?._id }),
    testId: 'menu-item-employee.examination.mandatory.periodic({employeeId: export.employee._id })',
    ...newExamination,
  },
  {
    label: 'MENU.HEALTHCARE.APPOINTMENT.NEW_ADMITTANCE',
    sref: 'company.appointment',
    // The type's name is passed as fixed text, not as a translation key, and is repeated with the
    // type id inside the testId. Change both places together. With no company open, companyId is
    // undefined but the exam type is still passed.
    params: ({ company }) => ({
      companyId: company?._id,
      examTypeId: 'AdmittanceExam',
      examTypeName: 'İşe Giriş Muayenesi',
    }),
    testId:
      "menu-item-company.appointment({companyId:export.company._id, examTypeId:'AdmittanceExam',examTypeName:'İşe Giriş Muayenesi'})",
    ...newAppointment,
  },
  {
    label: 'MENU.HEALTHCARE.APPOINTMENT.NEW_PERIODIC',
    sref: 'company.appointment',
    params: ({ company }) => ({
      companyId: company?._id,
      examTypeId: 'PeriodicExam',
      examTypeName: 'Periyodik Muayene',
    }),
    testId:
      "menu-item-company.appointment({companyId:export.company._id, examTypeId:'PeriodicExam',examTypeName:'Periyodik Muayene'})",
    ...newAppointment,
  },
  {
    label: 'EXAMINATION_POLICLINIC.NEW_APPOINTMENT',
    sref: 'company.appointment',
    params: ({ company }) => ({
      companyId: company?._id,
      examTypeId: 'AdHocExam',
      examTypeName: 'Poliklinik Muayene',
    }),
    testId:
      "menu-item-company.appointment({companyId:export.company._id, examTypeId:'AdHocExam',examTypeName:'Poliklinik Muayene'})",
    ...newAppointment,
  },
  {
    label: 'MENU.HEALTHCARE.APPOINTMENT.NEW_VACCIN',
    sref: 'company.appointment',
    params: ({ company }) => ({ companyId: company?._id, examTypeId: 'Vaccination', examTypeName: 'Aşı' }),
    testId:
      "menu-item-company.appointment({companyId:export.company._id, examTypeId:'Vaccination',examTypeName:'Aşı'})",
    ...newAppointment,
  },
]
