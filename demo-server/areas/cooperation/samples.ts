/*
 * Fills the demo with cooperation records: policies, teams, meetings, drills, plans, tasks,
 * visits, appointments and indentures. Policies are added once, for the first site; the rest is
 * made site by site, and only for Turkish ones. The teams come first, because their members attend
 * the meetings and fill the emergency phone book. Visits, appointments and the indenture need the
 * site's jobs, which must be there beforehand. In calls to at, a larger number of days lies
 * further back and a negative one lies ahead.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { employeeGroups } from '../organisation/workLists.ts'
import { itemOf } from '../../seed/table.ts'
import type { StoredRecord } from '../../records/store.ts'
import { userRef } from '../../seed/accounts.ts'
import { allCompanies, indentureRef } from '../../seed/companies.ts'
import { hazardOf } from '../../seed/employees.ts'
import { at, day, minute } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'

/** Records of a company that may span several. */
const spanning = (site: Site) => ({ companyRefs: [site.companyRef] })

/**
 * The order counts: addTeams returns the members in this order, and the emergency phone book takes
 * the last three, which are the leaders of YS, ARKUR and IY.
 */
const committee = [
  ['ISV_VEK', 'CHAIR'],
  ['ISG', 'MEMBER'],
  ['ISG', 'MEMBER'],
  ['CALTEM', 'REPRESENTATIVE'],
  ['YS', 'LEADER'],
  ['ARKUR', 'LEADER'],
  ['IY', 'LEADER'],
] as const

/** The others of the emergency teams. */
const crew = [
  ['ADK', 'LEADER'],
  ['ADTE', 'LEADER'],
  ['ADTE', 'MEMBER'],
  ['YS', 'MEMBER'],
  ['ARKUR', 'MEMBER'],
  ['ADKE', 'LEADER'],
  ['ADHE', 'LEADER'],
  ['ADEKE', 'LEADER'],
] as const

/** The teams that the law wants, with their members; answers with the committee. */
function addTeams(samples: Samples, site: Site): Reference[] {
  const members = [...committee, ...crew].map(([group, role], index) => {
    // Steps of seven spread the 15 roles over the staff: with 40 employees the picks are 0, 7, 14,
    // 21, 28, 35, 2 and so on. In a small site, or one whose headcount is a multiple of seven, the
    // same person gets several roles. The site needs at least one employee.
    const member = refTo('employee', site.employees[(index * 7) % site.employees.length]!)
    samples.of('predefined-employee-group-membership', site, {
      ...spanning(site),
      groupableRef: member,
      groupId: group,
      employeeGroup: itemOf(employeeGroups, 'tr', group),
      role,
      creationDate: at(380),
    })
    return member
  })
  // The committee was spread in first, so its members are the leading entries.
  return members.slice(0, committee.length)
}

/**
 * Pairs of a topic and the decision on it. Meetings draw one pair from the first three and one
 * from the last three.
 */
const topics = [
  ['Ramak kala bildirimlerinin değerlendirilmesi', 'Bildirim yapan ekiplerin ilan panosunda duyurulması'],
  ['Geciken düzeltici faaliyetler', 'Sorumluların iki hafta içinde yeni tarih vermesi'],
  ['Acil çıkışların durumu', 'Malzeme konulan çıkışlara bariyer yapılması'],
  ['Yeni ekipmanların devreye alınması', 'Devreye almadan önce risk değerlendirmesi yapılması'],
  ['Gürültü ölçüm sonuçları', 'Kulaklık kullanımının vardiya amirlerince izlenmesi'],
  ['Yaz döneminde sıcak stresi', 'Mola sürelerinin 15 dakikaya çıkarılması'],
] as const

/** As in "05-03-2026 14:00". */
const meetingDate = (moment: number) =>
  new Date(moment)
    .toLocaleString('de', {
      timeZone: 'Europe/Istanbul',
      day: '2-digit',
      month: '2-digit',
      year: 'numeric',
      hour: '2-digit',
      minute: '2-digit',
    })
    .replace(',', '')
    .replaceAll('.', '-')

/** The committee meets every month where work is dangerous, else every other; the next date stands. */
function addMeetings(samples: Samples, site: Site, members: Reference[]): void {
  // Sites with fewer than 40 employees get no meetings.
  if (site.employees.length < 40) return
  const { chance } = site
  const interval = hazardOf(site.company) === 'HIGH' ? 30 : 60
  // Both intervals pass through 15 and end at -15, so exactly one meeting lies ahead. An interval
  // of 30 gives 13 meetings, one of 60 gives 7, numbered from the oldest.
  for (let days = 345, number = 1; days > -interval; days -= interval, number++) {
    const dueDate = at(days, 14)
    // The creation date is capped at two days ago; ten days before the coming meeting would still
    // be in the future.
    const meeting = samples.of('meeting', site, {
      ...spanning(site),
      name: `${meetingDate(dueDate)} tarihli toplantı`,
      number: String(number),
      location: 'Toplantı salonu',
      dueDate,
      endDate: dueDate + 60 * minute,
      attendeeRefs: [site.safety, site.doctor, ...members],
      agendaItems: [],
      decisions: [],
      meetingReminderEmailEnabled: true,
      nextMandatoryDate: dueDate + interval * day,
      nextMandatoryDateReason: `MEETING.NEXT_DATE_REASONS.${hazardOf(site.company)}`,
      stemmingEntityRefs: [],
      creationDate: Math.min(dueDate - 10 * day, at(2)),
    })
    const meetingRef = refTo('meeting', meeting)
    // Holds what agenda items and decisions have in common, with both references pointing to this
    // meeting. The given fields are spread last, so they win over the defaults.
    const item = (fields: Record<string, unknown>) =>
      samples.of('meeting-content-item', site, {
        ...spanning(site),
        stemmingEntityRefs: [meetingRef],
        relatedMeetingRefs: [meetingRef],
        creationDate: Math.min(dueDate, at(1)),
        ...fields,
      })
    // Drawing from separate halves keeps a meeting from having the same topic twice.
    for (const [topic, decision] of [chance.pick(topics.slice(0, 3)), chance.pick(topics.slice(3))]) {
      // The state of the agenda item follows from this: with an interval of 30, the meeting 45
      // days ago is CONCLUDED, the one 15 days ago DECIDED and the coming one TODISCUSS.
      const held = days > 0
      const agendaItem = item({
        _class: 'com.halvestor.tulan.model.meeting.MeetingAgendaItem',
        name: topic,
        description: topic,
        // What was decided at the last meeting is still being done.
        state: !held ? 'TODISCUSS' : days > interval ? 'CONCLUDED' : 'DECIDED',
      })
      // Only a held meeting has decisions. The agenda item must exist by now, because the decision
      // refers to it.
      if (held)
        item({
          _class: 'com.halvestor.tulan.model.meeting.MeetingDecision',
          name: decision,
          description: decision,
          agendaRef: refTo('meeting-content-item', agendaItem),
          dueDate: dueDate + 30 * day,
          responsible: chance.pick(members).name,
          assigneeRefs: [],
        })
    }
  }
}

/**
 * Looked up by company key. The sign of the days decides whether the drill is done: 170 is in the
 * past, -14 is still to come.
 */
const extraDrills: Record<string, [type: string, name: string, days: number]> = {
  shipyard: ['HEIGHT_RESCUE', 'Yüksekten kurtarma tatbikatı', 170],
  cold: ['CHEMICAL_EMISSION', 'Amonyak kaçağı tatbikatı', -14],
}

function addDrills(samples: Samples, site: Site): void {
  const { chance } = site
  const drills: [type: string, name: string, days: number][] = [
    ['FIRE', 'Yangın ve tahliye tatbikatı', chance.number(40, 330)],
  ]
  const extra = extraDrills[site.company.key]
  if (extra) drills.push(extra)
  for (const [type, name, days] of drills) {
    const completed = days > 0
    const dueDate = at(days, 11)
    // Aims at about 60 people: 300 employees give each a chance of 0.2, while 50 would give 1.2,
    // which is cut to 0.9.
    const attendees = site.employees.filter(() => chance.chance(Math.min(60 / site.employees.length, 0.9)))
    const people = attendees.map((employee) => refTo('employee', employee))
    // Ties the evacuation time to its target. A fast drill takes 150 to 270 seconds, under the
    // five minutes; a slow one takes 310 to 430, over them.
    const isFast = completed && chance.chance(0.7)
    // A coming drill keeps empty durations, nobody at the evacuation area and no result. Its
    // creation date is 15 days ago, whereas a past drill was created 15 days before it was held.
    samples.of('drill', site, {
      ...spanning(site),
      name,
      drillTypes: type === 'FIRE' ? ['FIRE', 'EVAC'] : [type],
      scenario: type === 'FIRE' ? 'Elektrik panosunda başlayan yangın depoya yayılır.' : `${name} senaryosu.`,
      location: site.zones[0]!.name,
      dueDate,
      completionDate: completed ? dueDate + 40 * minute : undefined,
      nextMandatoryDate: dueDate + 365 * day,
      evacuationDurationInSeconds: completed ? (isFast ? 150 : 310) + chance.number(0, 120) : '',
      evacuationCountDurationInSeconds: completed ? chance.number(60, 200) : '',
      individualCountAtLocation: people.length,
      individualCountAtEvacuationArea: completed ? people.length : 0,
      targets: [
        { name: 'Tahliye 5 dakikanın altında', successful: isFast },
        { name: 'Sayım eksiksiz', successful: completed },
      ],
      result: completed ? 'Tatbikat amacına ulaştı; kuzey çıkışındaki yönlendirme yenilenecek.' : undefined,
      completed,
      attendeeRefs: people,
      drillCallSentAttendeeRefs: completed ? people : [],
      assigneeRefs: [],
      stemmingEntityRefs: [],
      creationDate: at(Math.max(days, 0) + 15),
    })
  }
}

function addEmergencyPlan(samples: Samples, site: Site, members: Reference[]): void {
  const days = site.chance.number(60, 700)
  // Even the shortest term, 730 days, exceeds the greatest age of 700, so the next mandatory date
  // is still ahead: a plan 700 days old at a HIGH site falls due in 30 days.
  const years = { HIGH: 2, NORMAL: 4, LOW: 6 }[hazardOf(site.company)]
  samples.of('emergencyPlan', site, {
    ...spanning(site),
    name: `${site.company.name} acil durum planı`,
    dueDate: at(days),
    nextMandatoryDate: at(days - years * 365),
    meetingPoint: 'Ana giriş otoparkı',
    emergencyPhoneBooks: members.slice(-3).map((employee, index) => ({
      employee,
      responsible: index ? 'Ekip Üyesi' : 'Ekip Lideri',
      cellPhone: `53255${String(60_100 + index)}`,
    })),
    emergencyUnits: [
      { name: 'Acil Çağrı Merkezi', telefon: '112' },
      { name: 'Zehir Danışma', telefon: '114' },
      { name: 'Doğalgaz Acil', telefon: '187' },
      { name: 'Elektrik Arıza', telefon: '186' },
    ],
    stemmingEntityRefs: [],
    creationDate: at(days),
  })
}

const duties = [
  'Yıllık değerlendirme raporunun hazırlanması',
  'Çalışan temsilcisi seçiminin duyurulması',
  'Acil durum ekiplerinin güncellenmesi',
  'Ortam ölçümlerinin planlanması',
  'Periyodik kontrol tekliflerinin toplanması',
  'Eğitim ihtiyaçlarının belirlenmesi',
]

function addTasks(samples: Samples, site: Site): void {
  const { chance } = site
  for (const name of duties) {
    const days = chance.number(-45, 300)
    // Only past tasks can be completed, and about one in ten of them stays open, which leaves some
    // overdue.
    const completed = days > 0 && chance.chance(0.9)
    // A task drawn at exactly 0 days gets no due date. Completion falls two days before the due
    // day, and creation 30 days before it, or 30 days ago if the task is still to come.
    samples.of('simple-task', site, {
      name,
      state: completed ? 'Completed' : 'Open',
      assigneeRefs: [chance.chance(0.7) ? site.safety : site.doctor],
      dueDate: days === 0 ? undefined : at(days, 17),
      completionDate: completed ? at(days + 2, 16) : undefined,
      creationDate: at(Math.max(days, 0) + 30),
    })
  }
}

/** Nobody is at two sites on one day. */
const visitDayOf = ({ company }: Site) => allCompanies.indexOf(company) * 4

/** Visits of the specialist and the physician, twelve a year and some to come. */
function addVisits(samples: Samples, site: Site): void {
  const minutesPerEmployee = { HIGH: 4, NORMAL: 3, LOW: 2 }[hazardOf(site.company)]
  // Visit length is counted in half hours and kept between one and four hours. At a HIGH site, 45
  // employees need 180 minutes, so 6 half hours; 100 employees at a NORMAL site would need 10, cut
  // to 8.
  const halfHours = Math.round((site.employees.length * minutesPerEmployee) / 30)
  const durationInMilliseconds = Math.min(Math.max(halfHours, 2), 8) * 30 * minute
  // Month -1 lies ahead, so there are 13 rounds of two visits, with the physician's day offset two
  // higher than the specialist's.
  for (let month = -1; month < 12; month++)
    for (const [visitor, day, concept] of [
      [site.safety, visitDayOf(site), 'VISIT_SAFETYSPECIALIST'],
      [site.doctor, visitDayOf(site) + 2, 'VISIT_DOCTOR'],
    ] as const) {
      // Here day is the offset from the loop, not the imported length of a day.
      const dueDate = at(month * 30 + day, site.chance.number(9, 13))
      samples.of('visit', site, {
        name: `${site.company.name} ziyareti`,
        assigneeRefs: [visitor],
        relatedConcept: concept,
        dueDate,
        endDate: dueDate + durationInMilliseconds,
        durationInMilliseconds,
        completed: dueDate < Date.now(),
        createdByRef: visitor,
        creationDate: at(month * 30 + 40),
      })
    }
}

function addAppointments(samples: Samples, site: Site): void {
  // Takes only examinations that fall due within the next 20 days; overdue ones are left out.
  const due = site.employees.filter(
    ({ nextMandatoryExaminationDate: next }) => next > Date.now() && next < Date.now() + 20 * day,
  )
  // Slots are 20 minutes apart from nine o'clock, three an hour: index 2 is at 9:40 and index 3 at
  // 10:00. A site's appointments share one day, one to five days ahead depending on the company's
  // position.
  for (const [index, employee] of due.entries())
    samples.of('appointment', site, {
      name: employee.name,
      appointmentType: 'PeriodicExam',
      assigneeRefs: [site.doctor],
      employeeRef: refTo('employee', employee),
      durationInMilliseconds: 15 * minute,
      dueDate: at(-1 - (allCompanies.indexOf(site.company) % 5), 9 + Math.floor(index / 3), (index % 3) * 20),
      createdByRef: site.doctor,
      creationDate: at(3),
    })
}

/**
 * The second entry must be a key of groups, since addPolicies finds the group reference by that
 * name.
 */
const policies: [name: string, group: string][] = [
  ['İş sağlığı ve güvenliği politikası', 'Tüm üretim çalışanları'],
  ['Alkol ve madde kullanmama politikası', 'Tüm üretim çalışanları'],
  ['Yüksekte çalışma prosedürü', 'Yüksekte çalışanlar'],
  ['Gebe ve emziren çalışanlar prosedürü', 'Kadın çalışanlar'],
]

const groups: Record<string, Record<string, unknown>> = {
  'Tüm üretim çalışanları': { registrationTypes: ['EMPLOYEE'] },
  'Yüksekte çalışanlar': { skillExactList: ['Yüksekte çalışma'] },
  'Kadın çalışanlar': { gender: 'FEMALE' },
  '50 yaş üstü': { ageAfter: 50 },
}

/** Groups of employees, and what holds for them in all companies. */
function addPolicies(samples: Samples, provider: Site): void {
  // Filled by the first loop and read by the second, so the groups have to be added before the
  // policies.
  const references = new Map<string, Reference>()
  for (const [name, criteria] of Object.entries(groups)) {
    const group = samples.add('custom-employee-group', provider, {
      _class: '.CustomEmployeeQueryBasedDynamicEmployeeGroup',
      name,
      category: 'USER_CREATED_GENERAL',
      additionalEmployeeIds: [],
      query: { ids: [], companyIds: [], ...criteria },
      creationDate: at(420),
    })
    references.set(name, refTo('custom-employee-group', group))
  }
  // Creation dates are 70 days apart: 400, 330, 260 and 190 days ago.
  for (const [index, [name, group]] of policies.entries())
    samples.add('workplace-policy', provider, {
      _class: 'com.halvestor.tulan.model.policy.hr.EmployeeGroupHRPolicy',
      name,
      description: `${name} bütün işyerlerinde geçerlidir.`,
      domainContext: 'HSE',
      requirementStrategy: {
        _class: '.CustomEmployeeGroupBasedRequirementStrategy',
        dynamicGroupRefs: [references.get(group)],
      },
      creationDate: at(400 - index * 70),
    })
  for (const name of ['Yüksekte çalışma', 'Bakım duruşu', 'Yaz kampanyası', 'Yeni ekipman'])
    samples.add('tag', provider, { name, restrictToClasses: [], creationDate: at(410) })
}

function addIndenture(samples: Samples, site: Site, jobs: StoredRecord[]): void {
  // All jobs weigh the same, so four jobs get 25 each. The list must not be empty; addCooperation
  // returns early in that case.
  const weight = 100 / jobs.length
  const { _id, name } = indentureRef(site.company)
  // The term runs from 290 days ago to 75 days ahead, 365 days in all. The monthly amount grows
  // with the headcount: 100 employees give 14,500.
  samples.of('indenture', site, {
    _id,
    name,
    createdByRef: userRef('admin'),
    jobScopes: jobs.map(({ jobContract }) => {
      // This name is the contract's and hides the indenture's name inside the callback.
      const { contractScopeRef, name } = jobContract as { contractScopeRef: { _id: string }; name: string }
      return { _id: contractScopeRef._id, name, weight }
    }),
    indentureJobRefs: jobs.map((job) => ({ jobRef: refTo('job', job), weightPercentage: weight })),
    durationScope: { _class: '.TimeFramed', startDate: at(290), endDate: at(-75) },
    contractAmount: { recurral: 'MONTHLY', amount: site.employees.length * 145 },
    creationDate: at(295),
  })
}

/** Teams, meetings, drills, plans, tasks and visits of one site. */
function addCooperation(samples: Samples, site: Site, jobs: StoredRecord[]): void {
  if (site.language !== 'tr') return
  const members = addTeams(samples, site)
  addMeetings(samples, site, members)
  addDrills(samples, site)
  addEmergencyPlan(samples, site, members)
  addTasks(samples, site)
  // Without jobs there is nothing for an indenture to cover, and visits and appointments are left
  // out as well.
  if (!jobs.length) return
  addVisits(samples, site)
  addAppointments(samples, site)
  addIndenture(samples, site, jobs)
}

export default defineArea({
  seeds: {
    cooperation: {
      fill({ samples, sites }) {
        addPolicies(samples, sites[0])
        // Reads the jobs already added for the site; if they came later, the site would be treated
        // as having none.
        for (const site of sites) addCooperation(samples, site, samples.ofSite('job', site))
      },
    },
  },
})
