/*
 * Builds the printed forms of incidents. `incidentPrint` returns the lines for one incident, with
 * `form` choosing the layout. `osha300Log` lays out many incidents as tables, writes them as PDF
 * text operators and hands the pages to `pdfOf`. Both read the injured person through `affectedOf`
 * and so show only the first one of an incident.
 */
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { notFound } from '../../refusal.ts'
import { pdfOf, pdfText } from '../../seed/drawings.ts'
import { printedDay } from '../documents/printedDay.ts'

type Fields = Record<string, unknown>

/**
 * Returns the entry itself and not a copy, so callers can change the incident through it. An
 * incident without people gives a new empty object: reading from it is harmless, but what is
 * written to it is lost.
 */
export const affectedOf = ({ employeeRelationships }: Fields): Fields =>
  (employeeRelationships as Fields[] | undefined)?.[0] ?? {}

const nameOf = (reference: unknown) => (reference as Reference | undefined)?.name
/**
 * Null and undefined print as “-”, and longer values are cut to 70 characters.
 */
const labelled = (values: Fields) =>
  Object.entries(values).map(([label, value]) => `${label}: ${String(value ?? '-').slice(0, 70)}`)

/** What the report of an incident says, or the form of an authority. */
export function incidentPrint(incident: StoredRecord, form?: string): string[] {
  const affected = affectedOf(incident)
  const yesNo = (flag: unknown) => (flag ? 'Yes' : 'No')
  if (form === 'OSHA301')
    return [
      'OSHA Form 301: Injury and Illness Incident Report',
      ...labelled({
        Employee: nameOf(affected.employeeRef),
        'Date of injury or illness': printedDay(incident.date, 'en-US'),
        'Work being done': incident.jobBeingDone,
        'What happened': affected.injuryOrIllnessReason,
        'Injury or illness': nameOf(affected.injuryType) ?? affected.incidentIllnessType,
        'Object or substance': affected.harmingObjectOrMaterial ?? nameOf(affected.materialAgent),
        Physician: affected.medicalInterventionDoneBy,
        'Emergency room': yesNo(affected.medicalInterventionDoneAtEmergencyRoom),
        Hospitalized: yesNo(affected.medicalInterventionDoneWasHospitalized),
      }),
    ]
  // SGK shares its lines with the plain report and differs in the title only. Any other name that
  // reaches this point ends as not found.
  if (form && form !== 'SGK') throw notFound()
  return [
    form ? 'SGK İş Kazası Bildirim Formu' : 'Olay Raporu',
    ...labelled({
      Kazazede: nameOf(affected.employeeRef),
      'Kaza tarihi': printedDay(incident.date, 'tr'),
      Tanım: incident.description,
      'Yaranın türü': nameOf(affected.injuryType),
      'Yaranın vücuttaki yeri': nameOf(affected.affectedBodyPart),
      Sapma: nameOf(affected.deviation),
      'Kayıp iş günü': incident.lostDays,
    }),
  ]
}

/**
 * The order ranks the outcomes: a death hides days away, and days away hide restricted work. A
 * flag without a number of days prints 0.
 */
function outcomeOf(affected: Fields): string {
  if (affected.fatalityPresent) return 'Death'
  if (affected.daysAwayFromWorkPresent) return `${Number(affected.daysAwayFromWork ?? 0)} days away`
  return affected.restrictedWorkPresent
    ? `${Number(affected.restrictedWorkForDays ?? 0)} days restricted`
    : 'Other'
}

/**
 * Left edges in PDF points, one for each of the five cells of a row. A sixth cell would have no
 * position.
 */
const columnStarts = [40, 120, 240, 300, 470]
/**
 * The headings are row 0 at height 740, so the last of 42 records sits at 740 - 42 * 16 = 68,
 * still above the lower edge. A change of the row height has to keep this in balance.
 */
const rowsPerPage = 42

/**
 * One PDF text object: font and size, then the position counted from the lower left corner, then
 * the text.
 */
const textAt = (x: number, y: number, size: number, text: string) =>
  `BT /F1 ${size} Tf ${x} ${y} Td (${pdfText(text)}) Tj ET`

/** The log of work-related injuries and illnesses; each establishment begins a page. */
export function osha300Log(records: Records, incidents: StoredRecord[]): Buffer {
  const pages = records.all('company').flatMap((company) => {
    // An incident whose company is not among `records.all('company')` appears on no page.
    // `toSorted` leaves the list of the caller as it is.
    const rows = incidents
      .filter(({ companyRef }) => (companyRef as Reference | undefined)?._id === company._id)
      .toSorted((one, other) => Number(one.date) - Number(other.date))
      .map((one) => [
        one.uniqueName,
        nameOf(affectedOf(one).employeeRef),
        printedDay(one.date, 'en-US'),
        String(one.name).slice(0, 42),
        outcomeOf(affectedOf(one)),
      ])
    const details = labelled({
      NAICS: (company.naicsCode as Reference | undefined)?._id,
      Type: company.establishmentType,
      'Average employees': company.avgEmployeeCount,
      'Peak employees': company.maxEmployeeCount,
    })
    // 50 rows give Math.ceil(50 / 42) = 2 pages, the second with the last 8 rows. A company
    // without incidents gets no page at all.
    return Array.from({ length: Math.ceil(rows.length / rowsPerPage) }, (_, page) =>
      [
        textAt(40, 790, 16, `OSHA Form 300: ${String(company.name)}`),
        textAt(40, 770, 9, details.join('    ')),
        ...[
          ['Case no.', 'Employee', 'Date', 'Injury or illness', 'Outcome'],
          ...rows.slice(page * rowsPerPage, (page + 1) * rowsPerPage),
        ].flatMap((cells, row) =>
          cells.map((cell, column) => textAt(columnStarts[column]!, 740 - row * 16, 8, String(cell ?? ''))),
        ),
      ].join('\n'),
    )
  })
  return pdfOf(pages)
}
