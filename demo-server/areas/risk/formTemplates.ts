/*
 * Lists, creates and deletes form templates, and offers the lookup by id that other files use. The
 * predefined template is generated anew for each request in the user's language and put ahead of
 * the stored ones. New templates come from a filled form or from a spreadsheet of questions.
 * Deletion works on stored templates only, one sub-template at a time.
 */
import { isEmptyCell } from '../../../src/framework/imports/workbook/cells.ts'
import { defineArea } from '../../areas.ts'
import { companyIdsOf } from '../../records/query.ts'
import { newRecordId } from '../../records/recordIds.ts'
import { type Records, referenceTo } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { cellError, Fault, uploadedSheet } from '../general/imports.ts'
import { allFields, assessmentTemplate, type Element, kestraFields } from './assessmentSamplesTemplate.ts'
import { childrenOf, elementsOf } from './formAnswers.ts'

type Template = StoredRecord & Element
const path = 'form-templates'

/**
 * Lower case, because the template code compares the language with 'tr'.
 */
const languageOf = ({ user }: Records) => user.languageId.toLowerCase()
const templatesOf = (records: Records): Template[] => [
  assessmentTemplate(languageOf(records)),
  ...records.all<Template>(path),
]

/**
 * Throws instead of returning undefined, so callers can use it as a check. A missing id is treated
 * like an unknown one.
 */
export function templateOf(records: Records, id: unknown): Template {
  const template = templatesOf(records).find(({ _id }) => _id === id)
  if (!template) throw notFound()
  return template
}

/**
 * The given fields are spread last and would replace the generated id or owner if they contained
 * them.
 */
const newTemplate = ({ user }: Records, fields: Element): Template => ({
  _id: newRecordId(),
  ownerId: user.ownerIds[0],
  createdByRef: referenceTo(user),
  creationDate: Date.now(),
  ...fields,
})

/** Finds the heading of this name, or adds it. */
function headerIn(parent: Element, name: string): Element {
  const known = parent.children!.find((child) => child._class === '.NamedFormElement' && child.name === name)
  if (known) return known
  const header = { _class: '.NamedFormElement', code: newRecordId(), name, children: [] }
  parent.children!.push(header)
  return header
}

export default defineArea({
  routes(app, { store }) {
    app.get('/tulan/form/fields/all', (c) => c.json(allFields(languageOf(c.var.records))))
    app.get('/tulan/form/fields/method/KESTRA', (c) => c.json(kestraFields(languageOf(c.var.records))))

    app.post('/tulan/form-templates', async (c) => {
      const { formTemplateType, basedOn, includeData } = await c.req.json<Record<string, unknown>>()
      // A filter that was not sent lets everything pass. The type of the predefined template has
      // no suffix, so asking for any formTemplateType leaves it out.
      const found = templatesOf(c.var.records).filter(
        (one) =>
          (!formTemplateType || one.type === `FORM_TEMPLATE_${formTemplateType}`) &&
          (!basedOn || one.basedOn === basedOn),
      )
      return c.json(
        includeData ? found : found.map((one) => ({ _id: one._id, name: one.name, basedOn: one.basedOn })),
      )
    })
    app.get('/tulan/form-templates/:id', (c) => c.json(templateOf(c.var.records, c.req.param('id'))))

    app.post('/tulan/form-templates/import-from-filled', async (c) => {
      const { records } = c.var
      records.demand('UI_RISKASSESSMENT_SAVE_AS_TEMPLATE')
      const { filledForm, basedOnTemplate, templateName } = await c.req.json<{
        filledForm?: { data?: unknown; baseElementOverride?: Element }
        basedOnTemplate?: string
        templateName?: string
      }>()
      // A name of nothing but spaces is refused as well.
      if (!filledForm || !templateName?.trim()) throw new Refusal(400, 'MALFORMED_REQUEST')
      const base = templateOf(records, basedOnTemplate)
      // The form's own row model goes first, since its answers were given to those fields; the one
      // of the base template is the fallback.
      const baseElement = filledForm.baseElementOverride ?? (base.baseElement as Element)
      const children = elementsOf(filledForm.data, baseElement)
      // Records the template it was based on and copies its selection lists. All headings go under
      // a single new sub-template, whose code is the one the delete route below expects.
      const template = newTemplate(records, {
        _class: '.CustomFormTemplate',
        type: 'FORM_TEMPLATE_CUSTOM',
        name: templateName,
        basedOn: base._id,
        firstLevelSelectionMandatory: true,
        baseElement,
        selectionLists: base.selectionLists,
        elements: [{ _class: '.NamedFormElement', code: newRecordId(), name: templateName, children }],
      })
      return c.json(store.put(path, template))
    })

    app.delete('/tulan/form-templates/risk-assessment-template/:code', (c) => {
      const { records } = c.var
      records.demand('OTHERUSER_RELATED_DATA_DELETE_FORM')
      const code = c.req.param('code')
      // Looks only at the top level of stored templates. A code of the predefined template, or of
      // a nested heading, ends in not found.
      const holder = records
        .all<Template>(path)
        .find((one) => childrenOf(one).some((sub) => sub.code === code))
      if (!holder) throw notFound()
      // Checked before anything changes, so a refusal leaves the template whole.
      if (store.all('form').some(({ subTemplateId }) => subTemplateId === code))
        throw new Refusal(400, 'FORM_TEMPLATE_IN_USE')
      const changed = { ...holder, elements: childrenOf(holder).filter((sub) => sub.code !== code) }
      // A template that loses its last sub-template is removed altogether. The answer then still
      // shows it, with an empty list.
      if (changed.elements.length) store.put(path, changed)
      else store.remove(path, holder._id)
      return c.json(changed)
    })

    app.post('/tulan/form-templates/import', async (c) => {
      const { records } = c.var
      records.demand('UI_GENERAL_CREATE')
      const { conf, rows, sheetName } = await uploadedSheet(c, 'template')
      const { name, templateValueType } = conf as { name?: string; templateValueType?: string }
      // An unmapped field gives -1. Reading cells[-1] yields undefined, which textOf turns into
      // empty text, so section columns are optional.
      const columnOf = (field: string) =>
        conf.fields.find(({ fieldName }) => fieldName === field)?.index ?? -1
      // Column 0 is valid, hence the comparison with 0 instead of a test for truth.
      if (!name || !templateValueType || columnOf('name') < 0) throw new Refusal(400, 'MALFORMED_REQUEST')

      const valueType = templateValueType === 'LARGE_TEXT' ? 'TEXT' : templateValueType
      // Only a holder for the tree while it grows; its children become the elements of the
      // template.
      const root: Element = { children: [] }
      const errors = []
      const noQuestion = new Fault(['Soru boş bırakılamaz.', "The question can't be empty."])
      for (const [row, cells = []] of rows.entries()) {
        // Skips what lies above the data as well as blank rows. The default for `cells` covers
        // gaps in the sheet.
        if (row < conf.dataStartIndex || cells.every(isEmptyCell)) continue
        const textOf = (field: string) => String(cells[columnOf(field)] ?? '').trim()
        // Errors are collected and the loop goes on, so the user sees every empty question at
        // once. The early return further down keeps a sheet with errors from being stored.
        if (!textOf('name'))
          errors.push({ ...cellError(records, noQuestion, row, columnOf('name')), sheetName })
        // Walks down from the root, one heading per filled cell. Section A with subsection B puts
        // the question under B inside A; with only B filled it goes under B at the top, and with
        // neither directly into the root.
        const parent = [textOf('section'), textOf('subSection')].filter(Boolean).reduce(headerIn, root)
        parent.children!.push({
          _class: '.FormInputItem',
          code: newRecordId(),
          name: textOf('name'),
          valueType,
        })
      }
      // Reached with an empty tree only if no row held any data, so this error never doubles one
      // from the loop.
      if (!root.children!.length)
        errors.push({ ...cellError(records, noQuestion, conf.dataStartIndex, columnOf('name')), sheetName })
      if (errors.length) return c.json({ errors })
      const fields = {
        _class: '.GenericFormTemplate',
        type: 'FORM_TEMPLATE_GENERIC',
        name,
        elements: root.children,
      }
      return c.json(store.put(path, newTemplate(records, fields)))
    })
  },

  filters: {
    'resource/managed-resource': {
      // Null asks for the documents of no company.
      companyIds(wanted, document) {
        // Several ids are alternatives: [null, 'x'] finds documents without a company as well as
        // those of x.
        const own = companyIdsOf(document)
        return (wanted as unknown[]).some((id) => (id === null ? !own.length : own.includes(id)))
      },
    },
  },
})
