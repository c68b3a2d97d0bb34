/*
 * Generates the employees of every company and ties some of them to locations and sample accounts.
 * seedEmployees settles how many people each company gets, employeesOf draws them one after
 * another from a random sequence of that company's own, and the small helpers work out identity
 * numbers, risk groups and examination dates. The people are linked to places and accounts while
 * still in one array, and then stored together. The two user records must already be in the store,
 * so accounts are seeded first. Dates count back from the current time, so they move with the day
 * of seeding while the other draws repeat.
 */
import type { Services, Reference, User } from '../context.ts'
import { namedRecordId } from '../records/recordIds.ts'
import { chronicDiagnosisIds, diagnosisRef } from '../areas/health/diagnoses.ts'
import { rowsOf } from './table.ts'
import { naceCodes, occupationsIn } from '../areas/organisation/workLists.ts'
import type { StoredRecord } from '../records/store.ts'
import { sampleUserId } from './accounts.ts'
import {
  allCompanies,
  companyRef,
  departmentRef,
  ownerOf,
  plant,
  sampleCompanies,
  staffOf,
  type SampleCompany,
} from './companies.ts'
import { daysAgo, random, yearsAgo, type Random } from './random.ts'
import { dayOf } from '../../src/core/days.ts'

/**
 * Names the fields that code here relies on; the stored records carry more, such as bloodType and
 * locationRef.
 */
export interface Employee extends StoredRecord {
  name: string
  gender: 'MALE' | 'FEMALE'
  age: number
  occupation: string
  jobStartDate: number
  companyRef: Reference
  departmentRef: Reference
  chronicDiseaseRefs: Reference[]
  riskGroupIds: string[]
  /**
   * In milliseconds, and in the past for someone whose examination is overdue.
   */
  nextMandatoryExaminationDate: number
  admittanceExaminationDone: boolean
  archived: boolean
}

/**
 * Each list is split at single spaces, so a name must be one word and a double space would add an
 * empty name. The English lists serve the company called plant, the Turkish ones all others.
 */
const names = {
  tr: {
    men: 'Ahmet Mehmet Mustafa Murat Hüseyin İbrahim Osman Yusuf Emrah Kaan Tolga Serkan Volkan Onur Barış Uğur Ömer Erdem Dariusz Luca Jonas Milan',
    women:
      'Ayşe Fatma Emine Zeynep Elif Merve Gizem Hülya Derya Özlem Pınar Sibel Esra Büşra Ceren Nazlı Şule Tuğba Katarzyna Chiara Lena Ana',
    surnames:
      'Akkuş Aydoğan Başaran Bozkurt Canpolat Çetinkaya Dağlı Doğruyol Ekinci Erdoğmuş Gökçe Güneşli Işıldak Kalender Karataş Kocabaş Köseoğlu Öztepe Polatlı Sarıgül Şahinkaya Tekeli Uysal Ünsal Varol Yavuzer Yeşilyurt Zengin Nowicki Ferraro Lindqvist Horvat',
  },
  en: {
    men: 'Walter Curtis Andre Miguel Darnell Patrick Luis Craig Tyrone Viktor',
    women: 'Denise Carla Janet Rosa Monique Alice Tanya Beth',
    surnames: 'Quill Haverty Ostrowski Delgado Pruitt Langley Okafor Brandt Mercer Tully Varga Whitlock',
  },
}
const bloodTypes = ['A_POS', 'O_POS', 'B_POS', 'AB_POS', 'A_NEG', 'O_NEG']

/** What people do in a department. */
const occupationsOf = new Map(
  rowsOf(`
    Talaşlı İmalat | CNC Torna Operatörü, Taşlama Operatörü, Vardiya Amiri
    Kaynak | Kaynakçı, Vardiya Amiri
    Kaynak Ekibi | Kaynakçı
    Bakım | Bakım Onarımcı, Elektrikçi, Makine Teknisyeni
    Teknik | Bakım Onarımcı, Elektrikçi
    Kalite | Makine Teknisyeni, Endüstri Mühendisi
    Kalite ve Laboratuvar | Gıda Üretim Operatörü, Endüstri Mühendisi
    Lojistik | Forklift Operatörü, Depo Görevlisi
    Depo | Forklift Operatörü, Depo Görevlisi
    Sevkiyat | Depo Görevlisi, Forklift Operatörü
    İdari İşler | Büro Memuru, İnsan Kaynakları Uzmanı, Temizlik Görevlisi
    İdari | Büro Memuru, Şantiye Şefi
    İnsan Kaynakları | İnsan Kaynakları Uzmanı, Büro Memuru
    İSG | Makine Mühendisi
    Üretim | Gıda Üretim Operatörü, Vardiya Amiri
    Paketleme | Paketleme Operatörü
    Tekne Montaj | Kaynakçı, Taşlama Operatörü, Vinç Operatörü
    Ön İmalat | Kaynakçı, Taşlama Operatörü
    Blok Montaj | Kaynakçı, Vinç Operatörü
    Kızak Montaj | Kaynakçı, Vinç Operatörü
    Boya ve Raspa | Endüstriyel Boyacı
    Boru | Kaynakçı, Makine Teknisyeni
    Elektrik | Elektrikçi
    İskele | İskele Kurulum Elemanı
    Dokuma | Dokuma Makinesi Operatörü
    Boyahane | Kumaş Boyama Operatörü, Endüstriyel Boyacı
    Konfeksiyon | Dikiş Makinesi Operatörü
    Ergitme | Dökümcü, Vinç Operatörü
    Kalıplama | Dökümcü
    Taşlama | Taşlama Operatörü
    Pres | Pres Operatörü, Vardiya Amiri
    Biçme | Kereste Biçme Operatörü
    Kaba İnşaat | Ahşap Kalıpçı, İskele Kurulum Elemanı
    Mekanik ve Elektrik | Elektrikçi, Makine Teknisyeni
    Sargı | Bobinaj Elemanı
    Test | Elektrikçi, Makine Teknisyeni
    Filo | Tır Şoförü
    Operasyon | Büro Memuru, Depo Görevlisi
    Geliştirme | Yazılım Geliştirici
    Destek | Yazılım Geliştirici, Büro Memuru
    Melting | Moulder, Crane operator
    Moulding | Moulder
    Finishing | Grinder
    Maintenance | Maintenance fitter, Electrician`).map(([department, list]) => [
    department,
    list!.split(', '),
  ]),
)
/**
 * Looked up by exact name. Each job listed above, and the fallback in employeesOf, needs an entry
 * here, or reading its name throws while seeding. If both languages share a name, the English
 * entry wins.
 */
const occupations = new Map(['tr', 'en'].flatMap(occupationsIn).map((one) => [one.name, one]))

/** Months from one mandatory examination to the next, by hazard class. */
export const monthsBetweenExaminations = { HIGH: 12, NORMAL: 36, LOW: 60 }
/**
 * The result is a key of monthsBetweenExaminations. A company whose nace code is not in the list
 * makes this throw.
 */
export const hazardOf = ({ nace }: SampleCompany) =>
  naceCodes.find(({ _id }) => _id === nace)!.warningClassification

/** An identity number whose two check digits fit. */
export function identityNumber(chance: Random): string {
  // The first digit is never 0, so the number keeps its full eleven digits.
  const digits = Array.from({ length: 9 }, (_, place) => chance.number(place ? 0 : 1, 9))
  const sum = (list: number[]) => list.reduce((total, digit) => total + digit, 0)
  // Places count from 0 here, so this sums the first, third, fifth, seventh and ninth digits.
  const odd = sum(digits.filter((_, place) => place % 2 === 0))
  const even = sum(digits.filter((_, place) => place % 2 === 1))
  // The remainder keeps the sign of a negative number, so 10 is added before the second one. With
  // odd 1 and even 36, -29 % 10 is -9, which becomes 1; the last digit is then (37 + 1) % 10 = 8.
  const tenth = (((odd * 7 - even) % 10) + 10) % 10
  return [...digits, tenth, (sum(digits) + tenth) % 10].join('')
}

/**
 * The groups are drawn independently, so a person may have none or several, but never both
 * pregnant and nursing.
 */
function riskGroupsOf(chance: Random, female: boolean, age: number): string[] {
  const groups: string[] = []
  if (chance.chance(0.03)) groups.push('handicapped')
  if (chance.chance(0.02)) groups.push('drugAllergy')
  if (female && age < 40 && chance.chance(0.06)) groups.push(chance.pick(['pregnant', 'nursing']))
  return groups
}

/** Most are examined in time; a few are late, a few come next. */
function nextExamination(chance: Random, months: number): number {
  // Shares 1 to 6 are up to 60 days late, and 7 to 14 fall due within 30 days, today included. The
  // rest come later, up to 360 days ahead for a 12-month interval. A negative argument to daysAgo
  // gives a future date.
  const share = chance.number(1, 100)
  if (share <= 6) return daysAgo(chance.number(1, 60))
  if (share <= 14) return daysAgo(-chance.number(0, 30))
  return daysAgo(-chance.number(31, months * 30))
}

function employeesOf(company: SampleCompany, index: number, count: number): Employee[] {
  // A seed for each company keeps its people the same when another company grows. Raising the
  // count adds people at the end without changing the earlier draws, but moving a company within
  // allCompanies changes its seed.
  const chance = random(1000 + index)
  const { men, women, surnames } = company === plant ? names.en : names.tr
  const lists = { men: men.split(' '), women: women.split(' '), surnames: surnames.split(' ') }
  // Sections stand beside their departments with an equal chance of being picked. A name missing
  // from occupationsOf gets the general production job.
  const departments = [...company.departments, ...Object.values(company.sections ?? {}).flat()].map(
    (name) => ({
      ref: departmentRef(company, name),
      jobs: occupationsOf.get(name) ?? ['Üretim İşçisi'],
    }),
  )
  const months = monthsBetweenExaminations[hazardOf(company)]
  const ofCompany = companyRef(company)
  const createdByRef = staffOf(company).administrator
  return Array.from({ length: count }, (_, place) => {
    // Every draw takes the next number of the sequence, so adding, removing or moving one changes
    // the rest of this person and everybody after them in the company.
    const female = chance.chance(0.3)
    const givenName = chance.pick(female ? lists.women : lists.men)
    const surname = chance.pick(lists.surnames)
    const department = chance.pick(departments)
    const occupationCode = occupations.get(chance.pick(department.jobs))!
    const age = chance.number(19, 63)
    // At least 20 days ago, and never before the age of 18: someone aged 19 started at most 365
    // days ago. From 34 on, the limit of 5500 days applies.
    const jobStartDate = dayOf(daysAgo(chance.number(20, Math.min((age - 18) * 365, 5500))))
    const chronic = age > 35 && chance.chance(0.12)
    // The id comes from the company key and the place, not from a draw. Staff numbers start from
    // the company's position, so the first person of the second company gets 2001. The half year
    // added to the age keeps the birthday well away from today, so age and date of birth agree.
    // The person at place 0 is never archived, which matters because the first of all becomes the
    // self-service account's employee.
    return {
      _id: namedRecordId(`employee ${company.key} ${place}`),
      _class: 'com.halvestor.tulan.model.employee.Employee',
      ownerId: ownerOf(company),
      name: `${givenName} ${surname}`,
      givenName,
      surname,
      uniqueName: identityNumber(chance),
      internalUniqueName: String(1000 * (index + 1) + place + 1),
      gender: female ? 'FEMALE' : 'MALE',
      dateOfBirth: dayOf(yearsAgo(age + 0.5)),
      age,
      occupation: occupationCode.name,
      occupationCode,
      title: place % 12 === 0 ? 'Ekip Lideri' : undefined,
      skills: chance.chance(0.15) ? [chance.pick(['İlk yardım', 'Yangın söndürme', 'Yüksekte çalışma'])] : [],
      // A few can't be reached.
      ...(place % 40 !== 7 && { cellPhone: `555${1_000_000 * (index + 1) + place}` }),
      registrationType: chance.chance(0.04) ? 'INTERN' : 'EMPLOYEE',
      jobStartDate,
      bloodType: chance.pick(bloodTypes),
      chronicDiseaseRefs: chronic ? [diagnosisRef(chance.pick(chronicDiagnosisIds))] : [],
      riskGroupIds: riskGroupsOf(chance, female, age),
      nextMandatoryExaminationDate: nextExamination(chance, months),
      admittanceExaminationDone: jobStartDate < daysAgo(30),
      companyRef: ofCompany,
      departmentRef: department.ref,
      creationDate: jobStartDate,
      createdByRef,
      archived: place > 0 && chance.chance(0.03),
    }
  })
}

/**
 * The people of all companies; the self-service account belongs to one of them. The largest company can
 * be given any number of people.
 */
export function seedEmployees({ store }: Services, largest?: number): void {
  // Companies are matched by head count, so if several share the highest number, largest applies
  // to each of them.
  const most = Math.max(...allCompanies.map(({ employees }) => employees))
  const employees = allCompanies.flatMap((company, index) =>
    employeesOf(company, index, company.employees === most ? (largest ?? most) : company.employees),
  )
  const places = store.all<StoredRecord & { companyRefs: Reference[] }>('location')
  for (const [index, employee] of employees.entries()) {
    // The index runs on across companies, picking 4, 13, 22 and so on. A picked person whose
    // company has no location stays without one.
    if (index % 9 !== 4) continue
    const place = places.find(({ companyRefs }) =>
      companyRefs.some(({ _id }) => _id === employee.companyRef._id),
    )
    if (place) employee.locationRef = { type: place._class, _id: place._id, name: place.name }
  }

  const user = store.get<User>('user', sampleUserId('employee'))!
  const { name, givenName, surname } = user
  // Takes over the first person's id, company and job, and only the names come from the account.
  // This has to happen before putAll, so that the stored employee and the reference on the user
  // carry the same name.
  const self: Employee = { ...employees[0]!, name, givenName, surname, gender: 'MALE' }
  employees[0] = self
  store.putAll('employee', employees)
  store.put('user', { ...user, employeeRef: { type: 'EMPLOYEE', _id: self._id, name: self.name } })

  // The security account is given the first sample company as its whole list, replacing any
  // companies it had.
  const guard = store.get<User>('user', sampleUserId('security'))!
  store.put('user', { ...guard, companyRefs: [companyRef(sampleCompanies[0]!)] })
}
