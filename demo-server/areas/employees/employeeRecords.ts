/*
 * Serves employees, their photos and their sensitive information over HTTP, on top of the shared
 * records and store. Employees sent one at a time pass through `checked` before they are saved,
 * and the employees these handlers answer with pass through `shownTo`, which drops health data for
 * users without the health right. Saving sensitive information also copies its groups and
 * diagnoses onto the employee, where queries and `shownTo` read them. Some handlers call `next` to
 * leave a request to handlers registered elsewhere.
 */
import type { Context } from 'hono'
import { defineArea } from '../../areas.ts'
import type { Env, Reference } from '../../context.ts'
import { pickFields, selectRecords } from '../../records/query.ts'
import { readQuery } from '../../records/recordRoutes.ts'
import { type Records, typeOf } from '../../records/records.ts'
import { reportOf } from '../../records/reports.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { notFound, Refusal } from '../../refusal.ts'

type Fields = Record<string, unknown>

/**
 * `properties` maps a risk group's id to whether it applies, and `medicalInfo` has the same shape
 * that `shownTo` builds for an employee.
 */
interface Sensitive extends StoredRecord {
  employeeRef?: Reference
  properties?: Record<string, boolean>
  medicalInfo?: { chronicDiseaseDiagnosii?: { diagnosisRef: Reference }[] }
}

const sensitiveRight = 'SENSITIVE_PERSONALINFO_LIST'
const healthRight = 'EMPLOYEE_HEALTHRELATEDINFO_LIST'
const photoTypes = ['image/png', 'image/jpeg', 'image/gif', 'image/webp']

/**
 * A missing reference gives undefined instead of throwing, so callers can compare or default the
 * result.
 */
const idOf = (reference: unknown) => (reference as Reference | undefined)?._id

/**
 * Counts completed years; a date that is not a number gives no age at all.
 */
function ageOf(dateOfBirth: unknown): number | undefined {
  if (typeof dateOfBirth !== 'number') return undefined
  const [born, today] = [new Date(dateOfBirth), new Date()]
  const years = today.getFullYear() - born.getFullYear()
  // `setFullYear` moves `born` to this year's birthday and returns its timestamp, so `years` has
  // to be worked out before. Someone born on 10 December 1980 gets 44 - 1 = 43 on 1 June 2024,
  // because the birthday is still ahead.
  return born.setFullYear(today.getFullYear()) > today.getTime() ? years - 1 : years
}

/** What was sent, with what only the server may say of an employee. */
function checked(records: Records, sent: Fields, known?: StoredRecord): Fields {
  if (!sent.name || !idOf(sent.companyRef)) throw new Refusal(400, 'MALFORMED_REQUEST')
  // The record's own `_id` is left out so that an update can keep its `uniqueName`. The same
  // `uniqueName` may occur in two different companies.
  const isSamePerson = (other: StoredRecord) =>
    other._id !== sent._id &&
    other.uniqueName === sent.uniqueName &&
    idOf(other.companyRef) === idOf(sent.companyRef)
  // Employees without a `uniqueName` skip this check, so any number of them can exist in a
  // company.
  if (sent.uniqueName && records.all('employee').some(isSamePerson))
    throw new Refusal(409, 'EMPLOYEE_UNIQUEID_TAKEN')
  // These three come from the stored employee, whatever the client sent. On a create there is no
  // stored employee, so both lists start empty.
  const { photoExists, riskGroupIds = [], chronicDiseaseRefs = [] } = known ?? ({} as Fields)
  // Who doesn't see it doesn't send it.
  const bloodType = records.holds(healthRight) || 'bloodType' in sent ? sent.bloodType : known?.bloodType
  const age = ageOf(sent.dateOfBirth)
  // The order matters: the keys after `...sent` overwrite what the client sent under the same
  // names. `medicalInfo` is cleared because `shownTo` rebuilds it from `chronicDiseaseRefs`.
  return { ...sent, age, bloodType, photoExists, riskGroupIds, chronicDiseaseRefs, medicalInfo: undefined }
}

/** An employee as this user may see it. */
export function shownTo(records: Records, employee: StoredRecord): StoredRecord {
  // The three health fields are taken out by name, so a new health field on employees has to be
  // added here too.
  const { bloodType: _bloodType, chronicDiseaseRefs, riskGroupIds: _groups, ...general } = employee
  if (!records.holds(healthRight)) return general as StoredRecord
  const diagnoses = (chronicDiseaseRefs ?? []) as Reference[]
  const chronicDiseaseDiagnosii = diagnoses.map((diagnosisRef) => ({ diagnosisRef }))
  // The diagnoses are wrapped in the shape of sensitive information; an employee without any is
  // returned unchanged.
  return diagnoses.length ? { ...employee, medicalInfo: { chronicDiseaseDiagnosii } } : employee
}

/** Queries and tiles find people by what their sensitive data says. */
function copyToEmployee(store: Store, employee: StoredRecord, { properties = {}, medicalInfo }: Sensitive) {
  // Only groups marked true count: `{ a: true, b: false }` gives `['a']`.
  const riskGroupIds = Object.keys(properties).filter((id) => properties[id])
  // A derived group, so that women on night shift can be found by a single id.
  if (properties.nightShift && employee.gender === 'FEMALE') riskGroupIds.push('nightShiftFemale')
  const chronicDiseaseRefs = medicalInfo?.chronicDiseaseDiagnosii?.map(({ diagnosisRef }) => diagnosisRef)
  // Both lists are replaced as a whole, so saving without `medicalInfo` empties the employee's
  // diagnoses.
  store.put('employee', { ...employee, riskGroupIds, chronicDiseaseRefs: chronicDiseaseRefs ?? [] })
}

/** The report is about all who fit; pages follow the names. */
function listWithReport(records: Records, body: object) {
  const { whole, companyQuery } = readQuery(body)
  // Filtering by chronic disease tells who is ill even if no health field is shown, so it needs
  // the health right.
  records.demand(whole.chronicDiseased ? healthRight : 'EMPLOYEE_READ')
  // `notPaged` comes after `...whole` to override the page that was asked for; otherwise the
  // report would count one page only.
  const all = records.query('employee', { ...whole, notPaged: true }, companyQuery)
  const { pageSize, currentPage, notPaged, sort = { field: 'name' } } = whole
  // A missing `pageSize` becomes NaN, which is not above 0, so the whole list is returned.
  const isPaged = !notPaged && Number(pageSize) > 0
  // The query above has already dealt with archived employees, so this step only sorts and cuts
  // the page.
  const found = isPaged ? selectRecords(all, { includeArchiveds: true, pageSize, currentPage, sort }) : all
  const shown = found.map((employee) => shownTo(records, employee))
  // Fields are picked after `shownTo`, so naming a hidden field in the query doesn't bring it
  // back.
  return { list: pickFields(shown, whole), report: reportOf(records, 'EMPLOYEE', all, whole) }
}

/**
 * Checks no rights itself; the caller has to establish that the user may see this employee.
 */
export function answerPhoto(c: Context<Env>, store: Store, employeeId: string): Response {
  const photo = store.get('employee-photo', employeeId)
  if (!photo) throw notFound()
  const data = new Uint8Array(Buffer.from(String(photo.data), 'base64'))
  return c.body(data, 200, { 'Content-Type': String(photo.mimeType) })
}

export default defineArea({
  recordTypes: [
    {
      path: 'sensitive-info',
      className: 'com.halvestor.tulan.model.employee.SensitivePersonalInfo',
      name: 'SENSITIVE_PERSONALINFO',
      rights: {
        list: sensitiveRight,
        read: sensitiveRight,
        create: sensitiveRight,
        modifyOwn: sensitiveRight,
        modifyOthers: sensitiveRight,
        deleteOwn: sensitiveRight,
        deleteOthers: 'OTHERUSER_RELATED_DATA_DELETE',
      },
    },
  ],
  routes(app, { store }) {
    // Only 24 lower-case hexadecimal digits count as an id, so paths such as
    // `/tulan/employee/query` don't match.
    const one = '/tulan/employee/:id{[0-9a-f]{24}}'

    app.on(['POST', 'PUT'], '/tulan/employee', async (c, next) => {
      const { records } = c.var
      const sent = await c.req.json<Fields | Fields[]>()
      // A list of employees is left to the next handler. Hono keeps the parsed body, so that
      // handler can read it again.
      if (Array.isArray(sent)) return next()
      const saved =
        c.req.method === 'POST'
          ? records.create('employee', checked(records, sent))
          : records.update('employee', checked(records, sent, records.get('employee', String(sent._id))))
      // The saved employee may hold a blood type that `checked` kept from before, so the answer is
      // filtered as well.
      return c.json(shownTo(records, saved))
    })
    app.get(one, (c) => {
      const { records } = c.var
      records.demand('EMPLOYEE_READ')
      return c.json(shownTo(records, records.get('employee', c.req.param('id'))))
    })
    // The person's records have to be kept, so a delete archives.
    app.delete(one, (c) => {
      const { records } = c.var
      // Read before the removal, because this copy is what is put back as archived.
      const employee = records.get('employee', c.req.param('id'))
      const result = records.remove('employee', employee._id)
      if (result.removed) store.put('employee', { ...employee, archived: true })
      return c.json(result)
    })

    for (const form of ['', '/with-companyquery'])
      app.post(`/tulan/employee/query${form}`, async (c, next) => {
        const { records } = c.var
        // Users with the health right need nothing hidden, so the next handler answers them.
        if (records.holds(healthRight)) return next()
        const { whole, companyQuery } = readQuery(await c.req.json())
        records.demand(whole.chronicDiseased ? healthRight : typeOf('employee').rights.list)
        const shown = records.query('employee', whole, companyQuery).map((one) => shownTo(records, one))
        return c.json({ list: pickFields(shown, whole) })
      })
    for (const form of ['/report', '/report-with-companyquery'])
      app.post(`/tulan/employee/query${form}`, async (c) =>
        c.json(listWithReport(c.var.records, await c.req.json())),
      )
    for (const form of ['', '/with-companyquery', '/report', '/report-with-companyquery'])
      app.post(`/tulan/employee/employee-chronic/query${form}`, async (c) => {
        c.var.records.demand('LIST_CHRONIC')
        // `chronicDiseased` comes last so the body can't switch it off. It also makes
        // `listWithReport` demand the health right on top of `LIST_CHRONIC`.
        const body = { ...(await c.req.json<object>()), chronicDiseased: true }
        const { list, report } = listWithReport(c.var.records, body)
        return c.json(form.includes('report') ? { list, report } : { list })
      })

    app.post('/tulan/employee/:id/img', async (c) => {
      const { records } = c.var
      const employee = records.get('employee', c.req.param('id'))
      records.demandChange('employee', employee, 'modify')
      const file = (await c.req.formData()).get('employeeImg')
      // A missing field or plain text is not a `File`, so it is refused here too.
      if (!(file instanceof File) || !photoTypes.includes(file.type)) throw new Refusal(400, 'NOT_A_PHOTO')
      const data = Buffer.from(await file.arrayBuffer()).toString('base64')
      // The photo is stored under the employee's own id, which is how `answerPhoto` finds it.
      store.put('employee-photo', { _id: employee._id, mimeType: file.type, data })
      return c.json(shownTo(records, store.put('employee', { ...employee, photoExists: true })))
    })
    app.on('GET', ['/tulan/employee/:id/img', '/tulan/employee/:id/img/'], (c) => {
      // Looking up the employee first means that an unknown id fails before any photo is read.
      const { _id } = c.var.records.get('employee', c.req.param('id')!)
      return answerPhoto(c, store, _id)
    })

    app.on(['POST', 'PUT'], '/tulan/sensitive-info', async (c) => {
      const { records } = c.var
      records.demand(sensitiveRight)
      const sent = await c.req.json<Sensitive>()
      const employee = records.get('employee', idOf(sent.employeeRef) ?? '')
      const isNew = c.req.method === 'POST'
      // An employee has at most one such record, so a second POST is refused and changes have to
      // come by PUT.
      if (isNew && records.query('sensitive-info', { employeeIds: [employee._id] }).length)
        throw new Refusal(409, 'ALREADY_EXISTS')
      const saved = isNew ? records.create('sensitive-info', sent) : records.update('sensitive-info', sent)
      // Runs after the save and uses its result, so a refused save leaves the employee untouched.
      copyToEmployee(store, employee, saved)
      return c.json(saved)
    })
  },
})
