/*
 * Records vaccinations that were given or refused and keeps the immunity that follows from them.
 * Creating and changing a vaccination both lead to deriveImmunity, which needs the saved record
 * because it links the immunity by the record's _id. An import is prepared by the readers and
 * finish, sorted into given and refused rows by the bulk route, and stored by storeRows as a
 * whole. Requirements of programmes are a separate kind, immunization, whose import creates
 * immunity records directly. The PDF routes and the drug list read what is stored.
 */
import type { Context } from 'hono'
import { areas, defineArea } from '../../areas.ts'
import type { Env, Reference } from '../../context.ts'
import { newRecordId } from '../../records/recordIds.ts'
import { type Records, typeOf } from '../../records/records.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import { samplePdf } from '../../seed/drawings.ts'
import { at, day, minute } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import type { Item } from '../../seed/table.ts'
import { answerTrial, Fault } from '../general/imports.ts'
import { offerRollback } from '../tasks/rollbacks.ts'
import { vaccineNames } from './medicine.ts'
import { printedDay } from '../documents/printedDay.ts'

const path = 'vaccination'
const vaccineClass = 'com.halvestor.tulan.model.health.vaccination.Vaccine'

/**
 * The approve field tells how to read the rest: if it is true, vaccinationDate and approveText
 * apply, otherwise refuseDate and refuseText.
 */
interface Vaccination extends StoredRecord {
  employeeRef: Reference
  vaccineRef?: Reference
  approve?: boolean
  vaccinationDate?: number
  dueDate?: number
}

const plain = (text: unknown) => String(text ?? '').toLocaleLowerCase('tr')
/**
 * A missing or zero date prints as a dash.
 */
const dateIn = (time: unknown) => (time ? printedDay(time) : '-')
/** Of what was given or refused. */
const dayOf = ({ vaccinationDate, refuseDate, creationDate }: StoredRecord) =>
  Number(vaccinationDate ?? refuseDate ?? creationDate)

const diseases = vaccineNames.map(({ immunizationRef }) => immunizationRef)

/** The entry of a reference list that a cell of a sheet names, in whichever language. */
function named(list: 'vaccines' | 'immunizations', text: string): Item {
  // The reader of the list is called directly, with a language and an empty rest in place of a
  // real request.
  const read = areas.reference(list) as (asked: object) => Item[]
  // Turkish entries come first in the search, and the match keeps the name in the language where
  // it was found. Case is ignored, by Turkish rules.
  const found = ['tr', 'en']
    .flatMap((language) => read({ language, rest: [] }))
    .find(({ name }) => plain(name) === plain(text))
  // Passes on the id and name alone, so other fields of the list entry don't end up in the record.
  if (found) return { _id: found._id, name: found.name }
  throw new Fault([`“${text}” listede yok.`, `“${text}” isn't in the list.`])
}

/** A given vaccine makes its employee immune; a refused one doesn't, also when it was given before. */
function deriveImmunity(records: Records, store: Store, vaccination: Vaccination): void {
  const { _id, vaccineRef, approve, vaccinationDate, dueDate, employeeRef } = vaccination
  // An immunity belongs to a vaccination if its vaccinationIds contain the id. Because of this
  // lookup, saving the same vaccination again updates its immunity instead of adding a second.
  const known = store
    .all('immunity')
    .find(({ vaccinationIds = [] }) => (vaccinationIds as string[]).includes(_id))
  const vaccine = vaccineNames.find((one) => one._id === vaccineRef?._id)
  // Three things rule out an immunity: a vaccine that is not in the list, a missing approval and a
  // missing date. An immunity derived earlier is removed then, so withdrawing the approval also
  // withdraws its effect.
  if (!vaccine || !approve || !vaccinationDate) {
    if (known) store.remove('immunity', known._id)
    return
  }
  const { companyRef, ownerId, createdByRef } = vaccination
  // The order of the spread decides what survives. Fields above known are starting values that an
  // existing immunity overrides, so its _id, creation date and lastDosage stay. Fields below it
  // are taken from the vaccination each time. The unique name is asked for just when there is no
  // earlier record, so that an update doesn't draw a new one.
  store.put('immunity', {
    _id: newRecordId(),
    _class: typeOf('immunity').className,
    uniqueName: known?.uniqueName ?? records.newUniqueName('immunity'),
    name: vaccine.immunizationRef.name,
    lastDosage: false,
    creationDate: Date.now(),
    ...known,
    companyRef,
    ownerId,
    createdByRef,
    employeeRef,
    immunizationRef: vaccine.immunizationRef,
    actualVaccinationDate: vaccinationDate,
    expectedVaccinationDate: dueDate,
    vaccinationIds: [_id],
  })
}

const pdf = (c: Context<Env>, title: string, lines: string[]) =>
  c.body(new Uint8Array(samplePdf(title, lines)), 200, { 'Content-Type': 'application/pdf' })

/**
 * One form serves both outcomes: approve selects the date and the statement together, so a refusal
 * shows when and in which words it was refused.
 */
const consentForm = (vaccination: Vaccination) => {
  const { employeeRef, vaccineRef, approve, approveText, refuseText, refuseDate } = vaccination
  return [
    `Çalışan: ${employeeRef.name}`,
    `Aşı: ${vaccineRef?.name ?? '-'}`,
    `Barkod: ${String(vaccination.barcodeNumber ?? '-')}   Seri: ${String(vaccination.lotNumber ?? '-')}`,
    `Tarih: ${dateIn(approve ? vaccination.vaccinationDate : refuseDate)}`,
    '',
    String((approve ? approveText : refuseText) ?? ''),
    '',
    'İmza: ______________________',
  ]
}

/**
 * A row between the trial and the final import. Both fields are taken out again by the bulk route
 * and are not stored.
 */
interface Imported extends StoredRecord {
  applied?: boolean
  importRefuseText?: string
}

/**
 * A programme with a group applies to that group of employees. Without one, or if no group has
 * that name, the seed uses the strategy for the scale of the company.
 */
const programs: [disease: string, group?: string][] = [['TETANUS', 'Yüksekte çalışanlar'], ['INFLUENZA']]

const approveText =
  'Aşı, yararları ve olası yan etkileri hakkında bilgilendirildim. Aşılanmayı kabul ediyorum.'
/**
 * The health questions, all answered with no. The seed spreads them over given and refused
 * vaccinations alike.
 */
const answers = {
  patient: false,
  hasDrugOrFoodAllergy: false,
  hasReactionAfterVaccination: false,
  hasChronicDisease: false,
  hasCancerOrAids: false,
  hasCancerDrug: false,
  hasEpilepticSeizure: false,
  hasBloodTransfusion: false,
  pregnant: false,
  hasLastFourWeeksvaccine: false,
}

export default defineArea({
  filters: {
    [path]: {
      // Bounds are inclusive. The date compared is that of the vaccination, else of the refusal,
      // else of the creation, so refused ones are found by period too.
      dateFrom: (wanted, vaccination) => dayOf(vaccination) >= Number(wanted),
      dateTo: (wanted, vaccination) => dayOf(vaccination) <= Number(wanted),
    },
    immunization: {
      dateFrom: (wanted, { creationDate }) => Number(creationDate) >= Number(wanted),
      dateTo: (wanted, { creationDate }) => Number(creationDate) <= Number(wanted),
    },
    immunity: {
      // The > binds tighter than ===, so this compares two booleans: wanted false matches an empty
      // list, wanted true one with entries. Immunities without a vaccination recorded here count
      // as not vaccinated.
      vaccinated: (wanted, { vaccinationIds = [] }) => !!wanted === (vaccinationIds as string[]).length > 0,
      // Active means that the last dose was given or that the next one is due in the future. A
      // missing date counts as 0, which lies in the past.
      currentlyActive: (wanted, { lastDosage, expectedVaccinationDate = 0 }) =>
        !!wanted === (lastDosage === true || Number(expectedVaccinationDate) > Date.now()),
    },
  },
  reports: {
    IMMUNITY: ({ list }) => ({ statValues: [{ name: 'IMMUNITY.MULTIPLE_NAME', value: list.length }] }),
    IMMUNIZATION_PROGRAM: ({ list }) => ({
      statValues: [{ name: 'IMMUNIZATION_PROGRAM.MULTIPLE_NAME', value: list.length }],
    }),
  },
  defaults: {
    [path]: ({ vaccineRef }) => ({ name: (vaccineRef as Reference | undefined)?.name }),
    immunization: ({ immunizationRef }) => ({ name: (immunizationRef as Reference | undefined)?.name }),
    immunity: ({ immunizationRef }) => ({ name: (immunizationRef as Reference | undefined)?.name }),
  },
  afterCreate: {
    // Covers new records; the PUT route below does the same for changed ones.
    [path]: (created, records, { store }) => deriveImmunity(records, store, created as Vaccination),
  },
  imports: {
    [path]: {
      readers: () => ({
        // The list entry has no type, so the class is added to make it a reference.
        vaccineRef: (text) => ({ ...named('vaccines', text), type: vaccineClass }),
      }),
      // Moves the refusal text aside, because whether a row was applied or refused is settled
      // later, in the bulk route.
      finish: ({ refuseText, ...row }) => ({ ...row, importRefuseText: refuseText }),
    },
  },
  routes(app, { store }) {
    // Gives a form its starting values for one employee. Nothing is stored, but the right to
    // create is demanded all the same.
    app.get(`/tulan/${path}/dummy/:employeeId`, (c) => {
      const { records } = c.var
      records.demand(typeOf(path).rights.create)
      const employee = records.get('employee', c.req.param('employeeId'))
      const { companyRef, ownerId } = employee
      return c.json({
        _class: typeOf(path).className,
        employeeRef: refTo('employee', employee),
        companyRef,
        ownerId,
      })
    })
    app.put(`/tulan/${path}`, async (c) => {
      const sent = await c.req.json<Vaccination>()
      // The name follows the vaccine, so a name sent by the client is overridden.
      const saved = c.var.records.update(path, { ...sent, name: sent.vaccineRef?.name }) as Vaccination
      // Works on the saved record, after the update has gone through, so a refused update leaves
      // the immunity alone.
      deriveImmunity(c.var.records, store, saved)
      return c.json(saved)
    })
    app.put('/tulan/immunization', async (c) => {
      const sent = await c.req.json<StoredRecord>()
      const name = (sent.immunizationRef as Reference | undefined)?.name
      return c.json(c.var.records.update('immunization', { ...sent, name }))
    })
    app.post(`/tulan/${path}/import/bulk`, async (c) => {
      const { records } = c.var
      const { newEntities } = await c.req.json<{ newEntities?: Imported[] }>()
      if (!Array.isArray(newEntities)) throw new Refusal(400, 'MALFORMED_REQUEST')
      // The sheet has a single date column. For an applied row it is the vaccination date; for any
      // other it becomes refuseDate and vaccinationDate is left out. A row with applied false and
      // the text “istemiyor” ends up with approve false, that text as refuseText, and no immunity.
      const complete = ({ applied, importRefuseText, vaccinationDate, ...row }: Imported) =>
        applied
          ? { ...row, approve: true, vaccinationDate }
          : { ...row, approve: false, refuseDate: vaccinationDate, refuseText: importRefuseText }
      return c.json(storeRows(records, path, newEntities.map(complete)))
    })

    app.get(`/tulan/${path}/approveformpdf/:id`, (c) => {
      const { records } = c.var
      records.demand(typeOf(path).rights.read)
      return pdf(c, 'Aşı onam formu', consentForm(records.get<Vaccination>(path, c.req.param('id'))))
    })
    app.get(`/tulan/${path}/vaccinecardpdf/:employeeId`, (c) => {
      const { records } = c.var
      records.demand(typeOf(path).rights.list)
      const employee = records.get('employee', c.req.param('employeeId'))
      // Refused vaccinations are left out by the query, and those of other employees by the filter
      // after it.
      const given = records
        .query<Vaccination>(path, { approve: true })
        .filter(({ employeeRef }) => employeeRef._id === employee._id)
      const lines = given.map(
        ({ vaccinationDate, vaccineRef, dueDate }) =>
          `${dateIn(vaccinationDate)}   ${vaccineRef?.name ?? ''}   (${dateIn(dueDate)})`,
      )
      return pdf(c, 'Aşı kartı', [String(employee.name), '', ...lines])
    })

    app.get('/tulan/prescription/drugs/:employeeId', (c) => {
      const { records } = c.var
      records.demand('EMPLOYEE_HEALTHRELATEDINFO_LIST')
      const { _id: employeeId } = records.get('employee', c.req.param('employeeId'))
      const items = records
        .query('prescription', { employeeIds: [employeeId] })
        .flatMap((prescription) => (prescription.items ?? []) as { drugId?: string; name: string }[])
      // Each drug is listed once, keyed by its id or, without one, by its name. If the same id
      // occurs with two names, the later name wins but keeps the place of the first.
      return c.json([...new Map(items.map(({ drugId: _id, name }) => [_id ?? name, { _id, name }])).values()])
    })

    // Programmes are not imported, but what they ask for is.
    app.post('/tulan/immunization/import/upload/:companyId?', async (c) => {
      // The right asked for is that of the programmes, although the rows become immunity records.
      c.var.records.demand(typeOf('immunization').rights.create)
      const immunizationRef = (text: string) => named('immunizations', text)
      return c.json(await answerTrial(c, 'immunity', c.req.param('companyId'), { immunizationRef }))
    })
    app.post('/tulan/immunization/import/bulk', async (c) => {
      const { newEntities } = await c.req.json<{ newEntities?: StoredRecord[] }>()
      if (!Array.isArray(newEntities)) throw new Refusal(400, 'MALFORMED_REQUEST')
      // These rows are immunities already, so they need no sorting into given and refused as
      // vaccinations do.
      return c.json(storeRows(c.var.records, 'immunity', newEntities))
    })
  },
  seeds: {
    vaccinations: {
      after: ['health', 'cooperation'],
      fill({ samples, sites, store }) {
        // Has to come before the refused samples are added below, or they would receive the text
        // of approval as well.
        for (const given of store.all(path)) store.put(path, { ...given, ...answers, approveText })

        // Programmes are added once, at the first site, and not repeated for each one.
        const [first] = sites
        for (const [diseaseId, groupName] of programs) {
          const group = samples.all('custom-employee-group').find(({ name }) => name === groupName)
          // The ids in programs have to occur among the diseases of the vaccine list, as the
          // result is used without a check.
          const immunizationRef = diseases.find(({ _id }) => _id === diseaseId)!
          // A negative number of days lies ahead: the programme was created 160 days ago and
          // expires in 200.
          samples.add('immunization', first, {
            name: immunizationRef.name,
            immunizationRef,
            requirementStrategy: group
              ? {
                  _class: '.CustomEmployeeGroupBasedRequirementStrategy',
                  dynamicGroupRefs: [refTo('custom-employee-group', group)],
                }
              : { _class: '.CompanyScaleRequiredRequirementStrategy' },
            expirationDate: at(-200),
            createdByRef: first.doctor,
            creationDate: at(160),
          })
        }
        const tetanus = diseases.find(({ _id }) => _id === 'TETANUS')!
        for (const site of sites.filter(({ language }) => language === 'tr')) {
          // Most of those who work at height were immunised elsewhere; for some it was too long ago.
          const atHeight = site.employees.filter(({ skills }) =>
            (skills as string[]).includes('Yüksekte çalışma'),
          )
          for (const employee of atHeight.filter(() => site.chance.chance(0.8))) {
            // The protection is given 3650 days, but the vaccination may be up to 4200 days old.
            // One from 4200 days ago ran out 550 days ago and is no longer found as active, while
            // one from 300 days ago has 3350 days left.
            const acquired = at(site.chance.number(300, 4200))
            // There are no vaccinationIds, as the vaccine was given elsewhere. The creation date
            // is the later of the vaccination and the start of the job, so no record is older than
            // the employment.
            samples.of('immunity', site, {
              name: tetanus.name,
              employeeRef: refTo('employee', employee),
              immunizationRef: tetanus,
              actualVaccinationDate: acquired,
              expectedVaccinationDate: acquired + 3650 * day,
              lastDosage: false,
              description: 'Aşı kartından',
              createdByRef: site.doctor,
              creationDate: Math.max(acquired, employee.jobStartDate),
            })
          }
          const employee = site.employeeOf()
          const { _id, name } = site.chance.pick(vaccineNames)
          const refuseDate = at(site.chance.number(5, 90), 11)
          // One refusal for each Turkish site. It has a refuseDate and no vaccinationDate, so
          // period filters and the consent form use the date of the refusal.
          samples.of(path, site, {
            name,
            employeeRef: refTo('employee', employee),
            vaccineRef: { _id, name, type: vaccineClass },
            barcodeNumber: `8690${site.chance.number(10_000_000, 99_999_999)}`,
            dosage: 1,
            ...answers,
            approve: false,
            reasonForVaccinationRefuse: 'PATIENT_REFUSES',
            refuseText: 'Aşı hakkında bilgilendirildim, yaptırmak istemiyorum.',
            refuseDate,
            dueDate: refuseDate + 365 * day,
            createdByRef: site.doctor,
            creationDate: refuseDate + 5 * minute,
          })
        }
      },
    },
  },
})

/** Stores all of it or nothing. */
function storeRows(records: Records, kind: string, rows: object[]) {
  return records.together(() => {
    // A row that fails throws out of the callback, and the rows created before it are not kept.
    // Each row is copied before it is handed over.
    const newEntities = rows.map((row) => records.create(kind, { ...row }))
    // Comes after all rows exist, since the rollback is offered for the records created and not
    // for the rows sent.
    offerRollback(records, kind, newEntities)
    return { newEntities }
  })
}
