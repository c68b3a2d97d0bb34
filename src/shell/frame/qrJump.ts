import { entityService } from '@/core/records/entityService'
import { typeInfo } from '@/core/records/typeInfo'

/** Opens the page of the record that bears the code. The request layer tells when there is none. */
export async function openScanned(code?: string): Promise<void> {
  if (!code) return
  const record = await entityService.queryWithQr(code).catch(() => undefined)
  if (record) typeInfo.gotoEntityDetailPage(record)
}
