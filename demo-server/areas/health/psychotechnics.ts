/*
 * Manages psychotechnic examinations and the rule about who needs them. Queries for examinations
 * also return entries for employees whom a rule covers but who were never examined, so that they
 * show up as due. The rule names employee groups, and `coveredBy` turns these into employees both
 * for such entries and for the route that lists them. The seeds create one rule and examine many,
 * but not all, of those who work at height.
 */
import type { Context } from 'hono'
import type { EntityQuery } from '../../../src/offline/queryMatcher.ts'
import { defineArea } from '../../areas.ts'
import type { Env, Reference } from '../../context.ts'
import { monthsLater } from '../../dates.ts'
import { readQuery } from '../../records/recordRoutes.ts'
import { type Records, typeOf } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { refTo } from '../../seed/samples.ts'
import { at, day } from '../../seed/random.ts'
import { shownTo } from '../employees/employeeRecords.ts'
import { requiredEmployees } from '../employees/employeeGroups.ts'

const path = 'psychological-exam'
const specPath = 'psychological-exam-spec'
const examName = 'Psikoteknik Muayene'
const specName = 'Psikoteknik muayene zorunluluğu'
const group = 'Yüksekte çalışanlar'
const idOf = (reference: unknown) => (reference as Reference | undefined)?._id

/** A group may have been deleted since. */
function coveredBy(records: Records, { requirementStrategy }: StoredRecord): StoredRecord[] {
  // References to groups that can't be found are dropped before `requiredEmployees` gets them. A
  // rule without a strategy is treated as one without groups.
  const { dynamicGroupRefs = [] } = (requirementStrategy ?? {}) as { dynamicGroupRefs?: Reference[] }
  const groups = dynamicGroupRefs.filter(({ _id }) => records.find('custom-employee-group', _id))
  return requiredEmployees(records, { dynamicGroupRefs: groups })
}

/** An entry without an id for everybody who needs an examination and never had one. */
function neverExamined(records: Records, query: EntityQuery, companyQuery?: EntityQuery) {
  // Taken from all examinations and not from the answer to the query. Otherwise somebody whose
  // examination the query leaves out would seem never examined.
  const examined = new Set(records.all(path).map(({ employeeRef }) => idOf(employeeRef)))
  const { companyIds, employeeIds } = query
  // Limits the entries to the companies and employees that the query is about. Without
  // `employeeIds` no condition on ids is passed, so the companies alone decide.
  const asked = new Set(
    records
      .query('employee', { companyIds, ...(employeeIds ? { ids: employeeIds } : {}) }, companyQuery)
      .map(({ _id }) => _id),
  )
  // An entry is due at the later of two dates, the start of the job and the creation of the rule.
  // Somebody employed since 2015 under a rule made in 2020 is due from 2020. Archived employees
  // are left out.
  const entries = records.all(specPath).flatMap((spec) =>
    coveredBy(records, spec)
      .filter(({ _id, archived }) => !archived && !examined.has(_id) && asked.has(_id))
      .map((employee) => ({
        employeeRef: refTo('employee', employee),
        companyRef: employee.companyRef,
        nextMandatoryDate: Math.max(Number(employee.jobStartDate), Number(spec.creationDate)),
      })),
  )
  // An employee covered by several rules would appear once for each. The map keeps one entry, that
  // of the last rule.
  return [...new Map(entries.map((entry) => [entry.employeeRef._id, entry])).values()]
}

/**
 * These conditions say whose records are wanted or how to present them, and ask nothing of an
 * examination itself. A name missing here makes a query count as narrowed, and the added entries
 * then disappear from its answer.
 */
const scope = new Set([
  'companyIds',
  'employeeIds',
  'fields',
  'zoneIds',
  'notPaged',
  'pageSize',
  'currentPage',
])
/** Any other condition is one that somebody without an examination can't meet. */
const isNarrowed = (query: EntityQuery) =>
  Object.entries(query).some(([name, value]) => !scope.has(name) && value !== undefined)

async function addNeverExamined(c: Context<Env>, next: () => Promise<void>): Promise<void> {
  // Hono keeps the parsed body, so the query handler can still read it after this.
  const { whole, companyQuery } = readQuery(await c.req.json<object>())
  await next()
  // A failed answer is passed on untouched, and so is one to a narrowed query.
  if (!c.res.ok || isNarrowed(whole)) return
  const answer = (await c.res.json()) as { list: unknown[] }
  // The added entries come after the examinations found and are recognisable by their missing id.
  const list = [...answer.list, ...neverExamined(c.var.records, whole, companyQuery)]
  // The old body has been read and can't be sent any more, so a new response takes its place with
  // the other fields of the answer kept.
  c.res = Response.json({ ...answer, list })
}

/**
 * Sets the interval in the route, in the reasons shown and in the seeds. The route counts 60
 * months, while the seeds count 5 × 365 = 1825 days.
 */
const years = 5

export default defineArea({
  defaults: {
    [path]: () => ({ name: examName }),
    [specPath]: () => ({ name: specName }),
  },
  routes(app) {
    // Matches paths whose next part begins with `query`, so variants of the query get the added
    // entries too.
    app.post(`/tulan/${path}/:query{query.*}`, addNeverExamined)

    app.post(`/tulan/${path}/next-mandatory-date/:companyId/:employeeId`, async (c) => {
      const { records } = c.var
      records.demand(typeOf(path).rights.create)
      records.get('company', c.req.param('companyId'))
      records.get('employee', c.req.param('employeeId'))
      // The body is a bare number, the time from which the interval runs, and not an object.
      const time = Number(await c.req.json<number>())
      const reason =
        records.user.languageId.toUpperCase() === 'TR'
          ? `En geç ${years} yılda bir yenilenir`
          : `At least every ${years} years`
      return c.json({ nextMandatoryDate: monthsLater(time, 12 * years), reason })
    })

    // Shows all whom the rule covers, examined or not. Each employee passes through `shownTo` with
    // the records of the reader.
    app.get(`/tulan/${specPath}/show-employees-of-strategy/:id`, (c) => {
      const { records } = c.var
      records.demand('EMPLOYEE_READ')
      const covered = coveredBy(records, records.get(specPath, c.req.param('id')))
      return c.json(covered.map((employee) => shownTo(records, employee)))
    })
  },
  seeds: {
    psychotechnics: {
      after: ['health', 'cooperation'],
      fill({ samples, sites }) {
        // The group comes from other seeds and must exist by now, as its reference goes into the
        // rule.
        const found = samples.all('custom-employee-group').find(({ name }) => name === group)!
        const [provider] = sites
        samples.add(specPath, provider, {
          name: specName,
          requirementStrategy: {
            _class: '.CustomEmployeeGroupBasedRequirementStrategy',
            dynamicGroupRefs: [refTo('custom-employee-group', found)],
          },
          creationDate: at(300),
        })
        // The texts of the seeded examinations are Turkish, so they are added only to sites with
        // that language.
        for (const site of sites.filter(({ language }) => language === 'tr')) {
          const { chance, doctor } = site
          const worksAtHeight = ({ skills }: StoredRecord) => [skills].flat().includes('Yüksekte çalışma')
          for (const employee of site.employees.filter(worksAtHeight)) {
            // Leaves some without an examination, so that there is somebody for `neverExamined` to
            // report.
            if (chance.chance(0.15)) continue
            const days = chance.number(20, 900)
            const examinationDate = at(days, chance.number(9, 16))
            const passedExam = chance.chance(0.92)
            // Whoever didn't pass comes again soon.
            const next = examinationDate + (passedExam ? years * 365 : 180) * day
            samples.of(path, site, {
              name: examName,
              employeeRef: refTo('employee', employee),
              examinedByRef: doctor,
              createdByRef: doctor,
              creationDate: examinationDate,
              examinationDate,
              psychologicalExam: passedExam
                ? 'Yönelimi ve dikkati yerinde, kaygı düzeyi olağan.'
                : 'Yüksekte belirgin kaygı tanımlıyor.',
              psychotechnicExam: passedExam
                ? 'Tepki süresi, mesafe algısı ve el göz koordinasyonu yeterli.'
                : 'Tepki süresi ve mesafe algısı sınırın altında.',
              passedExam,
              decision: passedExam ? 'Yüksekte çalışabilir.' : 'Yüksekte çalışması uygun değildir.',
              nextMandatoryDate: next,
              nextMandatoryDateReason: passedExam
                ? `En geç ${years} yılda bir yenilenir`
                : 'Kontrol muayenesi',
            })
          }
        }
      },
    },
  },
})
