// @vitest-environment node
import { expect, test } from 'vitest'
import type { StoredRecord } from '../../records/store.ts'
import { companyId } from '../../seed/companies.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

// The start times decide, not the order of saving: the later examination starts at 20e11 and the
// earlier at 19e11, so the date follows the later one, 21e11 and then 22e11, while the earlier
// one's 23e11 changes nothing.
test('an employee is due as the last examination says, also once that is corrected', async () => {
  const { store } = server.get()
  const doctor = await server.signIn('doctor')
  const { _id, name, companyRef } = store
    .all('employee')
    .find((one) => (one.companyRef as StoredRecord)._id === companyId('metal'))!
  // Sends one examination by post or put and reads the employee from the store only afterwards,
  // since a save may replace that record. The given fields come last and win over the common ones.
  const dueAfter = async (send: typeof doctor.post, fields: object) => {
    const { data } = await send('tulan/examination', {
      _class: 'com.halvestor.tulan.model.health.examination.PeriodicExamination',
      employeeRef: { _id, name, type: 'EMPLOYEE' },
      companyRef,
      ...fields,
    })
    return [data, store.get('employee', _id)!.nextMandatoryExaminationDate] as const
  }
  const [later, due] = await dueAfter(doctor.post, { startTime: 20e11, nextMandatoryExaminationDate: 21e11 })
  const [earlier] = await dueAfter(doctor.post, { startTime: 19e11, nextMandatoryExaminationDate: 20e11 })
  const [, corrected] = await dueAfter(doctor.put, { ...Object(later), nextMandatoryExaminationDate: 22e11 })
  const [, last] = await dueAfter(doctor.put, { ...Object(earlier), nextMandatoryExaminationDate: 23e11 })
  expect([due, corrected, last]).toEqual([21e11, 22e11, 22e11])
})
