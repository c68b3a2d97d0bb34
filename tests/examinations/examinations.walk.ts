/*
 * Gives the walk the parameters of the examination pages: each of the three kinds takes the first
 * stored examination of its class, and the proxy route names the page it leads to.
 */
import { defineWalkHints, type Samples } from '../walk/hints.ts'

interface Examination {
  _id: string
  employeeRef: { _id: string }
}

const ofKind = (className: string) => ({
  accounts: ['doctor'],
  params: async ({ first }: Samples) => {
    const found = await first<Examination>('examination', { classes: [className] })
    // Without a match both ids are undefined.
    return { examinationId: found?._id, employeeId: found?.employeeRef._id }
  },
})

export default defineWalkHints({
  'employee.examination.policlinic': ofKind('AdHocExamination'),
  'employee.examination.mandatory.periodic': ofKind('PeriodicExamination'),
  'employee.examination.mandatory.admittance': ofKind('AdmittanceExamination'),
  'examination-proxy-state': { leadsTo: 'employee.examination.mandatory.periodic' },
})
