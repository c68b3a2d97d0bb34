/*
 * Tells the walk which account opens the health record pages and which ids complete their
 * addresses, taken from the first record found.
 */
import { defineWalkHints, type Samples } from '../walk/hints.ts'

interface EmployeeRecord {
  _id: string
  employeeRef: { _id: string }
}

const accounts = ['doctor']

const ofEmployee = (address: string, idParam: string) => ({
  accounts,
  // Without a record both ids are undefined, and nothing is thrown.
  params: async ({ first }: Samples) => {
    const found = await first<EmployeeRecord>(address)
    return { [idParam]: found?._id, employeeId: found?.employeeRef._id }
  },
})
/**
 * For addresses that hold the record's id alone; leadsTo names the matching key built with
 * ofEmployee.
 */
const byIdAlone = (address: string, leadsTo: string) => ({
  accounts,
  leadsTo,
  params: async ({ first }: Samples) => ({ recordId: (await first(address))?._id }),
})

export default defineWalkHints({
  'employee.psychotechnic-examination': ofEmployee('psychological-exam', 'examinationId'),
  'psychotechnic-examination': byIdAlone('psychological-exam', 'employee.psychotechnic-examination'),
  'employee.occupational-disease': ofEmployee('occupational-disease', 'occupationalDiseaseId'),
  'occupational-disease': byIdAlone('occupational-disease', 'employee.occupational-disease'),
  'employee.vaccination': ofEmployee('vaccination', 'vaccinationId'),
  vaccination: byIdAlone('vaccination', 'employee.vaccination'),
})
