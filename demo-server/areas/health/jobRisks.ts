/*
 * Records the risks that employees are exposed to at work, by import or through a form. A new form
 * starts from the employee's latest record, or else from what usualRisks derives from the
 * department's name, and is stored when it is first put back. Import cells are read by
 * readEntries, with one reader per column. The readers and usualRisks both rely on fields, which
 * maps a risk group to the record field that holds its entries.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { newRecordId } from '../../records/recordIds.ts'
import { typeOf } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { refTo } from '../../seed/samples.ts'
import { itemsOf, rowsOf } from '../../seed/table.ts'
import { equipmentTypes } from '../equipment/references.ts'
import { Fault } from '../general/imports.ts'
import { jobRisks } from './references.ts'

const path = 'employee-owned-job-risks'

const fields = {
  PHYSICAL_ENVIRONMENT: 'physicalEnvironment',
  AIR_QUALITY: 'thermalComfort',
  OTHER_ENVIRONMENT: 'otherEnvironment',
  ELECTRICAL_ENVIRONMENT: 'electricalEnvironment',
  DUST_ENVIRONMENT: 'dustEnvironment',
  CHEMICAL_ENVIRONMENT: 'chemicalEnvironment',
  BIOLOGICAL_AGENTS: 'biologicalAgents',
  WORKING_POSITION: 'workingPosition',
  CONTRACT: 'contract',
  VEHICLE: 'vehicleUsage',
}

/** What people of a department are exposed to. */
const usual: [department: RegExp, riskIds: string[]][] = [
  [/kaynak|weld/i, ['NOISE', 'METAL_DUST', 'HEAT', 'STANDING']],
  [/boya|paint/i, ['SOLVENT', 'STANDING']],
  [/depo|lojistik|warehouse|logistic/i, ['LIFTING', 'FORKLIFT', 'COLD']],
  [/ofis|idari|muhasebe|office/i, ['SITTING']],
  [/./, ['NOISE', 'STANDING', 'SHIFT']],
]

function usualRisks({ departmentRef }: StoredRecord): Record<string, unknown[]> {
  const { name = '' } = (departmentRef ?? {}) as Partial<Reference>
  // The first match wins, so /./ has to stay last: “Boyahane” gives SOLVENT and STANDING, not the
  // general three. An employee without a department has an empty name, which even /./ misses, and
  // gets no risks.
  const ids = usual.find(([department]) => department.test(name))?.[1] ?? []
  const chosen = itemsOf(jobRisks, 'tr', (_id, [groupId = '']) => ({ groupId })).filter(({ _id }) =>
    ids.includes(_id),
  )
  return Object.fromEntries(
    Object.entries(fields).map(([group, field]) => [
      field,
      chosen.filter(({ groupId }) => groupId === group),
    ]),
  )
}

const groupIdOf = (_id: string, [groupId = '']: string[]) => ({ groupId })

/** Reads the entries of a cell, each by its id or by its name in either language. */
function readEntries(rows: string, language: string, groupId?: string) {
  // Maps the id and both names, in lower case, to the id, so a cell may be written in another
  // language than the user's.
  const names = new Map(
    rowsOf(rows).flatMap(([id = '', ...cells]) =>
      [id, ...cells.slice(0, 2)].map((text) => [text.toLocaleLowerCase('tr'), id] as const),
    ),
  )
  // With a group given, a risk of another group is known by name yet refused in this column.
  const offered = itemsOf(rows, language, groupIdOf).filter((item) => !groupId || item.groupId === groupId)
  // The lists above are built once per column and reused for its cells. Empty parts are dropped,
  // so “A; ;B” gives two texts to look up, and an empty cell gives an empty list.
  return (cell: string) =>
    cell
      .split(';')
      .map((text) => text.trim())
      .filter(Boolean)
      .map((text) => {
        const found = offered.find(({ _id }) => _id === names.get(text.toLocaleLowerCase('tr')))
        if (found) return found
        throw new Fault([`“${text}” bu sütunda kullanılamaz.`, `“${text}” is no entry of this column.`])
      })
}

export default defineArea({
  imports: {
    [path]: {
      readers: ({ user }) => {
        const language = user.languageId.toLowerCase()
        return Object.fromEntries([
          ...Object.entries(fields).map(([groupId, field]) => [
            field,
            readEntries(jobRisks, language, groupId),
          ]),
          ['equipments', readEntries(equipmentTypes, language)],
        ])
      },
      finish: (row) => ({ additionalProperties: {}, stemmingEntityRefs: [], ...row }),
    },
  },
  routes(app) {
    /** Begins with what was known last; nothing is stored yet. */
    app.get(`/tulan/${path}/new-examination-instance/:employeeId`, (c) => {
      const { records } = c.var
      records.demand(typeOf(path).rights.create)
      const employee = records.get('employee', c.req.param('employeeId'))
      // Newest first; without earlier records last is undefined and the department decides.
      const [last]: (StoredRecord | undefined)[] = records
        .query(path, { employeeIds: [employee._id] })
        .toSorted((one, other) => Number(other.creationDate) - Number(one.creationDate))
      const known = last ?? { ...usualRisks(employee), equipments: [], additionalProperties: {} }
      // The copied values come first so that the new id, time and references replace those of the
      // earlier record. An undefined uniqueName is dropped from the JSON.
      return c.json({
        ...known,
        uniqueName: undefined,
        _id: newRecordId(),
        _class: typeOf(path).className,
        employeeRef: refTo('employee', employee),
        companyRef: employee.companyRef,
        stemmingEntityRefs: [],
        creationDate: Date.now(),
      })
    })
    // An instance that was handed out above is stored by its first change.
    app.put(`/tulan/${path}`, async (c, next) => {
      const { records } = c.var
      const sent = await c.req.json<StoredRecord>()
      // A stored id goes on to the next handler; an unknown one is created from the body.
      return records.find(path, sent._id) ? next() : c.json(records.create(path, sent))
    })
  },
})
