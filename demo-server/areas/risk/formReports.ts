/*
 * Reports how companies answered the rows of one sub-template. One route lists the sub-templates
 * that have filled forms, the other gives the details for a chosen one. The forms are sorted from
 * oldest to newest before they reach itemsOf, which lets later entries overwrite earlier ones;
 * that order is what makes the newest assessment count.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import { type ListReport, reportOf } from '../../records/reports.ts'
import type { StoredRecord } from '../../records/store.ts'
import { notFound } from '../../refusal.ts'
import type { Element } from './assessmentSamplesTemplate.ts'
import { subTemplateOf } from './filledForms.ts'
import { answerOf, childrenOf, type StoredRow, storedRows, templateRows } from './formAnswers.ts'
import { templateOf } from './formTemplates.ts'

const right = 'MODULE_CONSOLIDATEFORMS'

const subTemplatesOf = (records: Records, templateId: unknown) => {
  // The rest keeps the elements or children of the template, which childrenOf needs, while the
  // three named properties form the reference.
  const { _id, name, type, ...template } = templateOf(records, templateId)
  return { templateRef: { _id, name, type }, subTemplates: childrenOf(template) }
}

/** The rows of the sub-template; a blank one has none, so it is reported on by the hazards that were entered. */
function itemsOf(subTemplate: Element, forms: StoredRecord[]) {
  // The first child of a row is its hazard, by the order set in rowCodes.
  const own = templateRows(subTemplate).map(({ row, groupName }) => ({
    key: row.code,
    groupName,
    text: childrenOf(row)[0]?.value,
  }))
  // Without template rows, the hazard text itself is the key. Two companies that typed the same
  // text share one item, and a different spelling makes another.
  const keyOf = (row: StoredRow) => (own.length ? row.code : answerOf(row, 'dangers'))
  // Within one form, a later row with the same key replaces the earlier one.
  const filled = forms.map((form) => ({
    companyRefs: (form.companyRefs ?? []) as Reference[],
    rows: new Map(storedRows(form.data).map((stored) => [keyOf(stored.row), stored])),
  }))
  // Merges the rows of all forms into one entry per key. A repeated key keeps its first position
  // but takes the heading of its last occurrence.
  const entered = [...new Map(filled.flatMap(({ rows }) => [...rows]))].map(([key, { groupName }]) => ({
    key,
    groupName,
    text: key,
  }))

  return (own.length ? own : entered).map(({ key, groupName, text }) => {
    // A company with several forms ends up with its newest, even if that one lacks the row. If the
    // older form had it completed and the newer doesn't contain it, the company is listed under
    // UNDEFINED.
    const byCompany = new Map(
      filled.flatMap(({ companyRefs, rows }) =>
        companyRefs.map((companyRef) => [companyRef._id, { companyRef, row: rows.get(key)?.row }] as const),
      ),
    )
    const answers = [...byCompany.values()]
    const companiesWith = (fits: (row?: StoredRow) => unknown) =>
      answers.filter(({ row }) => fits(row)).map(({ companyRef }) => ({ companyRef }))
    const scores = answers.flatMap(({ companyRef: { _id, name = '' }, row }) => {
      // A missing row or answer becomes NaN, and a score of 0 is just as falsy, so none of them is
      // counted.
      const value = Number(row && answerOf(row, 'riskScore'))
      return value ? { name, value: { value }, query: { companyIds: [_id] } } : []
    })
    const name = 'LIST.GENERAL.RISK_VALUE'
    const report: ListReport = {
      statValues: [],
      aggregates: [{ name, comparable: false, value: [{ name, value: scores }] }],
    }
    // The risk value is the highest among the companies: scores of 40 and 120 give 120. Without
    // scores it stays undefined, because Math.max of nothing would be -Infinity. The three company
    // lists exclude one another and together cover every company in the answers.
    return {
      groupName,
      formElementDescription: text,
      templateRiskValue: scores.length ? Math.max(...scores.map(({ value }) => value.value)) : undefined,
      formElementReportItemCompanyInfos: {
        COMPLETE: companiesWith((row) => row?.completed),
        INCOMPLETE: companiesWith((row) => row && !row.completed),
        UNDEFINED: companiesWith((row) => !row),
      },
      report: scores.length ? report : undefined,
    }
  })
}

export default defineArea({
  routes(app) {
    app.get('/tulan/form/present-form-templates', (c) => {
      const { records } = c.var
      records.demand(right)
      const { templateRef, subTemplates } = subTemplatesOf(records, c.req.query('templateId'))
      // One id per form, repeats included, so counting equal ids below gives the number of forms.
      const used = records.query('form', { includedTemplateIds: [templateRef._id] }).map(subTemplateOf)
      const entries = subTemplates.map(({ code, name }) => ({
        templateRef,
        subTemplateId: code,
        subTemplateName: name,
        filledFormsCount: used.filter((id) => id === code).length,
      }))
      return c.json(entries.filter(({ filledFormsCount }) => filledFormsCount))
    })
    app.post('/tulan/form/report', async (c) => {
      const { records } = c.var
      records.demand(right)
      const query = await c.req.json<{ includedTemplateIds?: string[]; includedTemplateSubIds?: string[] }>()
      // Only the first template id and the first sub-template id are used for the lookup, although
      // the query carries lists.
      const { templateRef, subTemplates } = subTemplatesOf(records, query.includedTemplateIds?.[0])
      const subTemplate = subTemplates.find(({ code }) => code === query.includedTemplateSubIds?.[0])
      if (!subTemplate) throw notFound()
      // Of a company's assessments the newest counts.
      const forms = records
        .query('form', query)
        .toSorted((one, other) => Number(one.creationDate) - Number(other.creationDate))
      return c.json({
        templateRef,
        subtemplateName: subTemplate.name,
        report: reportOf(records, 'RISK_ASSESSMENT', forms, query),
        formItems: itemsOf(subTemplate, forms),
      })
    })
  },
})
