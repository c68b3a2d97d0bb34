/*
 * Fills the demo with equipment data: machines and their checks, checklists and inspections,
 * workplace measurements, protective equipment, chemicals and operations. The first site acts as
 * provider and owns the shared catalogue, which is built once and then handed to the work done for
 * each site. Within a site, machines are added first, since inspections look them up again among
 * the stored samples. Records refer to each other through refs, so whatever is referred to has to
 * be added before the record that names it. Departments decide which machines and measurements a
 * site gets, and its language decides whether it gets inspections and issued protective equipment.
 */
import dayjs from 'dayjs'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { namedRecordId } from '../../records/recordIds.ts'
import {
  dangerTree,
  ghsClassifications,
  machineryType,
  measuredSubjects,
  protectedParts,
} from './references.ts'
import { rowsOf } from '../../seed/table.ts'
import type { StoredRecord } from '../../records/store.ts'
import { departmentRef } from '../../seed/companies.ts'
import { at } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'

/** Machines of the companies: type | names | departments that have them. */
const machines = rowsOf(`
  101 | Kompresör 1, Kompresör 2 | Bakım, Teknik, Boru
  102 | Buhar Kazanı | Boyahane, Kurutma
  201 | Tavan Vinci 5 t, Tavan Vinci 10 t | Blok Montaj, Kalıplama, Ergitme, Talaşlı İmalat, Sargı
  202 | Forklift 1, Forklift 2, Forklift 3 | Lojistik, Depo, Sevkiyat
  203 | Kule Vinç | Kaba İnşaat, Kızak Montaj
  205 | Makaslı Platform | İskele, Mekanik ve Elektrik
  301 | Ana Dağıtım Panosu | Elektrik, Bakım, Teknik, Mekanik ve Elektrik
  302 | Yangın Pompası | Bakım, Depo, İSG
  401 | 800 Ton Pres, 250 Ton Pres | Pres
  402 | CNC Torna 1, CNC Torna 2, CNC Torna 3 | Talaşlı İmalat
  403 | Taşlama Tezgâhı | Taşlama, Talaşlı İmalat, Ön İmalat
  404 | Gazaltı Kaynak Makinesi | Kaynak, Blok Montaj, Boru
  405 | Şerit Testere | Biçme
  406 | Jakar Tezgâhı 1, Jakar Tezgâhı 2 | Dokuma
  407 | Paketleme Makinesi 1, Paketleme Makinesi 2 | Paketleme
  408 | İndüksiyon Ocağı 1, İndüksiyon Ocağı 2 | Ergitme
  409 | Sargı Makinesi | Sargı
  501 | Cephe İskelesi | Kaba İnşaat
  601 | Çekici 59 KZ 118, Çekici 59 KZ 204 | Filo
  408 | Furnace 1, Furnace 2 | Melting
  403 | Grinder 1, Grinder 2 | Finishing`)

const inspectors = ['Teknik Kontrol Muayene A.Ş.', 'Ölçüt Periyodik Kontrol', 'Marmara Muayene Hizmetleri']

/**
 * Gives a site the machines that suit its departments. A row is used when the site has at least
 * one of its departments, and its machines all go to the first match in the row's order; otherwise
 * the row is skipped. Type ids may repeat: 408 and 403 have a second row with English machine and
 * department names.
 */
function addMachines(samples: Samples, site: Site): void {
  const { chance, company } = site
  for (const [typeId = '', names = '', departments = ''] of machines) {
    const department = departments.split(', ').find((name) => company.departments.includes(name))
    if (!department) continue
    const type = machineryType(typeId, site.language)
    // Undoes the split made by machineryType, so both kinds of period are counted in months again:
    // YEARLY gives 12, MONTHLY its own size, such as 6.
    const months = type.periodicCheckTimeUnit === 'YEARLY' ? 12 : type.periodicCheckUnitSize
    for (const name of names.split(', ')) {
      const late = chance.chance(0.1)
      // About one machine in ten is overdue. Taking a month as 30 days, a yearly check was then
      // last done 365 to 420 days ago, and otherwise 5 to 357 days ago. For a six-month period the
      // ranges are 185 to 240 and 5 to 177.
      const checkedDaysAgo = late ? months * 30 + chance.number(5, 60) : chance.number(5, months * 30 - 3)
      // The second draw happens only when the first fails, so minor defects come to 15% of the
      // remaining 92%, nearly 14% of all machines. About 78% are left as GOOD.
      const state = chance.chance(0.08) ? 'SEVERE_DEFECT' : chance.chance(0.15) ? 'MINOR_DEFECT' : 'GOOD'
      const bought = chance.number(500, 4000)
      // Responsible employee and department belong together, as both come from the matched
      // department. periodicCheckUnitSize is in months here, so a yearly machine holds 12 although
      // its type says 1. The due date adds calendar months to the last check instead of 30-day
      // blocks. The record's own age is capped at 900 days, so a machine bought 4000 days ago
      // still has a creationDate 900 days back.
      const machine = samples.of('machinery', site, {
        name,
        internalUniqueName: `EKP-${chance.number(1000, 9999)}`,
        machineryTypeRef: type,
        machineryType: type,
        departmentRef: departmentRef(company, department),
        zoneRef: chance.pick(site.zones),
        dateOfManufacture: at(bought + 200),
        dateOfPurchase: at(bought),
        operable: state !== 'SEVERE_DEFECT',
        make: chance.pick(['Arvek', 'Nordlift', 'Teksan', 'Brandt & Söhne']),
        model: `M${chance.number(100, 900)}`,
        employeeRefs: [refTo('employee', site.employeeOf(department))],
        state,
        periodicCheckUnitSize: months,
        checkedAt: at(checkedDaysAgo),
        toBeCheckedAt: dayjs(at(checkedDaysAgo)).add(months, 'month').valueOf(),
        reportedBy: site.safety,
        creationDate: at(Math.min(bought, 900)),
      })
      // Receives the same age and state that were just stored, so the latest check agrees with the
      // machine's checkedAt and state.
      addChecks(samples, site, machine, checkedDaysAgo, months, state)
    }
  }
}

/** The last inspection and the one before it. */
function addChecks(
  samples: Samples,
  site: Site,
  machine: StoredRecord,
  daysAgo: number,
  months: number,
  state: string,
): void {
  // The earlier check lies one full period further back and is GOOD whatever the machine's state
  // is now. With daysAgo 100 and 12 months, the two checks fall 460 and 100 days ago.
  for (const [days, found] of [
    [daysAgo + months * 30, 'GOOD'],
    [daysAgo, state],
  ] as const)
    samples.of('equipmentMaintenance', site, {
      name: `${String(machine.name)} periyodik kontrolü`,
      stemmingEntityRefs: [refTo('machinery', machine)],
      beginDate: at(days, 10),
      endDate: at(days, 12),
      durationInDays: 1,
      givenOrganization: site.chance.pick(inspectors),
      assessmentWorkerName: site.chance.pick(['Cüneyt Sarp', 'Melike Otağ', 'Ufuk Denizhan']),
      ekipnetRegisterNumber: String(site.chance.number(100_000, 999_999)),
      state: found,
      external: true,
      creationDate: at(days, 16),
    })
}

/**
 * inspects is the tail of a class name that addChecklists completes. It also steers
 * addInspections, which inspects a machine for 'machinery.Machinery' and a zone otherwise.
 */
const checklists: { name: string; inspects: string; sections: Record<string, string[]> }[] = [
  {
    name: 'Forklift günlük kontrolü',
    inspects: 'machinery.Machinery',
    sections: {
      'Çalıştırmadan önce': [
        'Lastikler sağlam mı?',
        'Yağ kaçağı var mı?',
        'Korna ve geri vites sesi çalışıyor mu?',
      ],
      Kullanım: ['Emniyet kemeri takılı mı?', 'Çatallar yere indirilmiş mi?'],
    },
  },
  {
    name: 'İskele kontrol listesi',
    inspects: 'company.Zone',
    sections: {
      Kurulum: [
        'Taban plakaları yerinde mi?',
        'Çapraz bağlantılar tamam mı?',
        'Korkuluk ve topuk tahtası var mı?',
      ],
      Kullanım: ['Yeşil etiket güncel mi?', 'Merdiven kapağı kapalı mı?'],
    },
  },
  {
    name: 'Genel saha denetimi',
    inspects: 'company.Zone',
    sections: {
      'Düzen ve temizlik': ['Yürüyüş yolları açık mı?', 'Atıklar ayrılmış mı?'],
      'Acil durum': ['Acil çıkışlar açık mı?', 'Yangın tüpleri dolu mu?', 'İlk yardım dolabı tam mı?'],
      KKD: ['Baret ve gözlük kullanılıyor mu?', 'Kulaklık kullanılıyor mu?'],
    },
  },
]

/**
 * NA carries no score and is excluded from scoring. The generated inspections answer with YES or
 * NO only, using the same 1 and 0 as here.
 */
const yesNo = [
  { choiceName: 'YES', score: 1, choiceEffect: 'POSITIVE' },
  { choiceName: 'NO', score: 0, choiceEffect: 'NEGATIVE' },
  { choiceName: 'NA', excludeFromScoring: true, choiceEffect: 'NEUTRAL' },
]

/**
 * Pairs a checklist with its questions in one flat list, so that inspections can walk them without
 * following the itemRefs of each section.
 */
interface Template {
  spec: StoredRecord
  questions: StoredRecord[]
}

/**
 * Stores the provider's checklists and returns them with their questions. The questions of a
 * checklist are added before the checklist itself, because its sections hold refs to them.
 */
function addChecklists(samples: Samples, provider: Site): Template[] {
  const creationDate = at(420)
  return checklists.map(({ name, inspects, sections }) => {
    // Sections stay as pairs of name and stored questions, since the grouping is needed for the
    // sections field and the flat list for the count and the result.
    const questions = Object.entries(sections).map(
      ([section, texts]) =>
        [
          section,
          texts.map((text) =>
            samples.add('checklist-spec-item', provider, {
              name: text,
              itemWeight: 1,
              fieldDataType: {
                _class: '.ChoiceFieldDataType',
                standardListId: 'YESNO',
                choicesWithValues: yesNo,
              },
              creationDate,
            }),
          ),
        ] as const,
    )
    // questionCount adds up all sections: the forklift list has 3 + 2 = 5 questions, the general
    // site list 2 + 3 + 2 = 7.
    const spec = samples.add('checklist-spec', provider, {
      name,
      description: `${name}, haftalık kullanım için`,
      restrictToClasses: [`com.halvestor.tulan.model.${inspects}`],
      calculationNeeded: true,
      revisionNumber: 1,
      questionCount: questions.flatMap(([, list]) => list).length,
      sections: questions.map(([sectionName, list]) => ({
        sectionName,
        itemRefs: list.map((question) => refTo('checklist-spec-item', question)),
      })),
      creationDate,
    })
    return { spec, questions: questions.flatMap(([, list]) => list) }
  })
}

/** A walk through a checklist every month and a half; answers get better over the year. */
function addInspections(samples: Samples, site: Site, templates: Template[]): void {
  const { chance } = site
  // Sites with more than 200 employees get twice as many rounds over the same stretch of time, so
  // theirs lie about 23 days apart instead of 46.
  const rounds = site.employees.length > 200 ? 14 : 7
  for (let round = 0; round < rounds; round++) {
    // Rounds run from the oldest to the newest. With 7 rounds, the first falls 326 to 330 days ago
    // and the last 47 to 51; the random shift of up to 4 days is far smaller than the gap, so the
    // order holds.
    const days = Math.round(330 - (round * 325) / rounds) - chance.number(0, 4)
    const { spec, questions } = chance.pick(templates)
    // Turns the list of class names into one string and looks for 'Machinery' with a capital M,
    // which the lower-case package name does not match.
    const inspectsMachines = String(spec.restrictToClasses).includes('Machinery')
    // Reads back what addMachines stored for this site, so that function has to run first.
    const own = samples.ofSite('machinery', site)
    // The machine checklist is about forklifts, so 'Forklift 1' is preferred, then the site's
    // first machine. With no machine at all, the inspection falls back to the zone.
    const machine = own.find(({ name }) => name === 'Forklift 1') ?? own[0]
    const zone = chance.pick(site.zones)
    const inspectedEntityRef = inspectsMachines && machine ? refTo('machinery', machine) : zone
    const creationDate = at(days, 10)
    // The chance of a good answer rises by two points a round: 70% in the first, 82% in the
    // seventh and 96% in the fourteenth.
    const answers = questions.map((question) => ({ question, good: chance.chance(0.7 + round * 0.02) }))
    const score = answers.filter(({ good }) => good).length
    const completed = days > 6
    // Each question counts one point, so maxScore is simply their number, and 5 good answers out
    // of 7 give 71 percent. The zone is stored in zoneRefs even when a machine is what was
    // inspected.
    const inspection = samples.of('inspection', site, {
      name: `${new Intl.DateTimeFormat('tr').format(creationDate).replaceAll('.', '-')} tarihli denetim`,
      specRef: refTo('checklist-spec', spec),
      inspectedEntityRef,
      attendeeRefs: [site.safety, refTo('employee', site.employeeOf())],
      zoneRefs: [zone],
      completed,
      score,
      maxScore: questions.length,
      percentageScore: Math.round((score / questions.length) * 100),
      creationDate,
    })
    // Answers are stored after the inspection, because each refers back to it. Their scores add up
    // to the inspection's score, and a bad answer also gets a comment.
    for (const { question, good } of answers)
      samples.of('inspection-checklist-item', site, {
        inspectionRef: refTo('inspection', inspection),
        specItemRef: question,
        fieldValue: { value: good ? 'YES' : 'NO' },
        comment: good ? undefined : 'Aynı gün düzeltilmesi istendi.',
        score: good ? 1 : 0,
        weight: 1,
        weightedScore: good ? 1 : 0,
        creationDate,
      })
  }
}

/**
 * Built once on loading and with the default language, so measurements carry Turkish subject names
 * at sites of other languages too. The groups are dropped, leaving a flat list to search by id.
 */
const subjects = measuredSubjects().flatMap(({ children }) => children)

/** Yearly measurements: subject | usual value | departments. */
const measured: [subject: string, usual: number, departments: string[]][] = [
  ['1', 84, ['Talaşlı İmalat', 'Dokuma', 'Pres', 'Taşlama', 'Biçme', 'Blok Montaj', 'Finishing']],
  ['2', 340, ['Kalite', 'Konfeksiyon', 'Montaj', 'Geliştirme', 'Depo']],
  ['4', 25, ['Ergitme', 'Kurutma', 'Melting']],
  ['12', 0.04, ['Kalıplama', 'Moulding']],
  ['13', 38, ['Boya ve Raspa', 'Boyahane']],
  ['14', 12, ['Teknik']],
]

/**
 * Adds two measurements for each subject that suits the site, at the first department of the row
 * which the site has. A site with none of them gets nothing for that subject.
 */
function addMeasurements(samples: Samples, site: Site): void {
  for (const [subjectId, usual, departments] of measured) {
    const department = departments.find((name) => site.company.departments.includes(name))
    if (!department) continue
    // The ids in measured must exist among the subjects; an unknown one would throw on the next
    // line, where its limits are read.
    const subject = subjects.find(({ _id }) => _id === subjectId)!
    const { lowerLimit, upperLimit, unit } = subject.limits[0]!
    // One older and one recent measurement, in ranges that do not overlap, so the second is the
    // later one.
    for (const days of [site.chance.number(230, 340), site.chance.number(10, 100)]) {
      // Varies the usual value between 90% and 112% and keeps three significant digits: noise at
      // 84 ranges from 75.6 to 94.1. toPrecision returns text, hence the conversion back to a
      // number.
      const measuredValue = Number((usual * (0.9 + site.chance.number(0, 22) / 100)).toPrecision(3))
      // A missing upper limit counts as infinite and a missing lower one as 0, so one test serves
      // both kinds of subject. A value equal to the limit still passes: heat at 26 is within
      // bounds, while noise at 85.7 exceeds its 85.
      const exceeded = measuredValue > (upperLimit ?? Infinity) || measuredValue < (lowerLimit ?? 0)
      // The limits are copied into the record, so it can be read without looking up the subject.
      // The entry is created one day after the measurement was taken.
      samples.of('measurements', site, {
        name: subject.name,
        companyRefs: [site.companyRef],
        qualitativeSubjectRef: { _id: subject._id, name: subject.name },
        completionDate: at(days, 11),
        creationDate: at(days - 1, 15),
        departmentRef: departmentRef(site.company, department),
        zoneRefs: [site.chance.pick(site.zones)],
        location: department,
        measurementScope: 'AREA',
        lowerLimit,
        upperLimit,
        measuredValue,
        measurementUnit: unit,
        exceeded,
        risky: exceeded,
      })
    }
  }
}

/** Protective equipment: parts it protects | dangers | standard | groups of people that need it. */
const equipment = rowsOf(`
  Baret | SKULL | Darbe ve çarpma | EN 397
  Koruyucu gözlük | EYE | Sıçrama, Toz ve lif | EN 166
  Kulaklık | EAR | Gürültü | EN 352
  Kesilmez eldiven | HAND | Kesilme ve delinme | EN 388
  Çelik burunlu ayakkabı | FEET | Darbe ve çarpma, Kayma ve düşme | EN ISO 20345
  Toz maskesi (FFP2) | RESPIRATORY | Toz ve lif | EN 149
  Paraşüt tipi emniyet kemeri | TORSO | Yüksekten düşme | EN 361`)

/**
 * Stores one specification per equipment row for the provider and returns them for addIssues to
 * pick from.
 */
function addProtectiveEquipment(samples: Samples, provider: Site): StoredRecord[] {
  // Collects the third level of the tree, where the single dangers are. Names are compared in
  // Turkish, as the equipment rows are written, and must match exactly: a misspelt danger would be
  // left out without an error.
  const dangers = dangerTree().flatMap(({ children }) => children.flatMap((group) => group.children))
  // required depends on row order: the first two rows, helmet and goggles, are the required ones,
  // so a row inserted above them changes which these are.
  return equipment.map(([name, part, against = '', standard], index) =>
    samples.add('ppe-spec', provider, {
      _class: '.PersonalProtectiveEquipmentSpec',
      name,
      standard,
      relatedParts: protectedParts.filter((one) => one.name === part),
      relatedDangers: dangers.filter((danger) => against.split(', ').includes(danger.name)),
      required: index < 2,
      creationDate: at(500),
    }),
  )
}

/**
 * Hands one random item to roughly half of the site's employees; the rest get none. The item
 * repeats the name of its specification and counts as created at the moment it was given.
 */
function addIssues(samples: Samples, site: Site, specs: StoredRecord[]): void {
  const { chance } = site
  for (const employee of site.employees.filter(() => chance.chance(0.5))) {
    const spec = chance.pick(specs)
    const givenAt = at(chance.number(5, 350))
    samples.of('ppe-item', site, {
      _class: '.PersonalProtectiveEquipmentItem',
      name: spec.name,
      employeeRef: refTo('employee', employee),
      personalProtectiveEquipmentSpecRef: refTo('ppe-spec', spec),
      givenAt,
      documentSigned: chance.chance(0.85),
      creationDate: givenAt,
    })
  }
}

/** Product | manufacturer | substance | CAS number | hazards. */
const chemicals = rowsOf(`
  Sentetik tiner | Boyakim | Toluen | 108-88-3 | H225 H336
  Epoksi astar boya | Denizkim | Epoksi reçine | 25068-38-6 | H317 H319
  Soğutma sıvısı | Metalkim | Trietanolamin | 102-71-6 | H319
  Amonyak (soğutucu) | Soğukgaz | Amonyak | 7664-41-7 | H331 H314 H400
  Kostik temizleyici | Temizkim | Sodyum hidroksit | 1310-73-2 | H314 H290
  Asetilen | Sanayi Gazları | Asetilen | 74-86-2 | H280`)

/**
 * Operation name and its steps in working order. addCatalogues compares the name 'Makine bakımı'
 * to mark it as non-routine, so renaming that key would make it routine.
 */
const operations: Record<string, string[]> = {
  'Blok montajı': ['Blokların kaldırılması', 'Puntalama', 'Kaynak', 'Taşlama'],
  'Forklift ile yükleme': ['Yükün kontrolü', 'Araca yanaşma', 'Yükün yerleştirilmesi'],
  'Ocak şarjı': ['Hurdanın kurutulması', 'Şarj', 'Cüruf alma'],
  'Makine bakımı': ['Enerjinin kesilmesi ve kilitleme', 'Parça değişimi', 'Deneme çalışması'],
}

/** What belongs to the tenant as a whole and not to one company. */
function addCatalogues(samples: Samples, provider: Site): void {
  // Hazard codes in a chemical's row are looked up here by id: 'H225 H336' gives the thinner two
  // classification refs. They follow the order of the classification table, not that of the row,
  // and an unknown code adds nothing.
  const classifications = ghsClassifications()
  for (const [name, manufacturer, substance, casNumber, hazards = ''] of chemicals)
    samples.add('chemical-product', provider, {
      name,
      manufacturer,
      chemicalSubstances: [
        {
          name: substance,
          casNumber,
          ghsClassificationRefs: classifications
            .filter(({ _id }) => hazards.split(' ').includes(_id))
            .map(({ _id, name, _class }): Reference => ({ _id, name, type: _class })),
        },
      ],
      operationReferences: [],
      creationDate: at(380),
    })
  // A step's id is made from both the operation and the step text, so equal step names in two
  // operations do not share the same input. Rewording either one changes what the id is made from.
  for (const [name, steps] of Object.entries(operations))
    samples.add('operation', provider, {
      name,
      regularity: name === 'Makine bakımı' ? 'NON_ROUTINE' : 'ROUTINE',
      steps: steps.map((step) => ({ _id: namedRecordId(`step ${name} ${step}`), name: step })),
      creationDate: at(360),
    })
}

/**
 * The provider's records that site data draws on: checklists for inspections, specifications for
 * issued equipment.
 */
interface Catalogue {
  templates: Template[]
  protection: StoredRecord[]
}

/**
 * Adds everything that belongs to one site. addMachines has to stay ahead of addInspections, which
 * searches for the machines it stored.
 */
function addEquipmentRecords(samples: Samples, site: Site, { templates, protection }: Catalogue): void {
  addMachines(samples, site)
  addMeasurements(samples, site)
  // Checklists and protective equipment have Turkish texts only, so sites in other languages stop
  // here with just machines and measurements.
  if (site.language !== 'tr') return
  addInspections(samples, site, templates)
  addIssues(samples, site, protection)
}

export default defineArea({
  seeds: {
    equipment: {
      fill({ samples, sites }) {
        // The provider is also an ordinary site: it appears again in the loop below and gets its
        // own machines and measurements.
        const [provider] = sites
        // Built before the loop, so that all sites refer to the same checklists and specifications
        // instead of each having copies.
        const catalogue = {
          templates: addChecklists(samples, provider),
          protection: addProtectiveEquipment(samples, provider),
        }
        addCatalogues(samples, provider)
        for (const site of sites) addEquipmentRecords(samples, site, catalogue)
      },
    },
  },
})
