/*
 * Fills the demo with health records for the employees of Turkish sites. Each employee is
 * considered for a mandatory examination and for sensitive information, and then the site gets
 * clinic visits, first aid, vaccinations and, for two companies, an occupational disease. An
 * examination is stored first, and what follows from it, such as vitals, tests, permits or
 * prescriptions, refers back to it through stemmingEntityRefs. Accidents must exist beforehand, as
 * first aid is derived from them. Random draws come from the site's own chance.
 */
import { defineArea } from '../../areas.ts'
import { diagnosisRef } from './diagnoses.ts'
import { observations } from './questionnaire.ts'
import { testCodes } from './references.ts'
import { prescriptionTemplates, vaccineNames } from './medicine.ts'
import type { StoredRecord } from '../../records/store.ts'
import { sampleUserId } from '../../seed/accounts.ts'
import { companyRef } from '../../seed/companies.ts'
import { hazardOf, monthsBetweenExaminations, type Employee } from '../../seed/employees.ts'
import { at, day, minute } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'

/**
 * Gives the full class name that the examination records carry in _class.
 */
const examination = (name: string) => `com.halvestor.tulan.model.health.examination.${name}`

/** Records of one employee's health, as the physician makes them. */
const ofEmployee = (site: Site, employee: Employee, startTime: number) => ({
  employeeRef: refTo('employee', employee),
  createdByRef: site.doctor,
  assigneeRefs: [site.doctor],
  startTime,
  endTime: startTime + 10 * minute,
  creationDate: startTime,
  occuranceDate: startTime,
})

/** What is measured, and the tests that belong to an examination. */
function addFindings(samples: Samples, site: Site, employee: Employee, exam: StoredRecord): void {
  const { chance } = site
  const height = employee.gender === 'FEMALE' ? chance.number(152, 176) : chance.number(163, 192)
  // Works back from a body mass index of 20 to 31, so that weight suits height. With 170 cm and 25
  // it is 1.7² × 25 = 72.25, rounded to 72.
  const weight = Math.round((height / 100) ** 2 * chance.number(20, 31))
  const startTime = Number(exam.startTime)
  const stemmingEntityRefs = [refTo('examination', exam)]
  const [sistolicPressure, diastolicPressure] = [chance.number(105, 148), chance.number(65, 94)]
  // The index is computed again from the rounded weight: 72 / 2.89 gives 24.9. toFixed returns
  // text, hence the conversion back to a number.
  samples.of('health-vital', site, {
    ...ofEmployee(site, employee, startTime),
    stemmingEntityRefs,
    height,
    weight,
    bodyTemperature: 36 + chance.number(2, 9) / 10,
    pulseRate: chance.number(60, 92),
    sistolicPressure,
    diastolicPressure,
    bodyMassIndex: Number((weight / (height / 100) ** 2).toFixed(1)),
  })
  // Puts the same readings into the questionnaire, as text, so that the examination and the vitals
  // agree. This changes the record after it was made, so it relies on exam being the object that
  // samples.of returned.
  exam.observations = observations({
    TA: `${sistolicPressure}/${diastolicPressure}`,
    Boy: String(height),
    Kilo: String(weight),
  })
  // About a third of the examinations get a laboratory test; nothing that all of them need may
  // come after this line.
  if (!chance.chance(0.35)) return
  // The first five entries are all tests marked as frequent in the references.
  const test = chance.pick(testCodes.slice(0, 5))
  const anomalyFound = chance.chance(0.12)
  // The result comes two days after the examination, or at its start if those two days have not
  // yet passed, so a completed test has no completion date in the future.
  samples.of('healthcare/examination-test-item', site, {
    ...ofEmployee(site, employee, startTime),
    name: test.name,
    testCode: { ...test, _class: '.ExaminationTestCode' },
    dueDate: startTime,
    completed: true,
    completionDate: startTime + 2 * day < Date.now() ? startTime + 2 * day : startTime,
    value: anomalyFound ? 'Sınırda' : 'Normal',
    anomalyFound,
    state: 'COMPLETED',
    stemmingEntityRefs,
  })
}

/** The last mandatory examination, where it was within the year. */
function addMandatory(samples: Samples, site: Site, employee: Employee): void {
  const { chance, company } = site
  // The interval between examinations follows from the hazard class of the company.
  const months = monthsBetweenExaminations[hazardOf(company)]
  // The last examination is not stored, so it is reckoned back from the next one, with months of
  // 30 days. An interval of 12 months would mean 360 days.
  const last = employee.nextMandatoryExaminationDate - months * 30 * day
  // Somebody hired after that date cannot have had the examination then, so theirs is the
  // admittance examination on starting work. If the last one falls 260 days back and the job began
  // 200 days ago, it is an AdmittanceExamination of 200 days ago.
  const began = employee.jobStartDate > last
  const days = Math.round((Date.now() - (began ? employee.jobStartDate : last)) / day)
  // A date in the future gives a count below one and is skipped here as well.
  if (days < 1 || days > 365) return
  const result = chance.chance(0.07) ? 'RESTRICTED' : 'MAYWORK'
  // Between nine and ten to five, on a full ten minutes.
  const startTime = at(days, chance.number(9, 16), chance.number(0, 5) * 10)
  // State and sending depend on age: under 6 days it awaits completion, under 20 it is not yet
  // sent. One of 10 days ago is therefore COMPLETED but NOT_SENT.
  const exam = samples.of('examination', site, {
    ...ofEmployee(site, employee, startTime),
    _class: examination(began ? 'AdmittanceExamination' : 'PeriodicExamination'),
    name: began ? 'İşe Giriş Muayenesi' : 'Periyodik Muayene',
    state: days < 6 ? 'AWAITING_COMPLETION' : 'COMPLETED',
    result,
    decision: `1. '${employee.occupation}' görevinde ${result === 'MAYWORK' ? 'çalışmaya elverişlidir' : 'kısıtlamalarla çalışabilir'}.`,
    decisionCondition: '',
    diagnosisList: [],
    nextMandatoryExaminationDate: employee.nextMandatoryExaminationDate,
    ministerySendState: days < 20 ? 'NOT_SENT' : 'STEP2_SUCCESSFUL',
    stemmingEntityRefs: [],
  })
  // Comes after the examination is stored, because the vitals and tests refer to it.
  addFindings(samples, site, employee, exam)
  // A restricted employee is always denied one activity; of the others about one in eight gets an
  // approval.
  if (result === 'RESTRICTED') addPermit(samples, site, employee, exam, 'DENIED')
  else if (chance.chance(0.12)) addPermit(samples, site, employee, exam, 'APPROVED')
}

/**
 * Rows of activities in references.ts, with id, Turkish name and group id. They must match that
 * table.
 */
const permits = [
  ['HIGH_WORK', 'Yüksekte çalışma', 'HEIGHT'],
  ['FORKLIFT', 'Forklift kullanma', 'VEHICLE'],
  ['NIGHT_SHIFT', 'Gece vardiyasında çalışma', 'TIME'],
] as const

function addPermit(
  samples: Samples,
  site: Site,
  employee: Employee,
  exam: StoredRecord,
  approvalStatus: 'APPROVED' | 'DENIED',
): void {
  const [dutyId, name, groupId] = site.chance.pick(permits)
  const startDate = Number(exam.startTime)
  // The permit holds from the examination until the next mandatory one, when fitness is judged
  // again.
  samples.of('activity-permission', site, {
    _class: '.ActivityPermission',
    name,
    dutyId,
    groupId,
    employeeRef: refTo('employee', employee),
    approvalStatus,
    durationScope: { _class: '.TimeFramed', startDate, endDate: employee.nextMandatoryExaminationDate },
    stemmingEntityRefs: [refTo('examination', exam)],
    createdByRef: site.doctor,
    creationDate: startDate,
  })
}

/**
 * The columns are the diagnosis code, the complaint code from the references, the complaint as
 * text and the story. The diagnosis code also selects the prescription template, and L23 is the
 * one that counts as work-related.
 */
const visits = [
  ['J06', 'COUGH', 'Öksürük', 'Üç gündür öksürük ve halsizlik'],
  ['M54.5', 'BACK_PAIN', 'Bel ağrısı', 'Yük kaldırdıktan sonra bel ağrısı'],
  ['R51', 'HEADACHE', 'Baş ağrısı', 'Vardiya sonunda baş ağrısı'],
  ['K29', 'STOMACH', 'Mide ağrısı', 'Aç karnına mide yanması'],
  ['L23', 'BURN', 'Ciltte kızarıklık', 'Eldiven değişiminden sonra kaşıntı'],
] as const

/** Somebody comes to the clinic; some leave with a prescription, a few with days off or a referral. */
function addClinicVisit(samples: Samples, site: Site): void {
  const { chance } = site
  const employee = site.employeeOf()
  const [diagnosis, complaintId, complaint, story] = chance.pick(visits)
  const startTime = at(chance.number(1, 360), chance.number(9, 16), chance.number(0, 5) * 10)
  // One list for the examination and all that comes of it, so the diagnoses agree.
  const diagnosisList = [{ diagnosisRef: diagnosisRef(diagnosis), diagnosisSource: 'ICD10' }]
  const exam = samples.of('examination', site, {
    ...ofEmployee(site, employee, startTime),
    _class: examination('AdHocExamination'),
    name: 'Poliklinik Muayene',
    state: 'COMPLETED',
    examinationReason: 'GENERAL_EXAMINATION',
    complaint,
    codedComplaints: [{ _id: complaintId, name: complaint }],
    story,
    clinicalFindingList: [],
    diagnosisList,
    workRelated: diagnosis === 'L23',
    ministerySendState: 'NOT_APPLICABLE',
  })
  // What the prescription, the report and the referral share. They are drawn independently, so one
  // visit may lead to all three or to none.
  const common = {
    ...ofEmployee(site, employee, startTime),
    state: 'COMPLETED',
    diagnosisList,
    stemmingEntityRefs: [refTo('examination', exam)],
  }
  // Template ids end with the diagnosis code they are meant for. A diagnosis without a template
  // gets no prescription.
  const template = prescriptionTemplates.find(({ _id }) => _id.endsWith(diagnosis))
  if (template && chance.chance(0.6))
    samples.of('prescription', site, {
      ...common,
      identifier: `P${chance.number(100_000, 999_999)}`,
      examinationRef: common.stemmingEntityRefs[0],
      items: template.items,
      prescriptionDiagnosis: diagnosisList,
      medulaInfo: { medulaState: 'SENT_SUCCESSFUL', goingToBeSent: true, medulaTransactions: [] },
    })
  if (chance.chance(0.15)) {
    const days = chance.number(1, 2)
    // The first day off is the day of the visit and endDate is the last one. For two days, endDate
    // is one day after the visit and work starts again two days after it.
    samples.of('examinationReport', site, {
      ...common,
      name: 'Muayene Raporu',
      relatedAbstractExaminationRef: refTo('examination', exam),
      beginDate: startTime,
      endDate: startTime + (days - 1) * day,
      workStartDate: startTime + days * day,
      autoCalculateInput: true,
      durationInDays: days,
      decision: 'MAYWORK',
      examinationReportContext: 'STD_EXAMINATION',
      doctorName: site.doctor.name,
      givenOrganization: 'İşyeri sağlık birimi',
      external: false,
    })
  }
  if (chance.chance(0.08))
    samples.of('healthcare/examination-referral', site, {
      ...common,
      name: 'Hastaneye sevk',
      referralDate: startTime,
      policlinic: { _id: 'ORTHOPAEDICS', name: 'Ortopedi ve travmatoloji' },
      referredToInstitution: { _id: 'KOCAELI', name: 'Kocaeli Şehir Hastanesi' },
      readmittanceDone: true,
      readmittanceDate: startTime + 3 * day,
    })
}

/** First aid after an accident, which the infirmary keeps too. */
function addInterventions(samples: Samples, site: Site): void {
  const incidents = samples.ofSite('incident', site)
  for (const incident of incidents) {
    // Takes the first person of the accident; an incident without any relationship would make this
    // throw.
    const [{ employeeRef }] = incident.employeeRelationships as [{ employeeRef: { type: string } }]
    // Others than employees have no health record here, and about four in ten accidents of
    // employees go without first aid.
    if (employeeRef.type !== 'EMPLOYEE' || !site.chance.chance(0.6)) continue
    const startTime = Number(incident.date) + 15 * minute
    // Care begins a quarter of an hour after the accident and takes 20 minutes. The complaint and
    // the procedure are the same for all, with ids from the references.
    samples.of('healthcare/intervention', site, {
      name: 'Revir müdahalesi',
      employeeRef,
      createdByRef: site.doctor,
      assigneeRefs: [site.doctor],
      startTime,
      endTime: startTime + 20 * minute,
      occuranceDate: startTime,
      creationDate: startTime,
      complaints: [{ _id: 'CUT', name: 'Kesik' }],
      story: incident.name,
      diagnosisList: [],
      procedures: [{ _id: 'DRESSING', name: 'Pansuman' }],
      description: 'Yara temizlendi ve kapatıldı.',
      stemmingEntityRefs: [refTo('incident', incident)],
    })
  }
}

function addVaccinations(samples: Samples, site: Site): void {
  const { chance } = site
  // The draw is made per employee, so the number of vaccinated people varies around 12 percent.
  for (const employee of site.employees.filter(() => chance.chance(0.12))) {
    // The immunization is split off because it belongs to the immunity record, not to the vaccine
    // reference.
    const { immunizationRef, ...vaccine } = chance.pick(vaccineNames)
    // At most 350 days back, so the next dose, due after 365 days, still lies ahead.
    const days = chance.number(10, 350)
    const given = at(days, 11)
    const vaccination = samples.of('vaccination', site, {
      ...ofEmployee(site, employee, given),
      name: vaccine.name,
      vaccineRef: { ...vaccine, type: 'com.halvestor.tulan.model.health.vaccination.Vaccine' },
      barcodeNumber: `8690${chance.number(10_000_000, 99_999_999)}`,
      dosage: 1,
      lotNumber: `L${chance.number(1000, 9999)}`,
      vaccinationMethod: 'IM',
      vaccinationBodyArea: chance.pick(['LA', 'RA']),
      approve: true,
      vaccinationDate: given,
      dueDate: given + 365 * day,
    })
    // Made second, because it needs the id of the vaccination. Its expected date equals the due
    // date there.
    samples.of('immunity', site, {
      employeeRef: refTo('employee', employee),
      immunizationRef,
      actualVaccinationDate: given,
      expectedVaccinationDate: given + 365 * day,
      lastDosage: false,
      vaccinationIds: [vaccination._id],
      createdByRef: site.doctor,
      creationDate: given,
    })
  }
}

/** What only the health unit may know of a person. */
function addSensitive(samples: Samples, site: Site, employee: Employee): void {
  const { riskGroupIds, chronicDiseaseRefs } = employee
  // Employees with neither a risk group nor a chronic disease get no record at all.
  if (!riskGroupIds.length && !chronicDiseaseRefs.length) return
  // The risk groups become an object with the value true under each id, so two groups give two
  // keys and none gives an empty object.
  samples.of('sensitive-info', site, {
    employeeRef: refTo('employee', employee),
    properties: Object.fromEntries(riskGroupIds.map((id) => [id, true])),
    medicalInfo: {
      allergies: [],
      familyMemberHistories: [],
      chronicDiseaseDiagnosii: chronicDiseaseRefs.map((diagnosisRef) => ({ diagnosisRef })),
    },
    createdByRef: site.doctor,
    creationDate: employee.jobStartDate,
  })
}

/** Examinations, visits to the clinic and vaccinations of one site. */
function addHealthRecords(samples: Samples, site: Site): void {
  // The texts of these records are in Turkish, so sites of another language get none.
  if (site.language !== 'tr') return
  for (const employee of site.employees) {
    addMandatory(samples, site, employee)
    addSensitive(samples, site, employee)
  }
  // One visit per four employees, rounded up: for 10 the limit is 2.5, so the loop runs for 0, 1
  // and 2. Visits draw their own employee, so somebody may come twice.
  for (let visit = 0; visit < site.employees.length * 0.25; visit++) addClinicVisit(samples, site)
  addInterventions(samples, site)
  addVaccinations(samples, site)
  // One case each at these two companies. returnToWork.ts reads finalDiagnosisDate from it to
  // place the assessment 20 days later.
  if (site.company.key === 'metal' || site.company.key === 'textile')
    samples.of('occupational-disease', site, {
      name: diagnosisRef('H83.3').name,
      employeeRef: refTo('employee', site.employeeOf()),
      occupationalDiagnosis: diagnosisRef('H83.3'),
      finalDiagnosisDate: at(160),
      createdByRef: site.doctor,
      creationDate: at(158),
      stemmingEntityRefs: [],
    })
}

export default defineArea({
  seeds: {
    health: {
      after: ['incidents'],
      fill({ samples, sites, store }) {
        // The account must already be in the store, as the assertion takes it for granted.
        const nurse = store.get('user', sampleUserId('nurse'))!
        const served = sites.filter(({ doctor }) => doctor._id === sampleUserId('doctor'))
        // Gives the nurse the companies of the sites that the sample doctor serves, whatever their
        // language. The other fields are kept by the spread, while an earlier companyRefs is
        // replaced.
        store.put('user', { ...nurse, companyRefs: served.map(({ company }) => companyRef(company)) })
        for (const site of sites) addHealthRecords(samples, site)
      },
    },
  },
})
