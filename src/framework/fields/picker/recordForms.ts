import type { TulanRecord } from '@/core/records/types'

type OpenForm = (defaults: Partial<TulanRecord>) => Promise<TulanRecord | undefined>

const forms = new Map<string, OpenForm>()

/** Says how a new record of a type is made in a dialog; the types are the names that pickers use for it. */
export function registerRecordDialog(types: string | readonly string[], open: OpenForm): void {
  for (const type of [types].flat()) forms.set(type, open)
}

export const canCreateRecord = (type: string): boolean => forms.has(type)

/** Opens the form of a new record; answers with the record as it was saved, or with nothing. */
export const openRecordDialog = async (
  type: string,
  defaults: Partial<TulanRecord> = {},
): Promise<TulanRecord | undefined> => forms.get(type)?.(defaults)
