/*
 * Defines how a sheet of incidents is imported, on top of the rules that `scoredImport` gives. The
 * readers add codes, day counts and people to the common ones. `finish` then splits the row in
 * two: columns about the injured person go into a single entry of `employeeRelationships`, and the
 * rest passes through the common `finish` and stays on the incident.
 */
import { areas, defineArea } from '../../areas.ts'
import type { Records } from '../../records/records.ts'
import type { Item } from '../../seed/table.ts'
import { Fault } from '../general/imports.ts'
import { namedRecord, scoredImport } from './importedRows.ts'

type Fields = Record<string, unknown>

/** Columns that take a code, with the list that has it. */
export const codeLists = {
  injuryType: 'injury-types',
  affectedBodyPart: 'injurybodyparts',
  incidentLocation: 'incident-locations',
  workstation: 'workstations',
  workingEnvironment: 'working-environments',
  workingProcess: 'working-processes',
  physicalActivity: 'physical-activities',
  physicalActivityMaterialAgent: 'material-agents',
  deviation: 'deviations',
  deviationMaterialAgent: 'material-agents',
  contactModeOfInjury: 'contact-modes',
  materialAgent: 'material-agents',
}

/** A sheet drops the zeros that a code begins with. */
function readCode(records: Records, name: string, text: string): Item {
  const list = areas.reference(name) as (asked: object) => (Item & { nonSelectable?: boolean })[]
  // Comparing as numbers lets “11” find the code “011”. A name works as well, but it has to match
  // exactly, case included. Entries marked `nonSelectable` are passed over.
  const found = list({ language: records.user.languageId.toLowerCase(), rest: [] }).find(
    ({ _id, name, nonSelectable }) => !nonSelectable && (Number(_id) === Number(text) || name === text),
  )
  if (found) return found
  throw new Fault([`“${text}” listedeki kodlardan biri değil.`, `“${text}” is none of the list's codes.`])
}

function readDays(text: string): number {
  // Only digits pass: “3” is read, while “-1”, “2.5” and an empty text are refused.
  if (/^\d+$/.test(text)) return Number(text)
  throw new Fault([`“${text}” bir gün sayısı değil.`, `“${text}” is no number of days.`])
}

/**
 * Decides which half of the split a column falls into. The pattern looks at the start of the name
 * only, so `daysAway` covers `daysAwayFromWork`, and the dot after `restrictedWork` asks for at
 * least one more character. `lostDays` matches neither test and therefore stays on the incident.
 */
const isOfPerson = (column: string) =>
  column in codeLists ||
  /^(harmType|incidentIllness|injuryOr|firstAid|medical|restrictedWork.|daysAway|fatality|dateOfDeath|jobRotation|workStart)/.test(
    column,
  )

const events = scoredImport('date')

export default defineArea({
  imports: {
    incident: {
      // Each is needed only by some rows: an illness has no injured part.
      mayBeEmpty: ['incidentIllnessType', 'injuryType', 'affectedBodyPart', 'investigationDueDate'],
      readers(records) {
        const common = events.readers(records)
        const person = (text: string) =>
          namedRecord(records, ['employee', 'subcontractor-employee', 'user'], text)
        const codes = Object.entries(codeLists).map(([column, list]) => [
          column,
          (text: string) => readCode(records, list, text),
        ])
        return {
          ...common,
          ...Object.fromEntries(codes),
          lostDays: readDays,
          restrictedWorkForDays: readDays,
          daysAwayFromWork: readDays,
          medicalInterventionDoneAt: String,
          jobRotation: String,
          workStartHour: common.dateHour,
          employeeRelationships: person,
          witnessRelationshipsEmployeeRef: person,
          investigationTeamMembers: (text) =>
            text
              .split(',')
              .map((name) => ({ predefinedPersonRef: person(name.trim()), role: 'INVESTIGATOR' })),
        }
      },
      finish(cells, settings) {
        const {
          employeeRelationships,
          witnessRelationshipsEmployeeRef: witness,
          testimony,
          ...others
        } = cells
        const part = (ofPerson: boolean): Fields =>
          Object.fromEntries(Object.entries(others).filter(([column]) => isOfPerson(column) === ofPerson))
        const affected = part(true)
        // The hour is counted from midnight and needs the day to become a moment. `cells.date` is
        // still the date as read, because `events.finish` adds `dateHour` to its own copy only;
        // the hour of the incident does not shift the start of work.
        if ('workStartHour' in affected)
          affected.workStartHour = Number(cells.date) + Number(affected.workStartHour)
        // Any filled column whose name starts with `medical` sets the flag, so the sheet needs no
        // column for it.
        if (Object.keys(affected).some((column) => column.startsWith('medical') && affected[column]))
          affected.medicalInterventionDone = true
        // A `harmType` in the row replaces INJURY, as the spread follows it. The entry is made
        // even when the row names no person, which keeps the details of the injury.
        return {
          ...events.finish(part(false), settings),
          employeeRelationships: [{ harmType: 'INJURY', ...affected, employeeRef: employeeRelationships }],
          witnessRelationships: witness ? [{ employeeRef: witness, testimony }] : [],
        }
      },
    },
  },
})
