/*
 * Brings together the states and guards of examinations, the renderer that links to a health
 * record, and the employee page's section for a new one. The renderer finds name and address in
 * `kinds` by the last part of the record's class.
 */
import { defineModule, section } from '@/framework/declaration/defineModule'
import { createLink, emptyCell } from '@/framework/renderers/markup'
import type { RendererKind } from '@/framework/renderers/rendererService'
import type { HealthRecord } from '../healthRecord/healthRecord'
import { examinationGuards, examinationStates } from './examinationStates'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    EXAMINATION: true
  }
}

/**
 * Takes the page first and the ids later: "periodic" with id "e1" and employee "p7" gives
 * employee, p7, examination, e1, periodic.
 */
const ofEmployee = (page: string) => (id: string, employeeId: string) => [
  'employee',
  employeeId,
  'examination',
  id,
  page,
]

/** By the last part of the class: what such a record is called, and where its page is. */
const kinds: Record<string, { name: string; address: (id: string, employeeId: string) => string[] }> = {
  AdHocExamination: { name: 'Poliklinik Muayenesi', address: ofEmployee('policlinic') },
  PeriodicExamination: { name: 'Periyodik Muayene', address: ofEmployee('periodic') },
  AdmittanceExamination: { name: 'İşe Giriş Muayenesi', address: ofEmployee('admittance') },
  ReturnToWorkAssessment: { name: 'İşe Dönüş Muayenesi', address: (id) => ['returntowork-assessment', id] },
}

/** A health record, or the id of the one that the row is. */
const examinationLink: RendererKind<HealthRecord | string | undefined, HealthRecord> = (value, type, row) => {
  if (!value) return emptyCell(type)
  // With a bare id, the row supplies the class and the employee, and the value takes the place of
  // the row's `_id`.
  const record = typeof value === 'string' ? { ...row, _id: value } : value
  const { name, address } = kinds[record._class?.split('.').at(-1) ?? ''] ?? { name: 'Bilinmeyen' }
  // Uses other than display need the plain name. A class that isn't in `kinds` has no address, so
  // it stays text even on display.
  if (type !== 'display' || !address) return name
  return createLink({ name, address: address(record._id!, record.employeeRef?._id ?? '') })
}

export default defineModule({
  states: examinationStates,
  guards: examinationGuards,
  renderers: { EXAMINATION: examinationLink },
  sections: [
    section('employee.sections', () => import('./NewHealthRecord.vue'), {
      order: -10,
      permission: { anyOf: ['MANDATORY_EXAMINATION_CREATE', 'EXAMINATION_POLICLINIC_CREATE'] },
    }),
  ],
})
