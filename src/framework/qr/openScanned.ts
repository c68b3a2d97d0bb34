import { latest } from '@/core/latest'
import { entityService } from '@/core/records/entityService'
import { typeInfo } from '@/core/records/typeInfo'

const read = latest((code: string) => entityService.queryWithQr(code))

/** Opens the page of the record that bears the code scanned last. The request layer tells when there is none. */
export async function openScanned(code?: string): Promise<void> {
  if (!code) return
  const record = await read(code).catch(() => undefined)
  if (record) typeInfo.gotoEntityDetailPage(record)
}
