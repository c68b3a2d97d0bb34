import { post } from '@/core/records/requests'
import { createReference } from '@/core/records/references'
import type { TulanRecord } from '@/core/records/types'
import { openDialog } from '@/ui/dialogs/dialogs'
import IdTokenDialog from './IdTokenDialog.vue'

interface IdToken {
  url: string
  expires?: number
}

/** Makes a link that shows a record to whoever has it, and offers it as a QR code and to be copied. */
export async function shareWithIdToken(tokenType: string, entity: TulanRecord): Promise<void> {
  const data = { type: tokenType, entityRef: createReference(entity) }
  const token = await post<IdToken>('content-token', { data })
  await openDialog(IdTokenDialog, { token, name: entity.name })
}
