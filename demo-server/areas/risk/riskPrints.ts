/*
 * Prints risks and filled assessment forms as landscape PDF tables. Both printers reduce their
 * records to a `Table`, whose rows answer for a field code, and `tablePdf` lays it out. The
 * columns come from the print template, so a risk from the register is first recast under the
 * codes that form rows use. Signature fields arrive as JSON text and go either below the table or
 * into each footer.
 */
import { defineArea, type PrintRequest } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { recordTypes } from '../../records/recordTypes.ts'
import type { StoredRecord } from '../../records/store.ts'
import { makePdf } from '../documents/makePdf.ts'
import { answerOf, storedRows } from './formAnswers.ts'
import { methodOfForm, type PrintColumn, printColumns } from './printTemplates.ts'
import { printedDay } from '../documents/printedDay.ts'

type Fields = Record<string, unknown>

/**
 * Cells are fetched through `valueOf`, so the columns alone decide what is printed and a row need
 * not know them.
 */
interface Table {
  title: string
  subtitle: string
  columns: PrintColumn[]
  /** A change of `group` prints a heading. */
  rows: { group: string; valueOf(field: string): unknown }[]
}

/** Points between the margins of an A4 page that lies on its side. */
const pageWidth = 786
/**
 * Taken off the page width once for each column before the rest is shared out.
 */
const cellPadding = 9
const turnedHeight = 92

/**
 * Null and undefined print as nothing, references print their names, and lists are joined by
 * commas.
 */
const textOf = (value: unknown): string =>
  [value ?? []]
    .flat()
    .map((one) => (typeof one === 'object' ? (one as Reference).name : one))
    .join(', ')

/**
 * Names go into SVG markup, where a bare `<` or `&` would break the drawing; `<` becomes `&#60;`.
 */
const escaped = (text: string) => text.replace(/[<>&]/g, (sign) => `&#${sign.codePointAt(0)};`)

/** The library turns text only within a drawing. */
const turned = (text: string) => ({
  svg: `<svg width="10" height="${turnedHeight}"><text transform="translate(8,${turnedHeight}) rotate(-90)" font-family="Roboto" font-weight="bold" font-size="7">${escaped(text)}</text></svg>`,
  alignment: 'center',
})

function bodyOf({ columns, rows }: Table): unknown[][] {
  const headings = columns.map(({ name, rotate }) => (rotate ? turned(name) : { text: name, bold: true }))
  // A table row needs a cell for every column, so the spanning cell is followed by empty ones for
  // the columns it covers.
  const across = (text: string) => [
    { text, bold: true, fillColor: '#eef1f4', colSpan: columns.length },
    ...columns.slice(1).map(() => ''),
  ]
  // A heading appears when the group differs from that of the row before. Rows of one group must
  // therefore stand together: A, A, B prints two headings, but A, B, A prints three. An empty
  // group prints none.
  return [
    headings,
    ...rows.flatMap(({ group, valueOf }, index) => [
      ...(group && group !== rows[index - 1]?.group ? [across(group)] : []),
      columns.map(({ field }) => textOf(valueOf(field))),
    ]),
  ]
}

function tablePdf(table: Table, signatureFieldsInfo = '{}'): Promise<Buffer> {
  const { signatures = [], placement } = JSON.parse(signatureFieldsInfo) as {
    signatures?: { name: string; title?: string }[]
    placement?: string
  }
  // A function, so that every place that prints signatures gets an object of its own.
  const signed = () => ({
    columns: signatures.map(({ name, title = '' }) => `______________________\n${name}\n${title}`),
    margin: [28, 24, 28, 0],
    alignment: 'center',
  })
  const signsEachPage = placement === 'EVERY_PAGE'
  const { title, subtitle, columns } = table
  // Template widths are shares, not points. Three columns of widths 1, 2 and 3 leave 786 − 27 =
  // 759 points, so the unit is 126.5 and the columns get 126.5, 253 and 379.5.
  const unit = (pageWidth - columns.length * cellPadding) / columns.reduce((sum, { width }) => sum + width, 0)
  const widths = columns.map(({ width }) => width * unit)

  // The bottom margin grows from 36 to 84 when the footer holds signatures, as the table would
  // otherwise run into them. Without columns the table is left out.
  return makePdf({
    info: { title, subject: subtitle },
    pageSize: 'A4',
    pageOrientation: 'landscape',
    pageMargins: [28, 28, 28, signsEachPage ? 84 : 36],
    defaultStyle: { fontSize: 7.5 },
    content: [
      { text: title, fontSize: 14, bold: true },
      { text: subtitle, fontSize: 9, margin: [0, 2, 0, 10] },
      columns.length ? { table: { headerRows: 1, dontBreakRows: true, widths, body: bodyOf(table) } } : '',
      signsEachPage ? '' : { ...signed(), unbreakable: true },
    ],
    footer: (page: number, pages: number) => [
      signsEachPage ? signed() : '',
      { text: `${page} / ${pages}`, alignment: 'right', margin: [0, 8, 28, 0] },
    ],
  })
}

/** A risk under the field codes of an assessment's rows. */
function cellsOf(risk: StoredRecord, isTurkish: boolean): Fields {
  // `Object` turns a missing value into an empty object, so a risk without affected people can
  // still be taken apart.
  const { _class, description, requirementStrategy } = Object(risk.riskAffected)
  // This is `false` for anything but the class for everyone, which lets `affecteds` below fall
  // through to the description and then to the groups.
  const everyone = String(_class).endsWith('.Everyone') && (isTurkish ? 'Tüm çalışanlar' : 'All employees')
  // Only the last score after actions is printed.
  const after = Object((risk.riskScoringAfterActions as Fields[] | undefined)?.at(-1)?.riskScoring)
  // Later scores get the suffix back, so `riskScore` and `riskScoreOnActionTaken` can stand side
  // by side in one row.
  return {
    ...Object(risk.riskScoring),
    ...Object.fromEntries(Object.entries(after).map(([input, value]) => [`${input}OnActionTaken`, value])),
    dangers: risk.name,
    risks: risk.potentialHarm,
    currentSituation: risk.definition,
    precautions: risk.controlMeasures,
    affecteds: everyone || description || requirementStrategy?.dynamicGroupRefs,
    preventive: risk.riskResolverRefs,
  }
}

function ownerOf({ records, params: { relatedEntity, entityId } }: PrintRequest): StoredRecord | undefined {
  // The type is found by the end of its class name, so a short name is enough. Without an entity
  // id there is no owner, and the subtitle shows just the count.
  const type = [...recordTypes.values()].find(({ className }) => className.endsWith(String(relatedEntity)))
  return type && entityId ? records.get(type.path, entityId) : undefined
}

function printRisks({ records, found, params }: PrintRequest): Promise<Buffer> {
  const isTurkish = records.user.languageId.toUpperCase() === 'TR'
  // The first risk's scoring class chooses the columns for the whole table, even if later risks
  // were scored by another method.
  const method = Object(found[0]?.riskScoring)._class
  const owner = ownerOf({ records, found, params })
  // Sorting by company keeps each company's risks together, which the group headings rely on.
  const rows = found
    .map((risk) => {
      const cells = cellsOf(risk, isTurkish)
      return { group: textOf(risk.companyRef), valueOf: (field: string) => cells[field] }
    })
    .toSorted((one, other) => one.group.localeCompare(other.group))
  return tablePdf(
    {
      title: isTurkish ? 'Risk kaydı' : 'Risk register',
      subtitle: [`${isTurkish ? 'Risk sayısı' : 'Risks'}: ${found.length}`, textOf(owner)]
        .filter(Boolean)
        .join(' · '),
      columns: printColumns(records, 'RiskManagement', method, params.printTemplateId),
      rows,
    },
    params.signatureFieldsInfo,
  )
}

function printForm({ records, found: [form], params }: PrintRequest): Promise<Buffer> {
  const date = printedDay(form!.userSpecifiedCreationDate ?? form!.creationDate)
  // Form rows keep the order in which `storedRows` gives them; they are not sorted by section.
  const rows = storedRows(form!.data).map(({ row, groupName }) => ({
    group: groupName,
    valueOf(field: string) {
      // The form stores the id of the action, so its name is looked up for print; an action that
      // is not found leaves the cell empty.
      const answer = answerOf(row, field)
      return field === 'preventive' ? records.find('preventive', String(answer))?.name : answer
    },
  }))
  return tablePdf(
    {
      title: String(form!.name),
      subtitle: [textOf(form!.companyRefs), form!.uniqueName, `Rev. ${form!.revisionNumber ?? 1}`, date]
        .filter(Boolean)
        .join(' · '),
      columns: printColumns(records, 'FilledForm', methodOfForm(form!), params.printTemplateId),
      rows,
    },
    params.signatureFieldsInfo,
  )
}

export default defineArea({ listPrints: { risk: printRisks }, recordPrints: { form: printForm } })
