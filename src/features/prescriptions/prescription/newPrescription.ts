import { page } from '@/core/page'
import { referenceService } from '@/core/records/referenceService'
import { get } from '@/core/records/requests'
import { attempt } from '@/ui/attempt'
import { clock } from '@/ui/clock'
import { newMedulaInfo, type Prescription, prescriptionClass } from './prescription'

/** For physicians without a speciality of their own: general practitioner. */
const usualBranch = '9999'

/** Completes a prescription that nobody has stored yet. */
export function beginPrescription(record: Prescription): Prescription {
  record._class = prescriptionClass
  record.creationDate ??= clock.now()
  record.items ??= []
  record.medulaInfo ??= newMedulaInfo(record.companyRef?.name)
  record.medulaInfo.goingToBeSent ??= true
  return record
}

/** Asks the server for the protocol number and the physician's speciality, unless they are there. */
export async function fillInPrescription(record: Prescription): Promise<void> {
  const branchId = page.user?.properties?.medulaBranchCode ?? usualBranch
  await Promise.all([
    attempt(async () => {
      if (record.identifier) return
      const number = await get<string | number>('prescription/generate-identifier-tasmolinde', {
        cacheable: false,
      })
      record.identifier ||= String(number)
    }),
    attempt(async () => {
      const { medulaInfo } = record
      if (medulaInfo && !medulaInfo.branchCode)
        medulaInfo.branchCode = await referenceService.getMedulaBranchCodeOf(String(branchId))
    }),
  ])
}
