import { get, post } from '@/core/records/requests'
import type { FormTemplate, TemplateName } from './tree/form'

const formTemplates = new Map<string, FormTemplate>()

export const readTemplateNames = async (): Promise<TemplateName[]> =>
  (await post<TemplateName[] | null>('form-templates', { data: {} })) ?? []

/** Asks the server once for each template. */
export async function loadFormTemplate(id: string): Promise<FormTemplate> {
  const template =
    formTemplates.get(id) ?? (await get<FormTemplate>(['form-templates', id], { cacheable: false }))
  formTemplates.set(id, template)
  return template
}

/** After a template was made or changed. */
export const forgetFormTemplates = (): void => formTemplates.clear()
