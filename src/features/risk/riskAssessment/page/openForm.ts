import { logViewEvent } from '@/core/http/eventLoggerService'
import { entityService } from '@/core/records/entityService'
import { get, NoRecord } from '@/core/records/requests'
import { allRevisionsOf } from '@/core/records/revisions'
import { loadFormTemplate, readTemplateNames } from '../formTemplates'
import type { FilledForm, FormTemplate, TemplateName } from '../tree/form'
import { unlessGone } from '../tree/rowActions'

/** What the page can't do without. */
export interface OpenedForm {
  templateNames: TemplateName[]
  /** None while the user still has to choose one. */
  template?: FormTemplate
  /** None for a new form. */
  loaded?: FilledForm
  /** Of an archived form, where they tell whether it was replaced. */
  revisions?: FilledForm[]
}

export const readRevisions = (form: FilledForm): Promise<FilledForm[]> =>
  entityService.queryList('form', allRevisionsOf(form))

async function readForm(formId: string): Promise<FilledForm> {
  const form = await get<FilledForm | null>(['form', formId], { cacheable: false })
  // It would open as a new form.
  if (!form) throw new NoRecord()
  return form
}

/** With `replacesDeleted`, a new form opens in place of one that was deleted. */
export async function openFilledForm(
  formId?: string,
  templateId?: string,
  { replacesDeleted = false } = {},
): Promise<OpenedForm> {
  const templateNames = await readTemplateNames()
  const reading = formId ? readForm(formId) : undefined
  const loaded = await (replacesDeleted ? reading?.catch(unlessGone) : reading)
  const id = loaded?.templateRef?._id ?? templateId
  const [template, revisions] = await Promise.all([
    id ? loadFormTemplate(id) : undefined,
    loaded?.archived ? readRevisions(loaded) : undefined,
  ])
  if (loaded) void logViewEvent(loaded, 'FILLED_FORM')
  return { templateNames, template, loaded, revisions }
}
