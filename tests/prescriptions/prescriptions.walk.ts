/*
 * Tells the page walk to open the prescription pages as a doctor, and takes the ids for one
 * address from the first prescription found.
 */
import { defineWalkHints, type Samples } from '../walk/hints.ts'

interface Prescription {
  _id: string
  employeeRef: { _id: string }
}

const accounts = ['doctor']

export default defineWalkHints({
  'employee.prescription': {
    accounts,
    params: async ({ first }: Samples) => {
      const found = await first<Prescription>('prescription')
      return { prescriptionId: found?._id, employeeId: found?.employeeRef._id }
    },
  },
  'employee.prescriptions': { accounts },
  ibys: { accounts },
})
