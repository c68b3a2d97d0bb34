import { post } from '@/core/records/requests'
import type { EntityQuery, EntityReference } from '@/core/records/types'
import type { ListReport } from '@/framework/charts/reportChart'
import type { Params, PendingValues } from '@/framework/router/stateDef'

/** A sub-template that has filled forms. */
export interface PresentTemplate {
  templateRef?: EntityReference
  subTemplateId?: string
  subTemplateName?: string
  filledFormsCount?: number
}

/** "UNDEFINED": the company's form lacks the row. */
export type Completion = 'COMPLETE' | 'INCOMPLETE' | 'UNDEFINED'

/** One row of the sub-template, across the companies. */
export interface FormItem {
  groupName?: string
  formElementDescription?: string
  templateRiskValue?: number | null
  formElementReportItemCompanyInfos?: Partial<Record<Completion, { companyRef: EntityReference }[]>>
  report?: ListReport
  /** The row carries no mark. */
  showDetail?: boolean
}

export interface ConsolidatedFormReport {
  templateRef?: EntityReference
  subtemplateName?: string
  report?: ListReport
  formItems?: FormItem[]
}

export const queryForms = ({ templateId, subTemplateId }: Params, drillDownQuery?: EntityQuery) =>
  post<ConsolidatedFormReport>('form/report', {
    data: { includedTemplateIds: [templateId], includedTemplateSubIds: [subTemplateId], ...drillDownQuery },
  })

export const loadReport = ({ params }: PendingValues) => queryForms(params)

export const companiesOf = (item: FormItem, completion: Completion): EntityReference[] =>
  item.formElementReportItemCompanyInfos?.[completion]?.map(({ companyRef }) => companyRef) ?? []

/** What is still open about a row, which may be both; "COMPLETE" when nothing is. */
export function marksOf(item: FormItem): Completion[] {
  if (item.showDetail) return []
  const open = (['UNDEFINED', 'INCOMPLETE'] as const).filter((one) => companiesOf(item, one).length)
  return open.length ? open : ['COMPLETE']
}

/** The row in another answer of the report. Rows have no ids, and several may have the same texts. */
export function sameItem(
  item: FormItem | undefined,
  before: readonly FormItem[] = [],
  now: readonly FormItem[] = [],
): FormItem | undefined {
  const alike = (items: readonly FormItem[]) =>
    items.filter(
      ({ groupName, formElementDescription }) =>
        groupName === item?.groupName && formElementDescription === item?.formElementDescription,
    )
  return item && alike(now)[alike(before).indexOf(item)]
}

export const completions = {
  COMPLETE: { label: 'LIST.GENERAL.COMPLETED', tone: 'success' },
  INCOMPLETE: { label: 'LIST.GENERAL.INCOMPLETE', tone: 'warning' },
  UNDEFINED: { label: 'LIST.GENERAL.MISSING', tone: 'error' },
} as const
