/*
 * Plans the recurring checks of a job and reports them year by year. When a check is made, its
 * schedule is turned into a list of dates that is stored inside the record; from then on the
 * routes work on that list and don't calculate it again. A single date is marked or described by
 * sending it back whole. The JSON report and the printed plan share reportOf, so they show the
 * same checks. The seed gives sample jobs a set of checks with a partly completed past.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { newRecordId } from '../../records/recordIds.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { hazardOf } from '../../seed/employees.ts'
import { at, day } from '../../seed/random.ts'
import type { Site } from '../../seed/samples.ts'
import { planDates } from './planDates.ts'
import { type PlannedDate, printPlan } from './planPrint.ts'

/**
 * A planned date with an id of its own, by which the client can send back one date without naming
 * the check.
 */
interface PlanItem extends PlannedDate {
  _id: string
  description?: string
}

/**
 * The schedule and its period are kept next to the dates that were worked out from them.
 */
interface Monitorable extends StoredRecord {
  jobId?: string
  relatedConcept?: string
  cronExpression?: string
  fromDate?: number
  untilDate?: number
  assigneeRefs?: Reference[]
  monitoringPlanItems?: PlanItem[]
}

/**
 * Headings for the printed plan by relatedConcept. The keys must stay spelled as they are stored
 * in the records, or a group falls back to the heading for unknown kinds.
 */
const kinds: Record<string, Record<'tr' | 'en', string>> = {
  COMMITEE: { tr: 'Kurul toplantısı', en: 'Committee meeting' },
  FIELDINSPECTION: { tr: 'Saha denetimi', en: 'Field inspection' },
  MEASUREMENT: { tr: 'Ölçüm', en: 'Measurement' },
  MAINTENANCE: { tr: 'Bakım', en: 'Maintenance' },
}

/**
 * Without a period the plan runs from now for 365 days; with a start alone, for 365 days from that
 * start. The dates begin as not completed.
 */
const itemsOf = ({ cronExpression, fromDate = Date.now(), untilDate }: Partial<Monitorable>): PlanItem[] =>
  planDates(cronExpression, fromDate, untilDate ?? fromDate + 365 * day).map((dueDate) => ({
    _id: newRecordId(),
    dueDate,
    completed: false,
  }))

/** The checks of a job that come in a year, each with its dates of that year. */
function reportOf(records: Records, companyId: string, jobId: string, year: string): Monitorable[] {
  // The year arrives as text from the path, so it is compared as text. It is the year in the
  // server's time zone, which matters for dates close to New Year.
  const isOfYear = ({ dueDate }: PlanItem) => String(new Date(dueDate!).getFullYear()) === year
  // Dates are cut down to the year before empty checks are dropped. A check with dates in December
  // 2024 and January 2025 appears in the report for 2025 with the January date alone. The records
  // are copied, so the stored lists stay whole.
  return records
    .query<Monitorable>('monitorable', { companyIds: [companyId], notPaged: true })
    .filter((one) => one.jobId === jobId)
    .map((one) => ({ ...one, monitoringPlanItems: one.monitoringPlanItems?.filter(isOfYear) ?? [] }))
    .filter((one) => one.monitoringPlanItems.length)
}

/**
 * The last part is a cron expression that begins with the seconds, as Quartz writes them.
 */
type Check = [name: string, kind: string, schedule: string]

const safetyChecks = (site: Site): Check[] => [
  [
    'İSG kurulu toplantısı',
    'COMMITEE',
    hazardOf(site.company) === 'HIGH' ? '0 0 14 ? * 4#2' : '0 0 14 ? */2 4#2',
  ],
  ['Haftalık saha turu', 'FIELDINSPECTION', '0 0 10 ? * 2'],
  ['Yangın söndürücü ve hortum dolabı kontrolü', 'FIELDINSPECTION', '0 0 10 ? * 3#1'],
  ['Acil çıkış ve yönlendirme kontrolü', 'FIELDINSPECTION', '0 0 10 ? */3 5#1'],
  ['Gürültü ölçümü', 'MEASUREMENT', '0 0 9 ? 5 3#2'],
  ['Aydınlatma ölçümü', 'MEASUREMENT', '0 0 9 ? 11 3#2'],
  ['Toz ve kimyasal maruziyet ölçümü', 'MEASUREMENT', '0 0 9 ? 5,11 4#2'],
  ['Forklift periyodik kontrolü', 'MAINTENANCE', '0 0 9 ? 1,4,7,10 6L'],
  ['Basınçlı kaplar ve kompresör kontrolü', 'MAINTENANCE', '0 0 9 ? 3 4#3'],
  ['Elektrik tesisatı ve topraklama ölçümü', 'MAINTENANCE', '0 0 9 ? 9 4#3'],
  ['Yangın algılama sistemi bakımı', 'MAINTENANCE', '0 0 9 ? 6,12 5#3'],
]
/**
 * Given to jobs with the occupational health scope in place of the safety checks. They don't
 * depend on the site.
 */
const healthChecks: Check[] = [
  ['İlk yardım dolaplarının kontrolü', 'FIELDINSPECTION', '0 0 10 ? * 4#1'],
  ['Yemekhane hijyen denetimi', 'FIELDINSPECTION', '0 0 11 ? */2 3#3'],
  ['İçme suyu analizi', 'MEASUREMENT', '0 0 9 ? 4,10 2#2'],
]
/**
 * Remarks for some of the completed sample dates.
 */
const findings = ['Uygunsuzluk görülmedi.', 'İki eksik aynı gün giderildi.', 'Tutanak belgelere eklendi.']

export default defineArea({
  routes(app, { store }) {
    // Asked for when a check is changed or deleted and when one of its dates is sent back.
    const mayModify = 'UI_MONITORINGITEM_MODIFY'

    // Here PUT makes a record and POST changes one.
    app.put('/tulan/monitorable', async (c) => {
      const { relatedJob: _job, ...sent } = await c.req.json<Monitorable>()
      // Without a schedule there would be nothing to work the dates out from.
      if (!sent.name || !sent.cronExpression) throw new Refusal(400, 'MALFORMED_REQUEST')
      // The calculated dates come after the sent fields and so replace any that the client put in.
      return c.json(c.var.records.create('monitorable', { ...sent, monitoringPlanItems: itemsOf(sent) }))
    })
    app.post('/tulan/monitorable', async (c) => {
      const { records } = c.var
      records.demand(mayModify)
      // Schedule and period are not taken over, as the stored dates would no longer agree with
      // them. The client has to send all three fields, because one that is left out overwrites the
      // known value with undefined.
      const { name, description, assigneeRefs, _id } = await c.req.json<Monitorable>()
      const known = records.get<Monitorable>('monitorable', _id)
      return c.json(store.put('monitorable', { ...known, name, description, assigneeRefs }))
    })
    app.delete('/tulan/monitorable/:id', (c) => {
      const { records } = c.var
      records.demand(mayModify)
      store.remove('monitorable', records.get('monitorable', c.req.param('id'))._id)
      return c.json({ removed: true })
    })

    app.post('/tulan/monitorable/monitoringPlanItem', async (c) => {
      const { records } = c.var
      records.demand(mayModify)
      const sent = await c.req.json<PlanItem>()
      // The request names no check, so the one that holds the date is found by searching the lists
      // of all checks.
      const isSent = ({ _id }: PlanItem) => _id === sent._id
      const known = records
        .all<Monitorable>('monitorable')
        .find(({ monitoringPlanItems }) => monitoringPlanItems?.some(isSent))
      if (!known) throw notFound()
      // The sent item takes the place of the old one completely and isn't merged with it; the
      // order of the dates stays.
      const monitoringPlanItems = known.monitoringPlanItems!.map((item) => (isSent(item) ? sent : item))
      store.put('monitorable', { ...known, monitoringPlanItems })
      return c.json(sent)
    })

    app.get('/tulan/monitorable/monitoring-report/company/:company/:job/:year', (c) => {
      const { company, job, year } = c.req.param()
      const { records } = c.var
      records.get('company', company)
      return c.json(reportOf(records, company, records.get('job', job)._id, year))
    })
    app.get('/tulan/monitorable/monitoring-table/pdf/:company/:job/:year', (c) => {
      const { records, user } = c.var
      const { company, job, year } = c.req.param()
      // Any language other than Turkish gets the English plan.
      const language = user.languageId.toLowerCase() === 'tr' ? 'tr' : 'en'
      const checks = reportOf(records, company, job, year)
      // Kinds in the order in which they first appear, which becomes the order of the groups in
      // print.
      const groups = [...new Set(checks.map(({ relatedConcept = '' }) => relatedConcept))]
      // Rows are gathered by kind so that a group stands together: checks of the kinds A, B, A are
      // printed as A, A, B.
      return printPlan(c, {
        title: { tr: 'İzleme ve ölçme planı', en: 'Monitoring plan' },
        year,
        company: records.get('company', company),
        job: records.get('job', job),
        rows: groups.flatMap((kind) =>
          checks
            .filter(({ relatedConcept = '' }) => relatedConcept === kind)
            .map(({ name, assigneeRefs, monitoringPlanItems: dates = [] }) => ({
              group: kinds[kind]?.[language] ?? (language === 'tr' ? 'Bilinmiyor' : 'Unknown'),
              name: String(name),
              assigneeRefs,
              dates,
            })),
        ),
      })
    })
  },

  seeds: {
    monitoring: {
      fill({ samples, sites }) {
        // The names of the checks are Turkish, so sites with another language get none.
        for (const site of sites.filter(({ language }) => language === 'tr'))
          for (const job of samples.ofSite('job', site)) {
            // Object() turns a missing contract into an empty object, so the job then simply
            // counts as a safety job.
            const isHealth = Object(job.jobContract).contractScopeRef?._id === 'OCCUPATIONALHEALTH'
            const { chance } = site
            for (const [name, relatedConcept, cronExpression] of isHealth
              ? healthChecks
              : safetyChecks(site)) {
              const period = { fromDate: at(360, 8), untilDate: at(-200, 18) }
              // A date before at(25) counts as done. A later one must already be past and then has
              // a chance of 0.7.
              const isDone = (dueDate = 0) => dueDate < at(25) || (dueDate < Date.now() && chance.chance(0.7))
              samples.of('monitorable', site, {
                _class: '.Monitorable',
                jobId: job._id,
                name,
                relatedConcept,
                cronExpression,
                ...period,
                assigneeRefs: [isHealth ? site.doctor : site.safety],
                monitoringPlanItems: planDates(cronExpression, period.fromDate, period.untilDate).map(
                  (dueDate) => {
                    // A few older dates stay open as well. The chance of completion is 0.97 for
                    // those before at(25) and 0.7 × 0.97, about 0.68, for more recent ones.
                    const completed = isDone(dueDate) && chance.chance(0.97)
                    return {
                      _id: newRecordId(),
                      dueDate,
                      completed,
                      ...(completed && chance.chance(0.3) && { description: chance.pick(findings) }),
                    }
                  },
                ),
                creationDate: at(360),
              })
            }
          }
      },
    },
  },
})
