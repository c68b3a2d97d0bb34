/*
 * Imports risk assessments from sheets in two requests. The upload reads the cells and answers
 * with one assembled assessment, whose actions travel beside it in preventiveActions, and creates
 * no form or action. The bulk request takes such assessments back, creates each form and then its
 * actions. An id made during the upload ties a row to its action across both requests. Both routes
 * demand the same right.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { newRecordId } from '../../records/recordIds.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import { answerTrial, Fault } from '../general/imports.ts'
import { offerRollback } from '../tasks/rollbacks.ts'
import { fieldOf } from './assessmentSamplesTemplate.ts'
import { nextMandatoryDate } from './filledForms.ts'
import { answerOf, storedRows } from './formAnswers.ts'
import { rowScoring, scoreReaders } from './riskImport.ts'

type Fields = Record<string, unknown>

interface Settings {
  name: string
  date?: number
  riskScoringMethod?: string
  fields: { fieldName: string; name: string }[]
}

/**
 * One row of the sheet with the headings that apply to it, already carried down from the lines
 * above.
 */
interface Line {
  section: string
  subSection?: string
  row: Fields
}

const right = 'UI_RISKASSESSMENT_UPLOAD'

/**
 * Maps the sheet's columns to the fields of an action. The same keys tell rowOf which columns to
 * leave out of the answers.
 */
const actionFields: Record<string, string> = {
  preventiveName: 'name',
  preventiveDescription: 'description',
  preventiveAssignee: 'assigneeRefs',
  CAPA_UniqueId: 'uniqueName',
  preventiveDueDate: 'dueDate',
  CAPA_FindingDate: 'findingDate',
  CAPA_CompletionDate: 'completionDate',
  CAPA_Type: 'cpaType',
}
/** The preview finds the action's other columns in the action itself. */
const alsoInRow = ['CAPA_UniqueId', 'CAPA_Type']

/**
 * The suffix selects the second set of scoring columns: with 'OnActionTaken', the code probability
 * reads the cell probabilityOnActionTaken.
 */
const scoringIn = (cells: Fields, { riskScoringMethod }: Settings, suffix = '') =>
  rowScoring((code) => cells[code + suffix], riskScoringMethod)

function readLetter(text: string): string {
  if (/^[A-F]$/i.test(text)) return text.toUpperCase()
  throw new Fault([`“${text}” A ile F arasında bir harf değil.`, `“${text}” is no letter from A to F.`])
}

/**
 * A completion date in the sheet is what makes the action completed. Columns without a cell give
 * undefined fields.
 */
function actionOf(cells: Fields, settings: Settings): Fields {
  const action = Object.fromEntries(
    Object.entries(actionFields).map(([column, field]) => [field, cells[column]]),
  )
  return {
    ...action,
    state: action.completionDate ? 'Completed' : 'Open',
    riskScoring: scoringIn(cells, settings),
  }
}

/**
 * Builds the stored form of a row, in which each answer holds its column's heading and its value.
 * Scores are worked out again from the cells and replace those in the sheet. Missing values get no
 * answer, and columns of the action are left out apart from those in alsoInRow.
 */
function rowOf(cells: Fields, settings: Settings, actionId?: string): Fields {
  const values = {
    ...cells,
    riskScore: scoringIn(cells, settings)?.riskScore,
    riskScoreOnActionTaken: scoringIn(cells, settings, 'OnActionTaken')?.riskScore,
    preventive: actionId,
  }
  const nameOf = (code: string) => settings.fields.find(({ fieldName }) => fieldName === code)?.name
  const answers = Object.entries(values)
    .filter(([code, value]) => value !== undefined && (!actionFields[code] || alsoInRow.includes(code)))
    .map(([code, value]) => [
      code,
      { name: nameOf(code), value: code.startsWith('consequenceTaxonomy') ? [value] : value },
    ])
  return { code: newRecordId(), completed: !!cells.CAPA_CompletionDate, ...Object.fromEntries(answers) }
}

/**
 * Groups lines by name, in the order in which the names first appear, and gives each group a new
 * id. Lines named A, B, A become two headers, with both A lines under the first, even though they
 * weren't adjacent.
 */
function headers(lines: Line[], nameOf: (line: Line) => string, content: (own: Line[]) => unknown): Fields {
  const entries = [...new Set(lines.map(nameOf))].map((name) => [
    newRecordId(),
    { name, data: content(lines.filter((line) => nameOf(line) === name)) },
  ])
  return Object.fromEntries(entries)
}

const rowsOf = (lines: Line[]) => lines.map(({ row }) => row)

function assessmentOf(sheet: Fields[], settings: Settings, company: StoredRecord): Fields {
  const preventiveActions: Record<string, Fields> = {}
  const lines: Line[] = []
  // The class and company are taken out here so that they don't end up among the answers.
  for (const { _class, companyRef: _company, section, subSection, ...cells } of sheet) {
    // The name decides whether a row has an action. The new id becomes both the key in
    // preventiveActions and the row's preventive answer, by which store finds the action again.
    const actionId = cells.preventiveName ? newRecordId() : undefined
    if (actionId) preventiveActions[actionId] = actionOf(cells, settings)
    // A heading counts until the next one, as in sheets with merged cells.
    const above = lines.at(-1)
    // Sections Kaynak, missing, Pres put the second row under Kaynak. A first row without a
    // section falls under the assessment's own name.
    const name = String(section ?? above?.section ?? settings.name)
    // A subsection carries down only within its section, so a new section starts without one.
    const below = subSection ?? (name === above?.section ? above.subSection : undefined)
    lines.push({ section: name, subSection: below?.toString(), row: rowOf(cells, settings, actionId) })
  }
  // Once a line in a section has a subsection, the section holds a second level of headers, and
  // its lines without one go under a header named like the section. Otherwise it holds its rows
  // directly.
  const sections = headers(
    lines,
    ({ section }) => section,
    (own) =>
      own.some(({ subSection }) => subSection)
        ? headers(own, ({ section, subSection }) => subSection ?? section, rowsOf)
        : rowsOf(own),
  )
  const companyRef = { type: 'COMPANY', _id: company._id, name: company.name }
  const date = settings.date ?? Date.now()
  return {
    _id: newRecordId(),
    name: settings.name,
    companyRefs: [companyRef],
    entityRef: companyRef,
    templateRef: { _id: 'RSKDEG', name: 'Risk değerlendirmesi', type: 'FORM_TEMPLATE' },
    subTemplateId: 'risks',
    properties: { method: settings.riskScoringMethod },
    userSpecifiedCreationDate: date,
    nextMandatoryDate: nextMandatoryDate(company, date),
    data: { risks: sections },
    preventiveActions,
  }
}

function store(records: Records, { preventiveActions = {}, ...sent }: Fields): StoredRecord {
  // A first revision names itself as the original, which is how later revisions can be traced back
  // to it.
  const first = { originalEntityId: sent._id, revisionNumber: 1, initialRevisionCreationDate: Date.now() }
  // The form comes first, since the actions below take their company, name and parent id from it.
  // The actions were split off above and aren't stored inside it.
  const form = records.create('form', { ...sent, ...first, archived: false })
  for (const { row } of storedRows(form.data)) {
    const _id = String(answerOf(row, 'preventive'))
    // Rows whose answer matches none of the sent actions are passed over.
    const action = (preventiveActions as Record<string, Fields>)[_id]
    if (!action) continue
    const type = 'com.halvestor.tulan.model.form.FormInputItem'
    records.create('preventive', {
      ...action,
      _id,
      companyRef: (form.companyRefs as Reference[])[0],
      stemmingEntityRefs: [
        { _id: form._id, name: form.name, type: 'FILLED_FORM' },
        { _id: row.code, parentId: form._id, name: answerOf(row, 'dangers'), type },
      ],
    })
  }
  return form
}

export default defineArea({
  routes(app) {
    app.post('/tulan/form/risk-eval/import/upload/:companyId', async (c) => {
      const { records } = c.var
      records.demand(right)
      const company = records.get('company', c.req.param('companyId'))
      // Splits a cell at its commas, so "Operatörler, Bakım personeli" gives two entries without
      // the space.
      const affecteds = (text: string) => text.split(',').map((one) => one.trim())
      const { newEntities: sheet, errors } = await answerTrial(c, 'form', company._id, {
        ...scoreReaders(records),
        affecteds,
        probabilityLetter: readLetter,
        probabilityLetterOnActionTaken: readLetter,
      })
      const settings = JSON.parse(String((await c.req.formData()).get('conf'))) as Settings
      // These answers are added by rowOf and may have no column in the sheet. Their names must
      // join the fields before assessmentOf runs, or the answers would have no heading.
      const added = ['riskScore', 'riskScoreOnActionTaken', 'preventive'].map((fieldName) => ({
        fieldName,
        name: fieldOf(fieldName, records.user.languageId.toLowerCase()).name!,
      }))
      settings.fields.push(...added)
      // All rows of a sheet make one assessment. When none could be read, the list is empty and
      // only the errors are returned.
      return c.json({ newEntities: sheet.length ? [assessmentOf(sheet, settings, company)] : [], errors })
    })
    app.post('/tulan/form/risk-eval/import/bulk', async (c) => {
      const { records } = c.var
      records.demand(right)
      const { newEntities: sent } = await c.req.json<{ newEntities?: Fields[] }>()
      if (!Array.isArray(sent)) throw new Refusal(400, 'MALFORMED_REQUEST')
      return c.json(
        records.together(() => {
          // All forms are created in one unit with the offer to roll them back.
          const newEntities = sent.map((form) => store(records, form))
          offerRollback(records, 'form', newEntities)
          return { newEntities }
        }),
      )
    })
  },
})
