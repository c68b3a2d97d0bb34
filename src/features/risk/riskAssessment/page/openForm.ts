import { logViewEvent } from '@/core/http/eventLoggerService'
import { entityService } from '@/core/records/entityService'
import { get, NoRecord } from '@/core/records/requests'
import { allRevisionsOf } from '@/core/records/revisions'
import { loadFormTemplate, readTemplateNames } from '../formTemplates'
import type { FilledForm, FormTemplate, TemplateName } from '../tree/form'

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

export async function openFilledForm(formId?: string, templateId?: string): Promise<OpenedForm> {
  const templateNames = await readTemplateNames()
  const loaded = formId ? await get<FilledForm>(['form', formId], { cacheable: false }) : undefined
  // It would open as a new form.
  if (formId && !loaded) throw new NoRecord()
  const id = loaded?.templateRef?._id ?? templateId
  const [template, revisions] = await Promise.all([
    id ? loadFormTemplate(id) : undefined,
    loaded?.archived ? readRevisions(loaded) : undefined,
  ])
  if (loaded) void logViewEvent(loaded, 'FILLED_FORM')
  return { templateNames, template, loaded, revisions }
}
