/*
 * Builds the sample companies with everything that belongs to them: departments, zones, jobs,
 * shared locations, organisational units and groups of companies. Short descriptions are expanded
 * into full records, and `seedCompanies` stores these by kind. References are computed from keys
 * and names and not read back from the store, so records can point to others that are stored
 * later. Much depends on a company's position in the list: its code, its random digits, its age
 * and who serves it. Functions here compare companies by identity, so they need the very objects
 * of `allCompanies` and not copies.
 */
import type { Services, Reference } from '../context.ts'
import { namedRecordId } from '../records/recordIds.ts'
import { findPlace } from '../areas/organisation/placeLists.ts'
import { jobContracts, naceCodes } from '../areas/organisation/workLists.ts'
import type { StoredRecord } from '../records/store.ts'
import { userRef } from './accounts.ts'
import { daysAgo, random, yearsAgo } from './random.ts'
import { plantId, providerId } from './tenants.ts'

/**
 * A short description from which the records of one company are made. Names of departments and
 * zones are part of their ids, so renaming one changes its id as well.
 */
export interface SampleCompany {
  /**
   * Goes into the ids of the company, its parts, its jobs and its contract, and is how `served`,
   * `regions` and the shared locations find it. It has to be unique.
   */
  key: string
  name: string
  /**
   * Has to be a code from `naceCodes`, because `companyRecord` looks it up without a fallback.
   */
  nace: string
  employees: number
  /**
   * The coordinates are latitude first, then longitude. Province and district are passed to
   * `findPlace`, except for the plant, whose place is fixed in `addressOf`.
   */
  address: [province: string, district: string, text: string, geolocation?: [number, number]]
  contact: string
  /**
   * Top-level departments. Those listed in `sections` are added after them and must not be
   * repeated here, or two records would get the same id.
   */
  departments: string[]
  /** Departments within others. */
  sections?: Record<string, string[]>
  /** Areas of the site with the units inside them. */
  zones: Record<string, string[]>
}

/** Client companies of the service provider. */
export const sampleCompanies: SampleCompany[] = [
  {
    key: 'metal',
    name: 'Yıldırak Metal Gebze Fabrikası',
    nace: '25.62.01',
    employees: 64,
    address: ['Kocaeli', 'Gebze', 'Organize Sanayi Bölgesi, 700. Sokak No: 14', [40.8376, 29.4108]],
    contact: 'Hakan Yıldırak',
    departments: ['Talaşlı İmalat', 'Kaynak', 'Bakım', 'Kalite', 'Lojistik', 'İdari İşler'],
    zones: {
      'Üretim Holü A': ['CNC Hattı 1', 'CNC Hattı 2', 'Taşlama'],
      'Kaynak Atölyesi': ['Robot Hücresi', 'Elle Kaynak Kabinleri'],
      'Sevkiyat Sahası': ['Yükleme Rampası'],
    },
  },
  {
    key: 'food',
    name: 'Derbent Makarna Konya Tesisi',
    nace: '10.73.03',
    employees: 48,
    address: ['Konya', 'Selçuklu', 'Büyükkayacık Mahallesi, 101. Cadde No: 6', [37.9667, 32.55]],
    contact: 'Nilgün Derbent',
    departments: ['Üretim', 'Paketleme', 'Kalite ve Laboratuvar', 'Depo', 'Bakım'],
    zones: {
      'İrmik Siloları': ['Silo Asansörü'],
      'Üretim Hattı': ['Kurutma Odası', 'Paketleme Makineleri'],
      Depo: [],
    },
  },
  {
    key: 'shipyard',
    name: 'Mavikum Tersanecilik',
    nace: '30.11.02',
    employees: 300,
    address: ['İstanbul', 'Tuzla', 'Tersaneler Caddesi No: 31', [40.8417, 29.2706]],
    contact: 'Cem Mavikum',
    departments: ['Tekne Montaj', 'Boya ve Raspa', 'Boru', 'Elektrik', 'İskele', 'İSG'],
    sections: {
      'Tekne Montaj': ['Ön İmalat', 'Blok Montaj', 'Kızak Montaj'],
      'Blok Montaj': ['Kaynak Ekibi'],
    },
    zones: {
      'Kızak 1': ['Vinç Yolu'],
      'Kuru Havuz': ['Pompa Dairesi'],
      'Boya Hangarı': ['Boya Hazırlama Odası'],
      'Blok Montaj Sahası': ['Gaz Dağıtım İstasyonu'],
    },
  },
  {
    key: 'textile',
    name: 'Sarıçay Tekstil',
    nace: '13.20.14',
    employees: 55,
    address: ['Denizli', 'Merkezefendi', 'Gümüşler Mahallesi, İpek Yolu No: 88', [37.8158, 29.0644]],
    contact: 'Sevgi Sarıçay',
    departments: ['Dokuma', 'Boyahane', 'Konfeksiyon', 'Kalite', 'Sevkiyat'],
    zones: {
      Dokumahane: ['Jakar Tezgâhları'],
      Boyahane: ['Kazan Dairesi', 'Kimyasal Deposu'],
      Konfeksiyon: [],
    },
  },
  {
    key: 'foundry',
    name: 'Karasu Döküm Torbalı',
    nace: '24.51.13',
    employees: 41,
    address: ['İzmir', 'Torbalı', 'Ayrancılar, Sanayi Caddesi No: 5', [38.2506, 27.2881]],
    contact: 'Tuncay Karasu',
    departments: ['Ergitme', 'Kalıplama', 'Taşlama', 'Bakım'],
    zones: { 'Ergitme Holü': ['İndüksiyon Ocakları', 'Hurda Sahası'], Kalıphane: ['Kum Hazırlama'] },
  },
  {
    key: 'automotive',
    name: 'Oltean Oto Parça Bursa',
    nace: '29.32.20',
    employees: 60,
    address: ['Bursa', 'Nilüfer', 'Mor Cadde No: 22, Organize Sanayi Bölgesi', [40.2197, 28.9442]],
    contact: 'Andrei Oltean',
    departments: ['Pres', 'Montaj', 'Boyahane', 'Lojistik', 'İnsan Kaynakları'],
    sections: { Montaj: ['Kapı Hattı', 'Koltuk Hattı'] },
    zones: {
      'Zemin Kat, Pres Atölyesi': ['800 Ton Pres', 'Kalıp Rafları'],
      '1. Kat, Montaj': ['Hat 1', 'Hat 2'],
      '1. Kat, Boyahane': ['Kataforez'],
    },
  },
  {
    key: 'cold',
    name: 'Vandermolen Soğuk Zincir',
    nace: '52.10.02',
    employees: 26,
    address: ['Mersin', 'Akdeniz', 'Serbest Bölge Yolu 3. km', [36.7972, 34.6256]],
    contact: 'Pieter Vandermolen',
    departments: ['Depo', 'Sevkiyat', 'Teknik'],
    zones: { 'Soğuk Odalar': ['Amonyak Dairesi', '-24 °C Oda'], 'Rampa Alanı': [] },
  },
  {
    key: 'timber',
    name: 'Ihlamur Kereste Hendek',
    nace: '16.10.01',
    employees: 18,
    address: ['Sakarya', 'Hendek', 'Uzuncaorman Yolu No: 9', [40.7989, 30.7483]],
    contact: 'Rıza Ihlamur',
    departments: ['Biçme', 'Kurutma', 'Depo'],
    zones: { 'Biçme Atölyesi': ['Şerit Testere'], 'Tomruk Sahası': [] },
  },
  {
    key: 'construction',
    name: 'Taşköprü Yapı Çankaya Şantiyesi',
    nace: '41.20.02',
    employees: 38,
    address: ['Ankara', 'Çankaya', 'Yaşamkent Mahallesi, 3058. Cadde', [39.8678, 32.6347]],
    contact: 'Ferit Taşköprü',
    departments: ['Kaba İnşaat', 'İnce İşler', 'Mekanik ve Elektrik', 'İdari'],
    zones: { 'A Blok': ['Dış Cephe İskelesi', 'Kule Vinç'], 'B Blok': [], 'Şantiye Ofisleri': [] },
  },
  {
    key: 'motors',
    name: 'Hallberg Elektrik Motorları',
    nace: '27.11.01',
    employees: 44,
    address: ['Manisa', 'Yunusemre', 'Organize Sanayi Bölgesi, 4. Kısım', [38.6139, 27.3556]],
    contact: 'Ingrid Hallberg',
    departments: ['Sargı', 'Montaj', 'Test', 'Depo'],
    zones: { 'Sargı Atölyesi': [], 'Test Laboratuvarı': ['Yüksek Gerilim Kabini'] },
  },
  {
    key: 'haulage',
    name: 'Kuzgun Nakliyat Çorlu',
    nace: '49.41.01',
    employees: 30,
    address: ['Tekirdağ', 'Çorlu', 'Sağlık Mahallesi, Çevre Yolu No: 60', [41.1592, 27.8]],
    contact: 'Serpil Kuzgun',
    departments: ['Filo', 'Bakım', 'Operasyon'],
    zones: { 'Araç Parkı': ['Yakıt İstasyonu'], 'Bakım Atölyesi': ['Kanal'] },
  },
  {
    key: 'software',
    name: 'Pelikan Yazılım',
    nace: '62.01.01',
    employees: 22,
    address: ['İstanbul', 'Kadıköy', 'Kozyatağı Mahallesi, Değirmen Sokak No: 12', [40.9767, 29.1]],
    contact: 'Ezgi Pelikan',
    departments: ['Geliştirme', 'Destek'],
    zones: { 'Kat 4': ['Sunucu Odası'], 'Kat 5': [] },
  },
]

/** The one site of the tenant that manages itself. */
export const plant: SampleCompany = {
  key: 'plant',
  name: 'Brackwater Castings Plant 1',
  nace: '24.51.13',
  employees: 26,
  address: ['', '', '400 Foundry Road', [41.4489, -82.7079]],
  contact: 'Helen Brackwater',
  departments: ['Melting', 'Moulding', 'Finishing', 'Maintenance'],
  zones: { 'Melt Shop': ['Furnace Bay'], 'Moulding Hall': ['Sand Plant'], Yard: [] },
}

/** Whom the provider sends: to the first companies those with a sample account, to the last nobody. */
const served: Record<string, [safety: string, doctor: string]> = {
  ...Object.fromEntries(sampleCompanies.slice(0, 8).map(({ key }) => [key, ['safety', 'doctor'] as const])),
  construction: ['gokhan', 'sophie'],
  motors: ['nehir', 'sophie'],
  haulage: ['gokhan', 'sophie'],
}

/**
 * Gives the same id wherever it is called with the same key, which is what lets references and
 * records match.
 */
export const companyId = (key: string) => namedRecordId(`company ${key}`)
/**
 * Whoever is not the plant belongs to the provider, including a copy of the plant object, since
 * this compares identity.
 */
export const ownerOf = (company: SampleCompany) => (company === plant ? plantId : providerId)

/** Those who work for a company, as its records name them. */
export function staffOf(company: SampleCompany) {
  const administrator = userRef(company === plant ? 'plant' : 'admin')
  // A company missing from `served`, such as 'software' or the plant, yields undefined for both,
  // and the administrator then stands in for the specialist and the doctor.
  const [safety, doctor] = served[company.key] ?? []
  return {
    administrator,
    safety: safety ? userRef(safety) : administrator,
    doctor: doctor ? userRef(doctor) : administrator,
  }
}

const areaOf = (className: string) => `com.halvestor.tulan.model.company.${className}`

/**
 * Counts from one: position 0 gives 'TES-001' and the plant, at position 12, gives 'TES-013'.
 */
const codeOf = (index: number) => `TES-${String(index + 1).padStart(3, '0')}`

/** The client stores the company's code with the records that are entered there; imported ones have none. */
export function companyRef(company: SampleCompany): Reference {
  // `allCompanies` is declared further down, so this function can run only after the module has
  // finished loading. Calling it from a top-level constant above that declaration would throw.
  const index = allCompanies.indexOf(company)
  // Companies at even positions carry their code and the others do not, so both kinds of reference
  // occur: 'metal' at 0 has 'TES-001', 'food' at 1 has none. The company's own record has a code
  // in either case.
  return {
    type: 'COMPANY',
    _id: companyId(company.key),
    name: company.name,
    ...(index % 2 === 0 && { uniqueName: codeOf(index) }),
  }
}

/** A reference to a department or a zone of a company. */
const partRef =
  (className: 'Department' | 'Zone') =>
  ({ key }: SampleCompany, name: string): Reference => ({
    type: areaOf(className),
    _id: namedRecordId(`${className.toLowerCase()} ${key} ${name}`),
    name,
  })
/**
 * The class name is part of the id, so a department and a zone may share a name within one
 * company, as 'Boyahane' does in 'textile'.
 */
export const departmentRef = partRef('Department')
export const zoneRef = partRef('Zone')

function addressOf(company: SampleCompany) {
  // Without coordinates the default empty array leaves latitude and longitude undefined instead of
  // failing.
  const [province, district, addressText, [latitude, longitude] = []] = company.address
  // The plant lies in another country and has no province or district to look up, so its ids are
  // written out.
  const place =
    company === plant
      ? { countryId: '840', continentId: 'NA', provinceOrSubDivisionId: 'US-OH' }
      : { countryId: '792', continentId: 'AS', ...findPlace(province, district) }
  return { ...place, addressText, geolocation: { latitude, longitude } }
}

function companyRecord(company: SampleCompany, index: number): StoredRecord {
  // Each company has a generator of its own, started from its position: 100 for the first, 112 for
  // the plant. The digits below are drawn in sequence, so a new draw belongs after the existing
  // ones.
  const chance = random(100 + index)
  // Looked up for the plant too, although its record shows a NAICS code instead, because the
  // danger class comes from here in both cases.
  const nace = naceCodes.find(({ _id }) => _id === company.nace)!
  // The first place is drawn from 1 to 9 and the rest from 0 to 9, so a number never starts with a
  // zero.
  const digits = (length: number) =>
    Array.from({ length }, (_, place) => chance.number(place ? 0 : 1, 9)).join('')
  const codes =
    company === plant
      ? { naicsCode: { _id: '331511', name: 'Iron Foundries' }, establishmentType: 'PRIVATE' }
      : { vknNo: digits(10), sgkNo: digits(23), naceCode: { _id: nace._id, name: nace.name } }
  // Ages fall along the list by a third of a year: the first company was created 6 years ago, the
  // fourth 5 and the plant, at position 12, 2.
  return {
    _id: companyId(company.key),
    _class: areaOf('HseCompany'),
    ownerId: ownerOf(company),
    name: company.name,
    uniqueName: codeOf(index),
    ...codes,
    warningClassification: nace.warningClassification,
    totalEmployeeCount: company.employees,
    contact: { nameSurname: company.contact, phone: `262${digits(7)}`, cellphone: `533${digits(7)}` },
    address: addressOf(company),
    creationDate: yearsAgo(6 - index / 3),
    createdByRef: staffOf(company).administrator,
    archived: false,
  }
}

/** What the records of a company's parts have in common; `above` names the parts that hold others. */
function partRecords(
  company: SampleCompany,
  index: number,
  refTo: typeof departmentRef,
  parts: [name: string, above?: string][],
): StoredRecord[] {
  // Just the type of this reference is used, so the name passed in does not matter.
  const { type } = refTo(company, '')
  // The last segment of the class gives the prefix: 'Department' becomes 'DEP' and 'Zone' becomes
  // 'ZON'.
  const word = type!.split('.').at(-1)!.slice(0, 3).toUpperCase()
  // The code joins the company's number and the part's number, two digits each: 'Boru', third in
  // the third company, is 'DEP-0303'. The parent's id is computed from its name, so a parent need
  // not come before its children, but a misspelt one would point to a record that does not exist.
  return parts.map(([name, above], place) => ({
    _id: refTo(company, name)._id,
    _class: type,
    ownerId: ownerOf(company),
    name,
    uniqueName: `${word}-${String(index + 1).padStart(2, '0')}${String(place + 1).padStart(2, '0')}`,
    companyRef: companyRef(company),
    ...(above && { parentRef: refTo(company, above) }),
    creationDate: yearsAgo(4),
    createdByRef: staffOf(company).administrator,
  }))
}

/**
 * Sections follow all top-level departments and may hold others themselves. In 'shipyard', 'Blok
 * Montaj' lies within 'Tekne Montaj' and contains 'Kaynak Ekibi', which is the tenth part and so
 * gets 'DEP-0310'. Section names must be unique within a company even under different parents, as
 * the parent is not part of the id.
 */
const departmentRecords = (company: SampleCompany, index: number): StoredRecord[] =>
  partRecords(company, index, departmentRef, [
    ...company.departments.map((name): [string] => [name]),
    ...Object.entries(company.sections ?? {}).flatMap(([above, names]) =>
      names.map((name): [string, string] => [name, above]),
    ),
  ])

/**
 * Each area is followed directly by its units, and numbering runs through both: in 'metal' the
 * area 'Üretim Holü A' is 'ZON-0101' and its unit 'CNC Hattı 1' is 'ZON-0102'. Having a parent is
 * what makes a zone a UNIT; an area with no units yields just itself.
 */
const zoneRecords = (company: SampleCompany, index: number): StoredRecord[] =>
  partRecords(
    company,
    index,
    zoneRef,
    Object.entries(company.zones).flatMap(([area, units]): [string, string?][] => [
      [area],
      ...units.map((unit): [string, string] => [unit, area]),
    ]),
  ).map((zone) => ({ ...zone, zoneType: zone.parentRef ? 'UNIT' : 'AREA' }))

/** The contract under which the provider serves a company. */
export const indentureRef = ({ key }: SampleCompany): Reference => ({
  type: 'INDENTURE',
  _id: namedRecordId(`indenture ${key}`),
  name: 'İş Güvenliği Hizmeti & İş Sağlığı Hizmeti',
})

/** The services that a company gets; the last one served has not been accepted yet. */
function jobRecords(company: SampleCompany, index: number): StoredRecord[] {
  // Returning an empty array makes `flatMap` skip the company; 'software' is the one sample
  // company this applies to.
  if (!served[company.key]) return []
  const { administrator, safety, doctor } = staffOf(company)
  // The contract ids have to exist in `jobContracts`, where the name is looked up below without a
  // fallback.
  const services = [
    { contract: 'ISG_SP', managingRole: 'SAFETY_SPECIALIST', userRef: safety },
    { contract: 'ISS_ST_1', managingRole: 'DOCTOR', userRef: doctor },
  ]
  // Position 7 is 'timber', the last company with the sample specialist and doctor. Both its
  // assignments are stored with `approved` false and without a date or approver, so there is
  // something left to accept.
  const approved = index !== 7
  // Records are read by their dates: a millisecond between these would change whom forms propose.
  const creationDate = yearsAgo(1)
  // The `userRef` taken from the service hides the imported function of that name, so inside this
  // callback it is a finished reference and cannot be called.
  return services.map(({ contract, managingRole, userRef }) => {
    const jobContract = jobContracts.find(({ _id }) => _id === contract)!
    // The term starts 0.8 years ago and ends 0.2 years ahead, because a negative number of years
    // lies in the future. The job is therefore one year long and in force at the time of seeding.
    return {
      _id: namedRecordId(`job ${company.key} ${contract}`),
      _class: 'com.halvestor.tulan.model.job.Job',
      ownerId: providerId,
      name: jobContract.name,
      jobOwningEntity: { ...companyRef(company), type: areaOf('HseCompany') },
      companyRef: companyRef(company),
      eventContractRef: { _id: contract, name: jobContract.name },
      jobContract,
      jobAccountabilityScope: { _class: '.OutsourceAccountable', indentureRef: indentureRef(company) },
      jobAssignments: [
        {
          userRef,
          managingRole,
          defaultAssignment: true,
          approvalInfo: approved
            ? { approved, approvalDate: yearsAgo(1), approvedBy: userRef }
            : { approved },
        },
      ],
      durationScope: { _class: '.TimeFramed', startDate: yearsAgo(0.8), endDate: yearsAgo(-0.2) },
      creationDate,
      createdByRef: administrator,
    }
  })
}

/** Sites that several companies share. */
function locationRecords(): StoredRecord[] {
  // The tuple ends with the same elements as a company's address, spread out, so province,
  // district, text and coordinates follow the keys directly.
  const shared: [name: string, keys: string[], ...address: SampleCompany['address']][] = [
    [
      'Gebze Ortak Lojistik Merkezi',
      ['metal', 'automotive'],
      'Kocaeli',
      'Gebze',
      'TEM Bağlantı Yolu No: 2',
      [40.8021, 29.4439],
    ],
    [
      'Tuzla Eğitim Sahası',
      ['shipyard', 'construction'],
      'İstanbul',
      'Tuzla',
      'Evliya Çelebi Mahallesi',
      [40.8273, 29.3068],
    ],
    [
      'Mersin Liman Deposu',
      ['cold', 'food'],
      'Mersin',
      'Akdeniz',
      'Liman Caddesi No: 17',
      [36.7982, 34.6467],
    ],
  ]
  // Companies are listed in the order of `sampleCompanies` and not of the keys: 'Mersin Liman
  // Deposu' names 'food' before 'cold'. A key that matches no company is dropped silently. The
  // creation dates are 400, 310 and 220 days back.
  return shared.map(([name, keys, province, district, addressText, geolocation = []], index) => ({
    _id: namedRecordId(`location ${name}`),
    _class: areaOf('Location'),
    ownerId: providerId,
    name,
    uniqueName: `LOC-${String(index + 1).padStart(4, '0')}`,
    companyRefs: sampleCompanies.filter(({ key }) => keys.includes(key)).map(companyRef),
    address: {
      countryId: '792',
      ...findPlace(province, district),
      addressText,
      geolocation: { latitude: geolocation[0], longitude: geolocation[1] },
    },
    creationDate: daysAgo(400 - index * 90),
    createdByRef: userRef('admin'),
  }))
}

/**
 * Each sample company appears in one region. A new company has to be entered here as well, or it
 * belongs to no unit.
 */
const regions = {
  'Marmara Bölgesi': ['metal', 'shipyard', 'automotive', 'timber', 'haulage', 'software'],
  'Ege Bölgesi': ['textile', 'foundry', 'motors'],
  'Anadolu ve Akdeniz': ['food', 'cold', 'construction'],
}

/** How the provider is organised. */
const unitRecords = (): StoredRecord[] =>
  Object.entries(regions).map(([name, keys], index) => ({
    _id: namedRecordId(`unit ${name}`),
    _class: 'com.halvestor.tulan.model.managingentity.OrganizationalUnitWithCompanyIdsCompanyBucket',
    ownerId: providerId,
    name,
    businessUniqueName: `BLG-${index + 1}`,
    unitManagerRefs: [userRef('tibor')],
    childrenRefs: sampleCompanies.filter(({ key }) => keys.includes(key)).map(companyRef),
    root: true,
    creationDate: yearsAgo(3),
    createdByRef: userRef('admin'),
  }))

/** Groups of companies that are looked at together. */
function containerRecords(): StoredRecord[] {
  // Derived from the danger class of the activity and not listed by hand, so the group follows a
  // company's code. With the present data it holds six: metal, shipyard, foundry, automotive,
  // timber and construction.
  const dangerous = sampleCompanies.filter(({ nace }) =>
    naceCodes.some(({ _id, warningClassification }) => _id === nace && warningClassification === 'HIGH'),
  )
  // What the ids mean depends on the kind: companies for a 'CompanyBucket', a province for
  // 'LocatedProvinceCompanies'. 'AllCompanies' lists none. An entry without a fourth element
  // belongs to the provider, so groups of the plant's tenant must name it.
  const containers: [name: string, kind: string, ids: string[], ownerId?: string][] = [
    ['Bütün işyerleri', 'AllCompanies', []],
    ['Çok tehlikeli işyerleri', 'CompanyBucket', dangerous.map(({ key }) => companyId(key))],
    ['Kocaeli', 'LocatedProvinceCompanies', [findPlace('Kocaeli', 'Gebze').provinceId!]],
    ['All facilities', 'AllCompanies', [], plantId],
    ['Foundries', 'CompanyBucket', [companyId(plant.key)], plantId],
  ]
  return containers.map(([name, kind, containedEntityIds, ownerId = providerId]) => {
    // Reports read the kind back from this class name, so the words 'LocatedProvince' in it decide
    // that ids are compared with provinces.
    const type = `com.halvestor.tulan.company.container.${kind}CompanyContainer`
    return {
      _id: namedRecordId(`container ${name}`),
      _class: type,
      type,
      ownerId,
      name,
      containedEntityIds,
      creationDate: yearsAgo(2),
    }
  })
}

/**
 * The plant comes last so that a sample company has the same position here and in
 * `sampleCompanies`, which `jobRecords` relies on. Append new companies to the end of the samples:
 * one inserted earlier shifts the codes, digits and dates of those after it and changes which
 * eight come first in `served`.
 */
export const allCompanies = [...sampleCompanies, plant]

export function seedCompanies({ store }: Services): void {
  store.putAll('company', allCompanies.map(companyRecord))
  // `flatMap` passes the company's position as the second argument, which becomes the first half
  // of the part's code.
  store.putAll('department', allCompanies.flatMap(departmentRecords))
  store.putAll('zone', allCompanies.flatMap(zoneRecords))
  // Goes through the provider's clients alone, since the plant manages itself and has no contract
  // with the provider.
  store.putAll('job', sampleCompanies.flatMap(jobRecords))
  store.putAll('location', locationRecords())
  store.putAll('organizational-unit', unitRecords())
  store.putAll('company-container', containerRecords())
}
