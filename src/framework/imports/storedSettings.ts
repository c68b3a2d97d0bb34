import { page } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { post, put } from '@/core/records/requests'
import type { TulanRecord } from '@/core/records/types'
import type { Places } from './placeColumns'

const address = 'excel-upload-config'

interface SentSettings {
  fields: { fieldName: string; index: number }[]
  [setting: string]: unknown
}

interface UploadConfig extends TulanRecord, SentSettings {
  excelUploadConfigType?: string
}

export interface StoredSettings {
  record: UploadConfig
  places: Places
}

/** With what the user has imported the same kind before. */
export async function storedSettings(kind: string): Promise<StoredSettings | undefined> {
  const query = { excelUploadConfigType: kind, createdByActorIds: page.user ? [page.user._id] : [] }
  const found = await entityService.queryList<UploadConfig>(address, query, { showError: false })
  const record = found.findLast(({ excelUploadConfigType }) => excelUploadConfigType === kind)
  if (!record) return undefined
  return {
    record,
    places: Object.fromEntries(record.fields.map(({ fieldName, index }) => [fieldName, index])),
  }
}

/** Whoever can't be helped with them next time has imported all the same. */
export async function rememberSettings(
  kind: string,
  last: StoredSettings | undefined,
  settings: SentSettings,
): Promise<void> {
  const data = { ...last?.record, ...settings, excelUploadConfigType: kind }
  await (last ? put : post)(address, { data, showError: false }).catch(() => {})
}
