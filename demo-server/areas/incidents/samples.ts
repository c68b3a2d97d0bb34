/*
 * Makes up a year of safety records for each site, with the follow-up that belongs to them. One
 * pass per site stores accidents first, then the grave ones that match the company, near misses,
 * findings, the walks that gathered those findings, and last the risks and suggestions. An
 * occasion carries a hazard, a department and an age in days, and the builders turn it into a
 * record whose texts, scoring and place come from those three. Records refer to one another, so
 * the one referred to has to be stored first; where two point at each other, the second reference
 * is written back afterwards.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { bodyParts, contactModes, injuryTypes } from './references.ts'
import { itemOf } from '../../seed/table.ts'
import type { StoredRecord } from '../../records/store.ts'
import { addAction, hazardsAt, moment, occasionsOf, placeOf, scoring, type Occasion } from './actions.ts'
import { hazardOf } from '../../seed/employees.ts'
import { at, day, minute } from '../../seed/random.ts'
import { addRisks, addSuggestions } from './risks.ts'
import { addAnalysis } from './rootCauses.ts'
import { accidentAnalyses, graveAnalyses } from './sampleCauses.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'

/** Eleven months ago to now: accidents rose until a campaign began, and people report more since. */
const accidentTrend = [1.1, 1.2, 1.4, 1.7, 1.9, 1.6, 1.3, 1, 0.8, 0.6, 0.5, 0.4]
/**
 * Holds twelve monthly factors like the list above, oldest first. Reports rise from 0.4 to 1.5
 * while accidents drop from their peak of 1.9 to 0.4, so the two curves cross between the sixth
 * and the eighth month.
 */
const reportTrend = [0.4, 0.4, 0.5, 0.6, 0.8, 1, 1.2, 1.3, 1.4, 1.5, 1.5, 1.4]
/** Accidents a year and employee, by hazard class. */
const accidentRate = { HIGH: 0.1, NORMAL: 0.07, LOW: 0.05 }

/** Accidents that people still talk about, with what followed. */
const grave = [
  {
    company: 'shipyard',
    danger: 'İskeleden düşme',
    days: 205,
    lostDays: 45,
    stop: 'Kızak 1 iskelelerinde çalışmanın durdurulması',
    restart: 'Bütün iskelelerin kontrol edilip etiketlenmesi',
    stoppedFor: 3,
  },
  {
    company: 'foundry',
    danger: 'Ergimiş metal sıçraması',
    days: 48,
    lostDays: 31,
    stop: 'İndüksiyon ocağı 2 önünde şarjın durdurulması',
    restart: 'Hurda kurutma istasyonunun devreye alınması',
    stoppedFor: undefined,
  },
]

/** Who was hurt: now and then somebody of a subcontractor. */
function affectedPerson(samples: Samples, site: Site, department: string) {
  const { chance } = site
  // The samples are shared by the sites, so the filter keeps only people whose workplace is this
  // one.
  const guests = samples
    .all('subcontractor-employee')
    .filter(({ workplaceId }) => workplaceId === site.companyRef._id)
  // A site without guests skips the draw altogether. Otherwise about one accident in eight hits a
  // guest, and the firm returned with them ends up in the incident's `stemmingEntityRefs`; for an
  // own employee `firm` stays undefined and that list is empty.
  if (guests.length && chance.chance(0.12)) {
    const guest = chance.pick(guests)
    return {
      affectedPersonType: 'SUBCONTRACTOR',
      employeeRef: refTo('subcontractor-employee', guest),
      occupation: guest.occupation,
      firm: guest.subcontractorRef as Reference,
    }
  }
  const employee = site.employeeOf(department)
  return {
    affectedPersonType: 'EMPLOYEE',
    employeeRef: refTo('employee', employee),
    occupation: employee.occupation,
    firm: undefined,
  }
}

/**
 * Draws a colleague from the same department. If the draw hits the person who was hurt, the first
 * other employee of the site steps in, whatever their department, because nobody may witness their
 * own accident. With no other employee the list is empty.
 */
function witnessesOf(site: Site, department: string, affected: Reference, finding: string) {
  const colleague = site.employeeOf(department)
  const witness =
    colleague._id === affected._id ? site.employees.find(({ _id }) => _id !== affected._id) : colleague
  const opening = site.language === 'tr' ? 'Hemen yanında çalışıyordum.' : 'I was working close by.'
  return witness ? [{ employeeRef: refTo('employee', witness), testimony: `${opening} ${finding}.` }] : []
}

/**
 * Works from the age of the accident in days. Without lost days there is neither a due date nor a
 * state. Otherwise the investigation is due thirty days after the accident: one from 48 days ago
 * was due 18 days ago and, being past 45, counts as investigated. From 21 to 45 days it is under
 * way, and up to 20 it still waits.
 */
function investigationOf(days: number, lostDays: number) {
  if (!lostDays) return { investigationRequired: false }
  const state = days > 45 ? 'INVESTIGATED' : days > 20 ? 'UNDER_INVESTIGATION' : 'AWAITING_INVESTIGATION'
  return { investigationRequired: true, investigationDueDate: at(days - 30, 17), state }
}

/**
 * The lost days decide how grave the record looks: above 0 an investigation, above 2 medical
 * treatment, above 5 a team lead and root causes, above 10 a serious injury and financial loss.
 * Seven lost days thus give a minor injury that still needs its root causes. The stored record is
 * returned because actions, inquiries and work stops refer to it.
 */
function addIncident(
  samples: Samples,
  site: Site,
  { hazard, department, days }: Occasion,
  lostDays: number,
): StoredRecord {
  const { chance, language } = site
  // The order of the three matters: each is looked up in its own reference list, in the language
  // of the site.
  const [type, part, contact] = hazard.injury
  const { firm, affectedPersonType, employeeRef, occupation } = affectedPerson(samples, site, department)
  const date = moment(site, days)
  const place = placeOf(site, department)
  return samples.of('incident', site, {
    name: hazard.incident,
    description:
      language === 'tr'
        ? `${department} bölümünde ${hazard.incident.toLocaleLowerCase('tr')}. İlk müdahale revirde yapıldı.`
        : `${hazard.incident} in ${department}. First aid was given on site.`,
    jobBeingDone: occupation,
    date,
    creationDate: date + chance.number(1, 20) * 60 * minute,
    ...place,
    zoneRef: place.zoneRefs[0],
    relatedMachineryRefs: [],
    affectedPersonType,
    employeeRelationships: [
      {
        employeeRef,
        occupation,
        harmType: 'INJURY',
        injuryType: itemOf(injuryTypes, language, type),
        affectedBodyPart: itemOf(bodyParts, language, part),
        contactModeOfInjury: itemOf(contactModes, language, contact),
        severity: lostDays > 10 ? 'SERIOUS' : 'MINOR',
        result: lostDays > 10 ? 'SERIOUSINJURY' : 'MINORINJURY',
        injuryOrIllnessReason: hazard.danger,
        firstAidRequired: true,
        medicalInterventionDone: lostDays > 2,
        daysAwayFromWorkPresent: lostDays > 0,
        daysAwayFromWork: lostDays,
        leave: lostDays > 0,
        leaveDays: lostDays,
        fatalityPresent: false,
        jobRotation: String(chance.number(1, 3)),
      },
    ],
    witnessRelationships: witnessesOf(site, department, employeeRef, hazard.finding),
    lostDays,
    ...investigationOf(days, lostDays),
    investigationTeamMembers: lostDays > 5 ? [{ predefinedPersonRef: site.safety, role: 'TEAM_LEAD' }] : [],
    rootCauseIsRequired: lostDays > 5,
    duringRoutineWork: chance.chance(0.8),
    financialLossPresent: lostDays > 10,
    restrictedWork: false,
    cameraRecord: chance.chance(0.3),
    processSpecifiedInRiskAssessment: true,
    processDoneAccordingToRiskAssessment: !hazard.behaviour,
    realization: 'REALIZED',
    relatedPreventiveRefs: [],
    stemmingEntityRefs: firm ? [firm] : [],
  })
}

/** What a serious accident brings along: causes, evidence, costs and a course of events. */
function addInquiry(
  samples: Samples,
  site: Site,
  incident: StoredRecord,
  causes = accidentAnalyses[site.language],
): void {
  // The default for `causes` steps in only when the argument is undefined, so a grave danger
  // without an entry in `graveAnalyses` gets the general analysis in the site's language.
  addAnalysis(samples, site, ['incident', incident], causes)
  const owner = refTo('incident', incident)
  const date = Number(incident.date)
  const turkish = site.language === 'tr'
  samples.of('evidence', site, {
    name: turkish ? 'Olay yeri fotoğrafları' : 'Photos of the place',
    description: turkish ? 'Olay yerinin ve ekipmanın fotoğrafları' : 'Photos of the place and the equipment',
    date,
    creationDate: date + day,
    evidenceOwnerRef: owner,
  })
  // The cost is dated ten days after the accident, or on the day itself if those ten days have not
  // passed yet, so that no expense lies in the future. At 2400 a lost day, 45 days come to
  // 108,000.
  samples.of('expenditure', site, {
    name: turkish ? 'Tedavi ve üretim kaybı' : 'Treatment and lost production',
    date: date + 10 * day < Date.now() ? date + 10 * day : date,
    creationDate: date + day,
    categoryRef: { _id: 'TREATMENT', name: turkish ? 'Tedavi giderleri' : 'Medical treatment' },
    amount: Number(incident.lostDays) * 2400,
    relatedEntityRef: owner,
  })
  const course = turkish
    ? ['Vardiya başladı', 'Olay meydana geldi', 'Ambulans geldi']
    : ['The shift began', 'It happened', 'The ambulance arrived']
  // The middle step has index 1 and falls on the accident itself, the others 25 minutes before and
  // after it. A step added in front would push the accident off its own time.
  for (const [index, description] of course.entries())
    samples.of('timeline-item', site, {
      description,
      eventDate: date + (index - 1) * 25 * minute,
      creationDate: date + day,
      relatedEntityRef: owner,
    })
}

/**
 * The age sets the state: past 60 days a near miss is completed, and in between it is open. Under
 * 8 days about half still await approval, and only for these is the extra draw made.
 */
function addNearMiss(samples: Samples, site: Site, occasion: Occasion): StoredRecord {
  const { hazard, department, days } = occasion
  const { chance } = site
  const date = moment(site, days)
  const reporter = refTo('employee', site.employeeOf(department))
  return samples.of('near-miss', site, {
    name: hazard.nearMiss,
    description: `${hazard.nearMiss}. ${hazard.danger}.`,
    date,
    creationDate: date + 30 * minute,
    state: days < 8 && chance.chance(0.5) ? 'AwaitingApproval' : days > 60 ? 'Completed' : 'Open',
    ...placeOf(site, department),
    affectedPersonType: 'EMPLOYEE',
    predefinedPerson: reporter,
    riskScoring: scoring(hazard),
    rootCauseIsRequired: false,
    stemmingEntityRefs: [],
    supervisingUserRef: site.safety,
    assigneeRefs: [site.safety],
    ...reportedBy(site),
  })
}

/**
 * A single draw picks channel and origin together, so the app always goes with an employee and the
 * web with a managing user. It is a constant declared below its first use, which works because the
 * functions that call it run after the module has loaded.
 */
const reportedBy = ({ chance }: Site) =>
  chance.chance(0.5)
    ? { channel: 'MOBILE_APP', origin: 'EMPLOYEE' }
    : { channel: 'WEB', origin: 'MANAGING_USER' }

/**
 * One draw from 1 to 100 is cut into shares that depend on age. Past 75 days about 92 in 100 are
 * completed and the rest open. From 26 to 75 days it is 45 completed, 30 planned and 25 open.
 * Newer ones are never completed: 40 open, 25 planned, 25 awaiting approval and 10 refused.
 */
function findingState({ chance }: Site, days: number): string {
  const share = chance.number(1, 100)
  if (days > 75) return share > 8 ? 'Completed' : 'Open'
  if (days > 25) return share > 55 ? 'Completed' : share > 25 ? 'ActionPlanned' : 'Open'
  return share > 60 ? 'Open' : share > 35 ? 'ActionPlanned' : share > 10 ? 'AwaitingApproval' : 'Refused'
}

/**
 * A completed finding was closed 5 to 40 days after it was made, but at the latest one day ago:
 * found 28 days ago with a draw of 40, the difference of -12 is raised to 1. Without that floor
 * the completion could lie in the future.
 */
function addFinding(samples: Samples, site: Site, occasion: Occasion): StoredRecord {
  const { hazard, department, days } = occasion
  const findingDate = moment(site, days)
  const state = findingState(site, days)
  const completed = state === 'Completed'
  const { chance } = site
  const finding = samples.of('non-conformity', site, {
    name: hazard.finding,
    description: `${hazard.finding}. ${hazard.danger}.`,
    correction: chance.chance(0.3) ? hazard.action : undefined,
    ncrType: hazard.behaviour ? 'UNSAFE_BEHAVIOR' : 'UNSAFE_CONDITION',
    domainContext: 'HSE',
    state,
    findingDate,
    creationDate: findingDate + 20 * minute,
    completionDate: completed ? at(Math.max(days - chance.number(5, 40), 1), 16) : undefined,
    completedByRef: completed ? site.safety : undefined,
    reportedByRef: refTo('employee', site.employeeOf(department)),
    supervisingUserRef: site.safety,
    ...placeOf(site, department),
    relatedMachineryRefs: [],
    riskScoring: scoring(hazard),
    rootCauseIsRequired: false,
    stemmingEntityRefs: [],
    ...reportedBy(site),
  })
  // A planned action must exist, while a completed finding has one in about three cases out of
  // ten. The action names the finding as its source, so the finding is stored first and its own
  // reference filled in after. This replaces the whole list, so it has to happen before `addWalks`
  // appends to it.
  if (state === 'ActionPlanned' || (completed && chance.chance(0.3))) {
    const action = addAction(samples, site, occasion, [['non-conformity', finding]])
    finding.stemmingEntityRefs = [refTo('preventive', action)]
  }
  return finding
}

/** One walk through the site a quarter, which takes along what was found that month. */
function addWalks(samples: Samples, site: Site, findings: { days: number; record: StoredRecord }[]): void {
  // Each walk takes findings less than 15 days away from it, on either side. The walks are 90 days
  // apart, so a finding belongs to one walk at most, and those between the windows to none.
  for (const days of [300, 210, 120, 30]) {
    const date = at(days, 0)
    const found = findings.filter((one) => Math.abs(one.days - days) < 15).map(({ record }) => record)
    if (!found.length) continue
    // A Turkish date such as 07.03.2025 becomes 07-03-2025, for sites of either language.
    const dated = new Intl.DateTimeFormat('tr').format(date).replaceAll('.', '-')
    const walk = samples.of('non-conformity-set', site, {
      companyRef: undefined,
      companyRefs: [site.companyRef],
      name: `${dated} ${site.language === 'tr' ? 'tarihli saha denetimi' : 'site inspection'}`,
      dateOfAudit: date,
      creationDate: at(days, 10),
      zoneRefs: site.zones.slice(0, 2),
      attendeeRefs: [site.safety, refTo('employee', site.employeeOf())],
      riskAssessmentMethod: 'MATRIX',
      ncrRefs: found.map((one) => refTo('non-conformity', one)),
      saved: true,
    })
    // Appends, because a finding may already refer to its action and has to keep that reference
    // beside the walk.
    for (const one of found) (one.stemmingEntityRefs as Reference[]).push(refTo('non-conformity-set', walk))
  }
}

/** A grave accident stops the work until its cause is gone. */
function addGraveIncidents(samples: Samples, site: Site): void {
  for (const { company, danger, days, lostDays, stop, restart, stoppedFor } of grave) {
    if (company !== site.company.key) continue
    // The danger text is the key: it must match a hazard of this company letter for letter, and
    // also the key in `graveAnalyses`. If no hazard matches, the destructuring throws and the seed
    // stops here.
    const { hazard, departments } = hazardsAt(site).find((one) => one.hazard.danger === danger)!
    const occasion = { hazard, department: departments[0]!, days }
    const incident = addIncident(samples, site, occasion, lostDays)
    addInquiry(samples, site, incident, graveAnalyses[danger])
    const stopDate = Number(incident.date) + 20 * minute
    // A stop with `stoppedFor` 3 is resumed three days after it began. Where that is undefined,
    // `resumeDate` is undefined too and the order still stands, so state, flag and date agree.
    const stopRecord = samples.of('work-stop', site, {
      name: stop,
      description: `${stop}: ${String(incident.description)}`,
      sourceContext: 'INCIDENT',
      triggeringEntityRef: refTo('incident', incident),
      immediateDanger: true,
      restartCondition: restart,
      stopDate,
      resumeDateSet: !!stoppedFor,
      resumeDate: stoppedFor && stopDate + stoppedFor * day,
      state: stoppedFor ? 'RESUMED' : 'STOPPED',
      creationDate: stopDate,
      relatedToSubcontractor: false,
      riskScoring: scoring(hazard),
      ...placeOf(site, departments[0]!),
      stemmingEntityRefs: [refTo('incident', incident)],
    })
    addAction(samples, site, occasion, [
      ['incident', incident],
      ['work-stop', stopRecord],
    ])
  }
}

/** A year of accidents, near misses and findings at one site, with what was done about them. */
function addSafetyRecords(samples: Samples, site: Site): void {
  // A hundred employees in the NORMAL class give about 7 accidents a year, and from that 7 × 2 + 2
  // = 16 near misses and 7 × 3 + 8 = 29 findings. The fixed additions leave even a very small site
  // with some reports to ask for.
  const aYear = site.employees.length * accidentRate[hazardOf(site.company)]
  for (const occasion of occasionsOf(site, aYear, accidentTrend)) {
    const { lostDays: usual } = occasion.hazard
    // Close to half the accidents cost no time. The others vary around the usual number but keep
    // at least one day: a usual 1 with a draw of -2 would give -1, and zero would read as no lost
    // time at all.
    const lostDays = site.chance.chance(0.45) ? 0 : Math.max(1, usual + site.chance.number(-2, 4))
    const incident = addIncident(samples, site, occasion, lostDays)
    // This is the same limit at which `addIncident` calls an injury serious; the two have to move
    // together.
    if (lostDays > 10) addInquiry(samples, site, incident)
    if (lostDays) addAction(samples, site, occasion, [['incident', incident]])
  }
  addGraveIncidents(samples, site)
  for (const occasion of occasionsOf(site, aYear * 2 + 2, reportTrend)) addNearMiss(samples, site, occasion)
  // The findings are all stored while the arguments of `addWalks` are built, before the first walk
  // looks at them. Their age travels beside the record because the walks choose by it.
  const findings = occasionsOf(site, aYear * 3 + 8, reportTrend)
  addWalks(
    samples,
    site,
    findings.map((occasion) => ({ days: occasion.days, record: addFinding(samples, site, occasion) })),
  )
  addRisks(samples, site)
  addSuggestions(samples, site)
}

export default defineArea({
  seeds: {
    incidents: {
      fill({ samples, sites }) {
        for (const site of sites) addSafetyRecords(samples, site)
      },
    },
  },
})
