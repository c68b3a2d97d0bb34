import { page } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { otherwise, post, put } from '@/core/records/requests'
import type { TulanRecord } from '@/core/records/types'
import type { Places } from './placeColumns'

const address = 'excel-upload-config'

interface SentSettings {
  fields: { fieldName: string; index: number }[]
  /** Of the sheet that was imported. */
  headings?: string[]
  [setting: string]: unknown
}

interface UploadConfig extends TulanRecord, SentSettings {
  excelUploadConfigType?: string
}

export interface StoredSettings {
  record: UploadConfig
  places: Places
  headings?: string[]
}

const withPlaces = (record: UploadConfig): StoredSettings => ({
  record,
  headings: record.headings,
  places: Object.fromEntries(record.fields.map(({ fieldName, index }) => [fieldName, index])),
})

/** With what the user has imported the same kind before; without it the columns are matched anew. */
export async function storedSettings(kind: string): Promise<StoredSettings | undefined> {
  const query = { excelUploadConfigType: kind, createdByActorIds: page.user ? [page.user._id] : [] }
  const found = await entityService
    .queryList<UploadConfig>(address, query, { showError: false })
    .catch(otherwise([]))
  const record = found.findLast(({ excelUploadConfigType }) => excelUploadConfigType === kind)
  return record && withPlaces(record)
}

/** Whoever can't be helped with them next time has imported all the same. */
export async function rememberSettings(
  kind: string,
  last: StoredSettings | undefined,
  settings: SentSettings,
): Promise<StoredSettings | undefined> {
  const data = { ...last?.record, ...settings, excelUploadConfigType: kind }
  const save = last ? put<UploadConfig> : post<UploadConfig>
  return save(address, { data, showError: false }).then(withPlaces, () => last)
}
