import type { TulanRecord } from '@/core/records/types'
import { viewer } from '@/core/session/viewer'

type OpenForm = (defaults: Partial<TulanRecord>) => Promise<TulanRecord | undefined>

interface RecordForm {
  open: OpenForm
  /** Right ids, joined as in menu entries. */
  permission?: string
}

const forms = new Map<string, RecordForm>()

/**
 * Says how a new record of a type is made in a dialog, and by whom; the types are the names that pickers use
 * for it. The records of modules have their dialogs already.
 */
export function registerRecordDialog(
  types: string | readonly string[],
  open: OpenForm,
  permission?: string,
): void {
  for (const type of [types].flat()) forms.set(type, { open, permission })
}

export function canCreateRecord(type: string): boolean {
  const form = forms.get(type)
  return !!form && (!form.permission || !!viewer()?.hasPermissions(form.permission))
}

/** Opens the form of a new record; answers with the record as it was saved, or with nothing. */
export const openRecordDialog = async (
  type: string,
  defaults: Partial<TulanRecord> = {},
): Promise<TulanRecord | undefined> => forms.get(type)?.open(defaults)
