/*
 * Supplies the column layouts for printed risk assessments. Two standard templates, one per
 * language, are generated on demand and joined with the stored ones the user may see. The query
 * route lists the result, and printColumns picks one layout from it. The make-default route sets
 * the mark that printColumns looks for first.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { namedRecordId } from '../../records/recordIds.ts'
import { type Records, typeOf } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { notFound } from '../../refusal.ts'
import { at } from '../../seed/random.ts'
import { fieldOf } from './assessmentSamplesTemplate.ts'

const path = 'risk-assessment-print-template'

export interface PrintColumn {
  field: string
  name: string
  rotate?: boolean
  width: number
  order: number
}

export interface PrintTemplate extends StoredRecord {
  orderedRiskEvaluationFields?: PrintColumn[]
  defaultityBehaviour?: string
  languageId?: string
}

export type PrintScope = 'FilledForm' | 'RiskManagement'

const textWidths = { dangers: 20, risks: 14, currentSituation: 16, precautions: 22, affecteds: 11 }

/**
 * Order is counted from 1 in the order of the keys. Columns narrower than 6 get a rotated heading:
 * a risk score of width 5 is turned, the people affected at 11 are not. Every key must be a field
 * that fieldOf knows.
 */
function columnsOf(widths: Record<string, number>, language: string): PrintColumn[] {
  return Object.entries(widths).map(([field, width], index) => ({
    field,
    name: fieldOf(field, language).name!,
    rotate: width < 6,
    width,
    order: index + 1,
  }))
}

/** `method` is an id or the class of a scoring. */
function standardTemplates(scope: PrintScope, method = ''): PrintTemplate[] {
  // Matches FINE_KINNEY as well as FineKinney within a longer id or class name. For any other
  // method the undefined spreads to nothing and the column is absent.
  const frequency = /fine_?kinney/i.test(method) ? { frequency: 4 } : undefined
  const scores = { probability: 4, ...frequency, severity: 4, riskScore: 5 }
  // The widths don't add up to a fixed total: they come to 117, or 121 with the frequency column.
  const widths = { ...textWidths, ...scores, preventive: 16, riskScoreOnActionTaken: 5 }
  // The id is derived from the language alone, so a standard template is named alike whatever the
  // scope or method, though its columns differ.
  return Object.entries({ tr: 'Standart rapor', en: 'Standard report' }).map(([language, name]) => ({
    _id: namedRecordId(`print template ${language}`),
    _class: typeOf(path).className,
    name,
    languageId: language.toUpperCase(),
    defaultityBehaviour: 'GENERIC_DEFAULT',
    publicConfig: true,
    templateRiskDataScope: scope,
    orderedRiskEvaluationFields: columnsOf(widths, language),
  }))
}

function templatesFor(records: Records, scope: PrintScope, method?: string): PrintTemplate[] {
  // Someone else's template is offered if it is public or marked as default; one's own is always
  // offered.
  const isOffered = ({ publicConfig, defaultityBehaviour, createdByRef }: PrintTemplate) =>
    publicConfig || defaultityBehaviour === 'DEFAULT' || (createdByRef as Reference)._id === records.user._id
  const own = records.all<PrintTemplate>(path).filter((one) => one.templateRiskDataScope === scope)
  return [...standardTemplates(scope, method), ...own.filter(isOffered)]
}

/** The columns of the template with this id, or of the default one. */
export function printColumns(
  records: Records,
  scope: PrintScope,
  method?: string,
  id?: string,
): PrintColumn[] {
  // Goes through the same selection as the list, so the id of a template that is not offered to
  // the user is not found here either.
  const all = templatesFor(records, scope, method)
  const language = records.user.languageId.toUpperCase() === 'TR' ? 'TR' : 'EN'
  // An explicit id has no fallback. Without one, a template marked DEFAULT wins, then the first in
  // the user's language. The standard ones come first in the list and exist for both TR and EN, so
  // this search can't come up empty.
  const template = id
    ? all.find(({ _id }) => _id === id)
    : (all.find((one) => one.defaultityBehaviour === 'DEFAULT') ??
      all.find((one) => one.languageId === language))
  if (!template) throw notFound()
  // Sorts a copy by the stored order; a template without columns gives an empty list.
  return (template.orderedRiskEvaluationFields ?? []).toSorted((one, other) => one.order - other.order)
}

/**
 * Object() keeps a form without properties from throwing; the method is then undefined.
 */
export const methodOfForm = (form: StoredRecord): string | undefined => Object(form.properties).method

export default defineArea({
  routes(app, { store }) {
    app.post(`/tulan/${path}/query`, async (c) => {
      const { records } = c.var
      records.demand(typeOf(path).rights.list)
      const query = await c.req.json<Record<string, string | undefined>>()
      const formId = query.reconstructTemplateBasedOnFormId
      // The method of an existing form takes precedence over a class sent along.
      const method = formId ? methodOfForm(records.get('form', formId)) : query.riskScoringMethodClass
      return c.json({ list: templatesFor(records, query.templateRiskDataScope as PrintScope, method) })
    })
    app.post(`/tulan/${path}/:id/make-default`, (c) => {
      const { records } = c.var
      records.demand('RISK_ASSESSMENT_PRINT_TEMPLATE_MANAGEMENT')
      const chosen = records.get(path, c.req.param('id'))
      // Sets every template of the same owner and scope, so exactly one of them is DEFAULT
      // afterwards. Templates of other owners keep their mark.
      for (const other of records.all(path))
        if (other.ownerId === chosen.ownerId && other.templateRiskDataScope === chosen.templateRiskDataScope)
          store.put(path, { ...other, defaultityBehaviour: other._id === chosen._id ? 'DEFAULT' : 'REGULAR' })
      // Read again, because `chosen` was fetched before the loop and may still carry the old mark.
      return c.json(records.get(path, chosen._id))
    })
  },
  seeds: {
    printTemplates: {
      fill({ samples, sites: [site] }) {
        // One public sample per scope, as templatesFor never shows a template outside its own
        // scope.
        for (const templateRiskDataScope of ['FilledForm', 'RiskManagement'])
          samples.add(path, site, {
            name: 'Pano özeti',
            creationDate: at(90, 11),
            defaultityBehaviour: 'REGULAR',
            publicConfig: true,
            templateRiskDataScope,
            orderedRiskEvaluationFields: columnsOf({ dangers: 40, riskScore: 5, precautions: 55 }, 'tr'),
          })
      },
    },
  },
})
