import type { Parts, User } from '../context.ts'
import { namedRecordId } from '../recordIds.ts'
import { occupationNames } from '../references/work.ts'
import type { StoredRecord } from '../store.ts'
import { sampleUserId } from './accounts.ts'
import { companyId, companyRef, departmentRef, sampleCompanies } from './companies.ts'
import { daysAgo, random, yearsAgo, type Random } from './random.ts'
import { plantId, providerId } from './tenants.ts'

const men =
  'Ahmet Mehmet Mustafa Murat Hüseyin İbrahim Osman Yusuf Emrah Kaan Tolga Serkan Volkan Onur Barış Uğur Ömer Erdem Dariusz Luca Jonas Milan'.split(
    ' ',
  )
const women =
  'Ayşe Fatma Emine Zeynep Elif Merve Gizem Hülya Derya Özlem Pınar Sibel Esra Büşra Ceren Nazlı Şule Tuğba Katarzyna Chiara Lena Ana'.split(
    ' ',
  )
const surnames =
  'Akkuş Aydoğan Başaran Bozkurt Canpolat Çetinkaya Dağlı Doğruyol Ekinci Erdoğmuş Gökçe Güneşli Işıldak Kalender Karataş Kocabaş Köseoğlu Öztepe Polatlı Sarıgül Şahinkaya Tekeli Uysal Ünsal Varol Yavuzer Yeşilyurt Zengin Nowicki Ferraro Lindqvist Horvat'.split(
    ' ',
  )
const bloodTypes = ['A Rh+', '0 Rh+', 'B Rh+', 'AB Rh+', 'A Rh-', '0 Rh-']

/** An identity number whose two check digits fit. */
function identityNumber(chance: Random): string {
  const digits = Array.from({ length: 9 }, (_, place) => chance.number(place ? 0 : 1, 9))
  const sum = (list: number[]) => list.reduce((total, digit) => total + digit, 0)
  const odd = sum(digits.filter((_, place) => place % 2 === 0))
  const even = sum(digits.filter((_, place) => place % 2 === 1))
  const tenth = (((odd * 7 - even) % 10) + 10) % 10
  return [...digits, tenth, (sum(digits) + tenth) % 10].join('')
}

function employeesOf(company: (typeof sampleCompanies)[number], index: number): StoredRecord[] {
  const chance = random(1000 + index)
  return Array.from({ length: company.employees }, (_, place) => {
    const female = chance.chance(0.35)
    const givenName = chance.pick(female ? women : men)
    const surname = chance.pick(surnames)
    const occupation = chance.pick(occupationNames)
    const age = chance.number(19, 63)
    return {
      _id: namedRecordId(`employee ${company.key} ${place}`),
      _class: 'com.halvestor.tulan.model.employee.Employee',
      ownerId: providerId,
      name: `${givenName} ${surname}`,
      givenName,
      surname,
      uniqueName: identityNumber(chance),
      internalUniqueName: String(1000 * (index + 1) + place + 1),
      gender: female ? 'FEMALE' : 'MALE',
      dateOfBirth: yearsAgo(age + 0.5),
      age,
      occupation: occupation.name,
      occupationCode: occupation,
      registrationType: chance.chance(0.04) ? 'INTERN' : 'EMPLOYEE',
      jobStartDate: daysAgo(chance.number(20, Math.min((age - 18) * 365, 5500))),
      bloodType: chance.pick(bloodTypes),
      companyRef: companyRef(company),
      departmentRef: departmentRef(company, chance.pick(company.departments)),
      creationDate: daysAgo(chance.number(10, 1200)),
      createdByRef: { type: 'MANAGING_USER', _id: sampleUserId('admin'), name: 'Selin Karaçınar' },
      archived: place > 0 && chance.chance(0.03),
    }
  })
}

/** The people of all client companies; the self-service account belongs to one of them. */
export function seedEmployees({ store }: Parts): void {
  const employees = sampleCompanies.flatMap(employeesOf)
  const user = store.get<User>('user', sampleUserId('employee'))!
  const self = {
    ...employees[0]!,
    name: user.name,
    givenName: user.givenName,
    surname: user.surname,
    gender: 'MALE',
  }
  employees[0] = self
  store.putAll('employee', employees)
  store.putAll('employee', [
    {
      _id: namedRecordId('employee plant 0'),
      _class: 'com.halvestor.tulan.model.employee.Employee',
      ownerId: plantId,
      name: 'Walter Quill',
      companyRef: { type: 'COMPANY', _id: companyId('plant'), name: 'Brackwater Castings Plant 1' },
    },
  ])
  store.put('user', { ...user, employeeRef: { type: 'EMPLOYEE', _id: self._id, name: self.name } })

  const guard = store.get<User>('user', sampleUserId('security'))!
  store.put('user', { ...guard, companyRefs: [companyRef(sampleCompanies[0]!)] })
}
