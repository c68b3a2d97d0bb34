/*
 * Fills the demo store with five subcontractor firms and what hangs from them: people, at most one
 * machine per firm, jobs and the documents those jobs ask for. The `firms` table drives it, and
 * `addSubcontractors` walks it in order. A firm is created first, then its people, machine and
 * jobs, because each later record refers to earlier ones. Firms, people and machines are added at
 * the first site, while a job goes to the site whose company key it names.
 */
import { defineArea } from '../../areas.ts'
import type { Reference, User } from '../../context.ts'
import { machineryType } from '../equipment/references.ts'
import { findPlace } from '../organisation/placeLists.ts'
import { documentCategoriesIn } from '../general/systemLists.ts'
import { naceCodes } from '../organisation/workLists.ts'
import type { Store } from '../../records/store.ts'
import { sampleUserId, userRef } from '../../seed/accounts.ts'
import { at, day } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'

/**
 * One row of the table below. `people` is split at a comma followed by a space, so a name can't
 * contain that pair. `jobs` needs at least one entry, because the first one decides where the
 * firm's people are based. Days count backwards from now, so a start of 20 and an end of -25 mean
 * begun 20 days ago and due in 25.
 */
interface Firm {
  name: string
  /**
   * Has to equal an `_id` in `naceCodes`; the lookup takes a hit for granted and reads its name.
   */
  nace: string
  score: number
  /**
   * Left out, the firm is not prohibited. When true, its people and machine take over the state
   * too.
   */
  prohibited?: boolean
  place: [province: string, district: string]
  people: string
  occupation: string
  /**
   * Key given to `machineryType`; a firm without it gets no machine, and its jobs list none.
   */
  machine?: string
  /** Work at a company: name, state, days ago of start and end. */
  jobs: [company: string, name: string, state: string, start: number, end: number][]
}

/**
 * The position in this list feeds creation dates, business numbers, unique names, serial numbers
 * and phone numbers, so a firm inserted in the middle changes those of the firms after it. The
 * first entry is also the one that the representative's account is tied to.
 */
const firms: Firm[] = [
  {
    name: 'Zielonka Çelik Montaj',
    nace: '25.62.01',
    score: 86,
    place: ['Kocaeli', 'Gebze'],
    people: 'Marek Zielonka, Tomasz Wilk, Halil Sönmezer, Recep Yıldırgan, Cihan Koçdemir, Piotr Lewan',
    occupation: 'Çelik montajcı',
    machine: '205',
    jobs: [
      ['metal', 'Üretim Holü A çatı takviyesi', 'IN_PROGRESS', 20, -25],
      ['shipyard', 'Kızak 1 platform montajı', 'COMPLETED', 240, 180],
    ],
  },
  {
    name: 'Aksu İskele',
    nace: '43.99.02',
    score: 58,
    place: ['İstanbul', 'Tuzla'],
    people: 'Bekir Aksu, Sinan Oruçlu, Yasin Demirkol, Ferhat Günaltay, Adem Kirazlı',
    occupation: 'İskele kurulum elemanı',
    machine: '501',
    jobs: [
      ['shipyard', 'Blok montaj sahası iskele kurulumu', 'IN_PROGRESS', 60, -40],
      ['construction', 'A Blok cephe iskelesi', 'AWAITING_APPROVAL', -6, -70],
      ['textile', 'Boya holü iskelesi', 'REJECTED', -4, -30],
    ],
  },
  {
    name: 'Pırıl Endüstriyel Temizlik',
    nace: '81.22.03',
    score: 74,
    place: ['Bursa', 'Nilüfer'],
    people: 'Nurgül Pırıl, Sevim Atalay, Hatice Örsel, Zeki Balkan',
    occupation: 'Endüstriyel temizlik görevlisi',
    jobs: [
      ['automotive', 'Boyahane kabin temizliği', 'IN_PROGRESS', 150, -200],
      ['food', 'Silo iç temizliği', 'APPROVED', -3, -10],
    ],
  },
  {
    name: 'Volta Elektrik Taahhüt',
    nace: '43.21.01',
    score: 91,
    place: ['İzmir', 'Bornova'],
    people: 'Gürkan Voltacı, Merih Sarp, Andrei Pop, Taner Işıkol',
    occupation: 'Elektrikçi',
    jobs: [
      ['foundry', 'Ocak panolarının yenilenmesi', 'AWAITING_FOR_INITIAL_INPUT', -12, -40],
      ['textile', 'Trafo bakımı', 'COMPLETED', 95, 90],
      ['food', 'Soğuk hava deposu aydınlatması', 'AWAITING_FOR_JOB_DEFINITION', -15, -30],
    ],
  },
  {
    name: 'Dağaşan Vinç Hizmetleri',
    nace: '43.99.02',
    score: 35,
    prohibited: true,
    place: ['Kocaeli', 'İzmit'],
    people: 'Selami Dağaşan, Orhan Teke',
    occupation: 'Vinç operatörü',
    machine: '203',
    jobs: [['shipyard', 'Ağır blok kaldırma', 'CANCELED', 130, 125]],
  },
]

/**
 * Serves as both lookup and filter: a category whose id is not a key here is left out of every
 * seeded job's requirements.
 */
const scopeOf = new Map([
  ['RC121', 'PER_JOB'],
  ['RC122', 'PER_JOB'],
  ['RC101', 'PER_EMPLOYEE'],
  ['RC102', 'PER_EMPLOYEE'],
  ['RC103', 'PER_EMPLOYEE'],
  ['RC111', 'PER_MACHINERY'],
])

/**
 * `days` counts back from now. The calls below pass 125, the day on which the prohibited firm's
 * cancelled job was due to end.
 */
const prohibition = (days: number) => ({
  prohibitionReasonDescription: 'Belgesiz operatörle çalışma',
  prohibitionStartDate: at(days),
  prohibitedByRef: userRef('admin'),
})

/** Documents that a job asks for, as far as they have been handed in and looked at. */
function requiredDocuments(site: Site, state: string, people: Reference[], machines: Reference[]) {
  // The random choices below come from the generator that the site carries.
  const { chance } = site
  // In these three states the documents that exist are all approved. In other states, such as
  // CANCELED, a document may also be waiting or denied. The same list decides `approvedByRef` of
  // the job further down, so the two should change together.
  const decided = ['APPROVED', 'IN_PROGRESS', 'COMPLETED'].includes(state)
  // A job awaiting its first input still lists its categories, with no documents in them. One
  // awaiting its definition returns early and lists no categories either.
  const handedIn = state !== 'AWAITING_FOR_INITIAL_INPUT'
  if (state === 'AWAITING_FOR_JOB_DEFINITION') return []
  const categories = documentCategoriesIn('tr').filter(({ _id }) => scopeOf.has(_id))
  return categories.map((category) => {
    const requiredDocumentScope = scopeOf.get(category._id)
    // One document is possible for each owner. A category asked per job uses a single undefined
    // owner, because an empty list would yield no document at all. A firm without a machine gets
    // an empty `documents` list for machinery categories.
    const owners: (Reference | undefined)[] =
      requiredDocumentScope === 'PER_EMPLOYEE'
        ? people
        : requiredDocumentScope === 'PER_MACHINERY'
          ? machines
          : [undefined]
    // About one document in twelve is missing, even on approved jobs. Six people and three
    // categories per employee allow 18 documents, of which 16 or 17 are to be expected.
    const documents = owners
      .filter(() => handedIn && chance.chance(0.92))
      .map((relatedEntityRef) => {
        // A month counts as 30 days for `validUntil`, so 12 months end 360 days after this date.
        // With dates up to 300 days back, a short validity may already have run out. A category
        // without `expiresInMonths` passes its empty value on.
        const documentDate = at(chance.number(20, 300))
        // The state settles two fields below: `stateChangedBy` stays undefined while approval is
        // awaited, and only a denied document carries a note.
        const documentState = decided ? 'APPROVED' : chance.pick(['AWAITING_APPROVAL', 'APPROVED', 'DENIED'])
        return {
          _class: 'com.halvestor.tulan.model.subcontractor.SubcontractorDocument',
          relatedEntityRef,
          relatedResources: [],
          documentDate,
          validUntil: category.expiresInMonths && documentDate + Number(category.expiresInMonths) * 30 * day,
          creationDate: documentDate,
          documentState,
          stateChangedBy: documentState === 'AWAITING_APPROVAL' ? undefined : site.safety,
          notes:
            documentState === 'DENIED'
              ? [
                  {
                    note: 'Belge okunmuyor, yeniden yükleyin.',
                    createdByRef: site.safety,
                    creationDate: at(2),
                  },
                ]
              : [],
        }
      })
    return { requiredDocumentScope, category, documents }
  })
}

/** Firms that work at the companies, with their people, machines, jobs and documents. */
function addSubcontractors(samples: Samples, sites: Site[], store: Store): void {
  const provider = sites[0]!
  for (const [index, firm] of firms.entries()) {
    // Each firm is 40 days younger than the one before it: 400 days for the first, 240 for the
    // fifth.
    const creationDate = at(400 - index * 40)
    const nace = naceCodes.find(({ _id }) => _id === firm.nace)!
    // Shared by the firm, its people and its machine, so that they agree.
    const state = firm.prohibited ? 'PROHIBITED' : 'NOT_PROHIBITED'
    const record = samples.add('subcontractor', provider, {
      _class: '.Subcontractor',
      name: firm.name,
      businessUniqueName: String(412_300 + index * 17),
      state,
      setProhibitionDate: !!firm.prohibited,
      prohibitionDate: firm.prohibited ? at(-60) : undefined,
      score: firm.score,
      naceCodes: [{ _id: nace._id, name: nace.name }],
      address: {
        countryId: '792',
        ...findPlace(...firm.place),
        addressText: 'Sanayi Sitesi, B Blok',
        geolocation: {},
      },
      creationDate,
    })
    const subcontractorRef = refTo('subcontractor', record)
    // The site of the first job becomes the workplace of all the firm's people, even where later
    // jobs are at other companies.
    const workplace = sites.find(({ company }) => company.key === firm.jobs[0]![0])!
    // Numbers are derived from the positions of firm and person. For the second firm's third
    // person (index 1, place 2) the unique name is 10,000,000,000 + 7,919,000 + 209,458 =
    // 10008128458, and the phone is 5445511002. Unique names of two firms can't meet while a firm
    // has at most 75 people, and the phone keeps ten digits only while the firm's index has one.
    const people = firm.people.split(', ').map((name, place) =>
      samples.add('subcontractor-employee', provider, {
        name,
        givenName: name.split(' ')[0],
        surname: name.split(' ').at(-1),
        uniqueName: String(10_000_000_000 + index * 7_919_000 + place * 104_729),
        citizenshipRef: { _id: '792', name: 'Türkiye', type: 'com.halvestor.tulan.model.reference.Country' },
        occupation: firm.occupation,
        cellPhone: `54455${index}${String(1000 + place)}`,
        subcontractorRef,
        workplaceId: workplace.companyRef._id,
        state,
        ...(firm.prohibited && { prohibitionInfo: prohibition(125) }),
        creationDate,
      }),
    )
    const type = firm.machine && machineryType(firm.machine)
    // Holds no machine or one, so the jobs below can map over it without a special case. The first
    // person in the firm's list is entered as the machine's employee.
    const machines = type
      ? [
          samples.add('subcontractor-machinery', provider, {
            name: `${type.name} ${index + 1}`,
            machineryTypeRef: type,
            machineryType: type,
            model: 'TKL 240',
            internalUniqueName: `SN-${3000 + index}`,
            dateOfManufacture: at(2200),
            checkedAt: at(200),
            toBeCheckedAt: at(-160),
            employeeRefs: [refTo('subcontractor-employee', people[0]!)],
            subcontractorRef,
            state,
            ...(firm.prohibited && { prohibitionInfo: prohibition(125) }),
            creationDate,
          }),
        ]
      : []
    for (const [company, name, jobState, start, end] of firm.jobs) {
      const site = sites.find((one) => one.company.key === company)!
      // Everybody in the firm, and its machine if there is one, is put on each of its jobs.
      const relatedEmployeeRefs = people.map((one) => refTo('subcontractor-employee', one))
      const relatedMachineryRefs = machines.map((one) => refTo('subcontractor-machinery', one))
      // A job is created 14 days before it starts, or 14 days ago if the start lies ahead. Without
      // `Math.max`, a start of -15 would give -1, a creation date of tomorrow. `endDate` is set
      // only for completed jobs and equals the due date.
      samples.of('subcontractor-job', site, {
        _class: '.SubcontractorJob',
        name,
        jobState,
        subcontractorRef,
        zoneRefs: [site.zones[0]],
        startDate: at(start, 8),
        dueDate: at(end, 18),
        endDate: jobState === 'COMPLETED' ? at(end, 18) : undefined,
        creationDate: at(Math.max(start, 0) + 14, 11),
        assigneeRefs: [site.safety],
        approvedByRef: ['APPROVED', 'IN_PROGRESS', 'COMPLETED'].includes(jobState) ? site.safety : undefined,
        relatedEmployeeRefs,
        relatedMachineryRefs,
        requiredDocumentCategories: requiredDocuments(
          site,
          jobState,
          relatedEmployeeRefs,
          relatedMachineryRefs,
        ),
        stemmingEntityRefs: [subcontractorRef],
      })
    }
    if (index === 0) linkRepresentative(store, subcontractorRef)
  }
}

/** The representative's account belongs to the first firm. */
function linkRepresentative(store: Store, firm: Reference): void {
  // The account has to be in the store already. Spreading it carries its other fields along, while
  // `relatedContractorRefs` becomes a list of this one firm.
  const user = store.get<User>('user', sampleUserId('subcontractor'))!
  store.put('user', { ...user, relatedContractorRefs: [firm] })
}

/**
 * The training specs' seed names the key `subcontractors` in its `after` list, so both have to be
 * renamed together.
 */
export default defineArea({
  seeds: {
    subcontractors: { fill: ({ samples, sites, store }) => addSubcontractors(samples, sites, store) },
  },
})
