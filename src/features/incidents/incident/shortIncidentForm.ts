import { openRecordDialog } from '@/framework/fields/picker/recordForms'
import { go } from '@/framework/router/router'
import { type Incident, incidentClass } from './incident'

/**
 * Makes an incident for a known person in a dialog that asks only what happened, where and to whom, and then
 * opens its page for the rest.
 *
 * @example await openShortIncidentForm({ companyRef, employeeRelationships }, { onSaved: linkToReport })
 */
export async function openShortIncidentForm(
  fields: Incident,
  { title, onSaved }: { title?: string; onSaved?(saved: Incident): unknown } = {},
): Promise<void> {
  const props = { embedded: true, preSelectedAffectedPerson: true }
  const saved = await openRecordDialog(incidentClass, fields, { title, props })
  if (!saved) return
  await onSaved?.(saved)
  await go('incident', { incidentId: saved._id, justSaved: 'true' })
}
