import { offline } from '@/core/http/hooks'
import { latest } from '@/core/latest'
import { entityService } from '@/core/records/entityService'
import { typeInfo } from '@/core/records/typeInfo'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'

const read = latest((code: string) => entityService.queryWithQr(code))

/** Opens the page of the record that bears the code scanned last. The request layer tells when there is none. */
export async function openScanned(code?: string): Promise<void> {
  if (!code) return
  const record = await read(code).catch(() => {
    if (offline.isOffline()) myalert('pop-warning', t('OFFLINE.NEEDS_CONNECTION'))
  })
  if (record) typeInfo.gotoEntityDetailPage(record)
}
