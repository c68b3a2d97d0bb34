import type { RightCondition } from '@/catalog'
import { RestFailure } from '@/core/http/myrest'
import type { TulanRecord } from '@/core/records/types'
import { viewer } from '@/core/session/viewer'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'

export interface RecordDialogOptions {
  /** Overrides the name of the record type. */
  title?: string
  /** For the record screen; they override the props that its page would give it. */
  props?: Record<string, unknown>
  /** From `useNavigation`, where the user may have gone on by the time that all of it is loaded. */
  isLeft?(): boolean
}

export interface StoredRecordDialogOptions extends RecordDialogOptions {
  /** Opens the form at once, if the user may edit the record. */
  beingEdited?: boolean
  onDeleted?(): void
}

type Saved = Promise<TulanRecord | undefined>
type OpenForm = (defaults: Partial<TulanRecord>, options: RecordDialogOptions) => Saved
type OpenStored = (id: string, options: StoredRecordDialogOptions) => Saved

export interface RecordForm {
  open: OpenForm
  /** Right ids, joined as in menu entries. */
  permission?: RightCondition
}

const forms = new Map<string, RecordForm>()

/**
 * Says how a new record of a type is made in a dialog, and by whom; the types are the names that pickers use
 * for it. The records of modules have their dialogs already.
 */
export function registerRecordDialog(
  types: string | readonly string[],
  open: OpenForm,
  permission?: RightCondition,
): void {
  for (const type of [types].flat()) forms.set(type, { open, permission })
}

export function canCreateRecord(type: string): boolean {
  const form = forms.get(type)
  return !!form && (!form.permission || !!viewer()?.hasPermissions(form.permission))
}

const storedForms = new Map<string, OpenStored>()

export const registerStoredRecordDialog = (type: string, open: OpenStored): void =>
  void storedForms.set(type, open)

/** A dialog that can't be opened says so, and ends like one that the user closed. */
async function reportFailure(type: string, open: () => Saved | undefined): Saved {
  try {
    return await (open() ?? Promise.reject(new Error(`No dialog is declared for "${type}"`)))
  } catch (failure) {
    if (!(failure instanceof RestFailure)) myalert('pop-error', t('RECORD.DIALOG_NOT_OPENED'))
    if (!Object(failure)._ignorable) console.error(failure)
    return undefined
  }
}

/**
 * Opens the form of a new record in a dialog and resolves with the saved record, or with nothing. The company
 * and the parent come from the references in `defaults`, or else from the page behind the dialog.
 *
 * @example
 * const referral = await openRecordDialog(referralClass, { employeeRef }, { props: { examination } })
 */
export const openRecordDialog = (
  type: string,
  defaults: Partial<TulanRecord> | Record<string, unknown> = {},
  options: RecordDialogOptions = {},
): Saved => reportFailure(type, () => forms.get(type)?.open(defaults, options))

/**
 * Shows a stored record in a dialog and resolves with it if the user saved a change, or else with nothing.
 *
 * @example
 * if (await openStoredRecordDialog(zoneClass, zone._id, { beingEdited: true })) await reload()
 */
export const openStoredRecordDialog = (
  type: string,
  id: string,
  options: StoredRecordDialogOptions = {},
): Saved => reportFailure(type, () => storedForms.get(type)?.(id, options))
