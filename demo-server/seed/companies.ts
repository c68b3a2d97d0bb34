import type { Parts, Reference } from '../context.ts'
import { namedRecordId } from '../recordIds.ts'
import { findPlace } from '../references/places.ts'
import { jobContracts, naceCodes } from '../references/work.ts'
import type { StoredRecord } from '../store.ts'
import { sampleUserId } from './accounts.ts'
import { daysAgo, random, yearsAgo } from './random.ts'
import { plantId, providerId } from './tenants.ts'

interface SampleCompany {
  key: string
  name: string
  nace: string
  employees: number
  address: [province: string, district: string, text: string, geolocation?: [number, number]]
  contact: string
  departments: string[]
  /** Areas of the site with the units inside them. */
  zones: Record<string, string[]>
  countryId?: string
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
    employees: 72,
    address: ['İstanbul', 'Tuzla', 'Tersaneler Caddesi No: 31', [40.8417, 29.2706]],
    contact: 'Cem Mavikum',
    departments: ['Tekne Montaj', 'Boya ve Raspa', 'Boru', 'Elektrik', 'İskele', 'İSG'],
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
    zones: {
      'Pres Atölyesi': ['800 Ton Pres', 'Kalıp Rafları'],
      Montaj: ['Hat 1', 'Hat 2'],
      Boyahane: ['Kataforez'],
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

export const companyId = (key: string) => namedRecordId(`company ${key}`)
const departmentId = (key: string, name: string) => namedRecordId(`department ${key} ${name}`)
const companyRef = ({ key, name }: SampleCompany): Reference => ({
  type: 'COMPANY',
  _id: companyId(key),
  name,
})

const userRef = (account: string, name: string): Reference => ({
  type: 'MANAGING_USER',
  _id: sampleUserId(account),
  name,
})
const creator = userRef('admin', 'Selin Karaçınar')

/** Whom the provider sends to which company; the last one waits for approval. */
const professionals = [
  { contract: 'ISG_SP', role: 'SAFETY_SPECIALIST', ref: userRef('safety', 'Emre Taşdelen') },
  { contract: 'ISS_ST_1', role: 'DOCTOR', ref: userRef('doctor', 'Defne Yalınkaya') },
]
const servedCompanies = 8

const areaOf = (className: string) => `com.halvestor.tulan.model.company.${className}`

function companyRecord(company: SampleCompany, index: number): StoredRecord {
  const chance = random(100 + index)
  const [province, district, addressText, [latitude, longitude] = []] = company.address
  const nace = naceCodes.find(({ _id }) => _id === company.nace)!
  const digits = (length: number) =>
    Array.from({ length }, (_, place) => chance.number(place ? 0 : 1, 9)).join('')
  return {
    _id: companyId(company.key),
    _class: areaOf('HseCompany'),
    ownerId: providerId,
    name: company.name,
    uniqueName: `TES-${String(index + 1).padStart(3, '0')}`,
    vknNo: digits(10),
    sgkNo: digits(23),
    naceCode: { _id: nace._id, name: nace.name },
    warningClassification: nace.warningClassification,
    totalEmployeeCount: company.employees,
    contact: { nameSurname: company.contact, phone: `262${digits(7)}`, cellphone: `533${digits(7)}` },
    address: {
      countryId: '792',
      continentId: 'AS',
      ...findPlace(province, district),
      addressText,
      geolocation: { latitude, longitude },
    },
    creationDate: yearsAgo(6 - index / 3),
    createdByRef: creator,
    archived: false,
  }
}

function departmentRecords(company: SampleCompany, index: number): StoredRecord[] {
  return company.departments.map((name, place) => ({
    _id: departmentId(company.key, name),
    _class: areaOf('Department'),
    ownerId: providerId,
    name,
    uniqueName: `DEP-${String(index + 1).padStart(2, '0')}${String(place + 1).padStart(2, '0')}`,
    companyRef: companyRef(company),
    creationDate: yearsAgo(4),
    createdByRef: creator,
  }))
}

function zoneRecords(company: SampleCompany, index: number): StoredRecord[] {
  const zone = (name: string, number: number, parent?: string): StoredRecord => ({
    _id: namedRecordId(`zone ${company.key} ${name}`),
    _class: areaOf('Zone'),
    ownerId: providerId,
    name,
    uniqueName: `ZON-${String(index + 1).padStart(2, '0')}${String(number).padStart(2, '0')}`,
    zoneType: parent ? 'UNIT' : 'AREA',
    companyRef: companyRef(company),
    ...(parent && {
      parentRef: { type: areaOf('Zone'), _id: namedRecordId(`zone ${company.key} ${parent}`), name: parent },
    }),
    creationDate: yearsAgo(3),
    createdByRef: creator,
  })
  let number = 0
  return Object.entries(company.zones).flatMap(([area, units]) => [
    zone(area, ++number),
    ...units.map((unit) => zone(unit, ++number, area)),
  ])
}

function jobRecords(company: SampleCompany, index: number): StoredRecord[] {
  if (index >= servedCompanies) return []
  return professionals.map(({ contract, role, ref }) => {
    const jobContract = jobContracts.find(({ _id }) => _id === contract)!
    const approved = index < servedCompanies - 1
    return {
      _id: namedRecordId(`job ${company.key} ${contract}`),
      _class: 'com.halvestor.tulan.model.job.Job',
      ownerId: providerId,
      jobOwningEntity: { ...companyRef(company), type: areaOf('HseCompany') },
      companyRef: companyRef(company),
      eventContractRef: { _id: contract, name: jobContract.name },
      jobContract,
      jobAssignments: [
        {
          userRef: ref,
          managingRole: role,
          defaultAssignment: true,
          approvalInfo: approved ? { approved, approvalDate: yearsAgo(1), approvedBy: ref } : { approved },
        },
      ],
      durationScope: { _class: '.NonTimeFramed', startDate: yearsAgo(1) },
      creationDate: yearsAgo(1),
      createdByRef: creator,
    }
  })
}

/** Sites that several companies share. */
function locationRecords(): StoredRecord[] {
  const shared: [name: string, keys: string[], province: string, district: string, text: string][] = [
    ['Gebze Ortak Lojistik Merkezi', ['metal', 'automotive'], 'Kocaeli', 'Gebze', 'TEM Bağlantı Yolu No: 2'],
    ['Tuzla Eğitim Sahası', ['shipyard', 'construction'], 'İstanbul', 'Tuzla', 'Evliya Çelebi Mahallesi'],
    ['Mersin Liman Deposu', ['cold', 'food'], 'Mersin', 'Akdeniz', 'Liman Caddesi No: 17'],
  ]
  return shared.map(([name, keys, province, district, addressText], index) => ({
    _id: namedRecordId(`location ${name}`),
    _class: areaOf('Location'),
    ownerId: providerId,
    name,
    uniqueName: `LOC-${String(index + 1).padStart(4, '0')}`,
    companyRefs: sampleCompanies.filter(({ key }) => keys.includes(key)).map(companyRef),
    address: { countryId: '792', ...findPlace(province, district), addressText },
    creationDate: daysAgo(400 - index * 90),
    createdByRef: creator,
  }))
}

/** The one site of the plant that manages itself. */
const plantCompany = (): StoredRecord => ({
  _id: companyId('plant'),
  _class: areaOf('HseCompany'),
  ownerId: plantId,
  name: 'Brackwater Castings Plant 1',
  naicsCode: { _id: '331511', name: 'Iron Foundries' },
  establishmentType: 'PRIVATE',
  totalEmployeeCount: 3,
  address: { countryId: '840', continentId: 'NA', addressText: '400 Foundry Road' },
  creationDate: yearsAgo(2),
  createdByRef: { type: 'MANAGING_USER', _id: sampleUserId('plant'), name: 'Helen Brackwater' },
})

export function seedCompanies({ store }: Parts): void {
  store.putAll('company', [...sampleCompanies.map(companyRecord), plantCompany()])
  store.putAll('department', sampleCompanies.flatMap(departmentRecords))
  store.putAll('zone', sampleCompanies.flatMap(zoneRecords))
  store.putAll('job', sampleCompanies.flatMap(jobRecords))
  store.putAll('location', locationRecords())
}

/** A reference to one of a company's departments. */
export const departmentRef = ({ key }: SampleCompany, name: string): Reference => ({
  type: areaOf('Department'),
  _id: departmentId(key, name),
  name,
})

export { companyRef }
