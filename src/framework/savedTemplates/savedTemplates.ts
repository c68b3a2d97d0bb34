import type { Component } from 'vue'
import { page } from '@/core/page'
import type { TulanRecord } from '@/core/records/types'
import { managingEntityService } from '@/core/tenants/managingEntityService'
import { openDialog } from '@/ui/dialogs/dialogs'
import { fold } from '@/ui/fold'
import type { Column } from '../table/columns'

/** One kind of the sets of entries that users keep under a name, as the form that they fill in declares it. */
export interface SavedTemplateKind<Template extends TulanRecord> {
  /** Tells its templates from the others in the common store. */
  templateClass: string
  /** The field of a saved template that says how the dialog was used. */
  choiceField: string
  /** What a new template holds beside its class and name. */
  newTemplate(): Partial<Template>
  /** Between the name and the buttons. */
  columns: Column<Template>[]
  /** Gets a copy as `template`, which it edits in place; name and tenant have fields already. */
  fields: Component
  /** What else the fields need. */
  fieldProps?: object
  /** Whoever sees a template may change it, unless given. */
  mayEdit?(template: Template): boolean
  mayDelete?(template: Template): boolean
  /** Fills in the form. False: the user changed their mind, and the dialog stays. */
  apply(template: Template): unknown
  /** A template that was just made is applied at once. */
  appliesNew?: boolean
}

/**
 * Offers the user's templates: to choose one, to make new ones, to change and delete them. Resolves once the
 * dialog is closed.
 *
 * @example await openSavedTemplates<AgendaTemplate>({ templateClass, choiceField, columns, fields, newTemplate, apply })
 */
export async function openSavedTemplates<Template extends TulanRecord>(
  kind: SavedTemplateKind<Template>,
): Promise<void> {
  const [{ default: dialog }, tenants] = await Promise.all([
    import('./SavedTemplatesDialog.vue'),
    managingEntityService.queryOnlyActiveManagingEntityNames(page.user!),
  ])
  await openDialog(dialog, { kind, tenants })
}

/** Whether any text or number in it contains what was typed; ids and classes, which nobody sees, don't count. */
export function mentions(value: unknown, typed: string): boolean {
  const wanted = fold(typed.trim())
  const isFound = (inner: unknown): boolean => {
    if (typeof inner === 'string' || typeof inner === 'number') return fold(String(inner)).includes(wanted)
    if (!inner || typeof inner !== 'object') return false
    return Object.entries(inner).some(([name, one]) => !name.startsWith('_') && isFound(one))
  }
  return !wanted || isFound(value)
}
