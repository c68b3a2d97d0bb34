import type { TypeInfoTable } from '../typeInfoEntry'

export const health: TypeInfoTable = {
  valueMap: {
    MEDICAL_DIAGNOSIS: {
      icon: 'fa-stethoscope',
      clazz: 'text-primary',
      name: 'MEDICAL_DIAGNOSIS',
    },
    'com.halvestor.tulan.model.health.examination.AdmittanceExamination': {
      href: 'examination-proxy-state',
      icon: 'fa-stethoscope',
      clazz: 'text-primary',
      name: 'FORMS.ADMISSION_REGISTER.CLASS_NAME.ADMITTANCEEXAMINATION',
    },
    'com.halvestor.tulan.model.health.examination.PeriodicExamination': {
      href: 'examination-proxy-state',
      icon: 'fa-stethoscope',
      clazz: 'text-primary',
      name: 'FORMS.ADMISSION_REGISTER.CLASS_NAME.PERIODICEXAMINATION',
    },
    'com.halvestor.tulan.model.health.examination.AbstractExamination': {
      href: 'examination-proxy-state',
      icon: 'fa-tablets',
      clazz: 'text-primary',
      name: 'BREADCRUMB.EXAM',
    },
    'com.halvestor.tulan.model.health.examination.Drug': {
      icon: 'fa-archive',
      clazz: 'text-primary',
      name: 'DRUG.NAME',
    },
    '.AdmittanceExamination': {
      href: 'examination-proxy-state',
      icon: 'fa-stethoscope',
      clazz: 'text-primary',
    },
    '.PeriodicExamination': {
      href: 'examination-proxy-state',
      icon: 'fa-stethoscope',
      clazz: 'text-primary',
    },
    'com.halvestor.tulan.model.health.Appointment': {
      icon: 'fa-calendar-plus',
      clazz: 'text-primary',
      name: 'company-appointment.APPOINTMENT',
    },
  },
  keyMap: {
    'com.halvestor.tulan.model.health.MedicalDiagnosis': 'MEDICAL_DIAGNOSIS',
  },
}
