/*
 * Adds a sample report specification with rich content, and two monthly reports made from it. The
 * content is built first, because the metrics that the specification lists are collected from its
 * blocks and not written down a second time. Block ids come from a counter kept for the whole
 * module, so they depend on the order in which blocks are made. The seed runs after the figures,
 * on the first site only.
 */
import { defineArea } from '../../areas.ts'
import { namedRecordId } from '../../records/recordIds.ts'
import { day } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'
import { calculatedSpecs, metricSpecs } from './references.ts'
import { monthStart } from './samples.ts'

/**
 * Looked up by getMonth, which counts from 0, so January has to stay first.
 */
const months = [
  'Ocak',
  'Şubat',
  'Mart',
  'Nisan',
  'Mayıs',
  'Haziran',
  'Temmuz',
  'Ağustos',
  'Eylül',
  'Ekim',
  'Kasım',
  'Aralık',
]

let blocks = 0
/**
 * The id is derived from a running number, so a block put in the middle changes the ids of those
 * after it.
 */
const block = (type: string, data: object) => ({ id: namedRecordId(`report block ${blocks++}`), type, data })
const heading = (text: string) => block('header', { text, level: 2 })
const paragraph = (text: string) => block('paragraph', { text })

/** With the targets of the catalogue. */
function metricRef(code: string) {
  // The code has to be in the catalogue; an unknown one throws here.
  const { _id, name, _class } = metricSpecs.find((spec) => spec._id === code)!
  // Only calculated metrics can have a target, and the field is left out where there is none.
  const target = calculatedSpecs.find((spec) => spec._id === code)?.target
  return { _id, name, type: _class, ...(target && { target }) }
}

/**
 * Without by there is no comparison, and without over the block covers the time frame of the
 * specification.
 */
interface Shown {
  as: 'TABLE' | 'TABLE_TIMESERIES' | 'GRAPH' | 'METRIC_DETAIL'
  by?: 'FACILITY' | 'PROVINCE'
  over?: 'ALL_TIMES' | 'ONLY_CURRENT_REPORT'
}
/**
 * The inner id is worked out before block raises the counter, so both ids carry the same number:
 * "metric block 4" sits inside "report block 4".
 */
const metrics = ({ as, by, over }: Shown, ...codes: string[]) =>
  block('metricSpec', {
    id: namedRecordId(`metric block ${blocks}`),
    metricSpecRefs: codes.map(metricRef),
    displayType: as,
    comparisonType: by ?? 'NO_COMPARISON',
    timeFrame: over ?? 'REPORTSPECFRAME',
  })

function reportContent() {
  return {
    _class: 'com.halvestor.model.content.editorjs.EditorJsRichContent',
    blocks: [
      paragraph(
        'Bu rapor, işyerlerimizin <b>iş sağlığı ve güvenliği</b> ile çevre göstergelerini her ay bir araya getirir.',
      ),
      heading('Ayın özeti'),
      metrics(
        { as: 'TABLE', over: 'ONLY_CURRENT_REPORT' },
        'employee_count',
        'lost_time_incident_count',
        'near_miss_count',
        'energy_consumption',
      ),
      heading('Kaza sıklığı'),
      paragraph('Hedefi aşan aylar kırmızı noktayla gösterilir; nedenleri İSG kurulunda görüşülür.'),
      metrics(
        { as: 'TABLE_TIMESERIES' },
        'lost_time_incident_frequency_total',
        'total_incident_count_frequency',
        'near_miss_count',
      ),
      metrics({ as: 'METRIC_DETAIL' }, 'lost_day_severity'),
      heading('Çevre'),
      metrics({ as: 'GRAPH', over: 'ALL_TIMES' }, 'energy_consumption', 'water_consumption'),
      metrics(
        { as: 'TABLE', by: 'PROVINCE', over: 'ONLY_CURRENT_REPORT' },
        'energy_consumption',
        'waste_amount',
      ),
      block('list', {
        style: 'unordered',
        items: ['Enerji: elektrik ve doğal gaz sayaçları', 'Atık: lisanslı firmalara teslim edilen miktar'],
      }),
    ],
  }
}

/** A specification, and its reports for the last two months. */
function addReports(samples: Samples, site: Site): void {
  const content = reportContent()
  const named = content.blocks.flatMap(({ data }) =>
    'metricSpecRefs' in data ? (data.metricSpecRefs as ReturnType<typeof metricRef>[]) : [],
  )
  // A metric shown in several blocks is kept once, at its first place: the twelve mentions in the
  // content come to nine metrics.
  const metricSpecRefs = [...new Map(named.map((metric) => [metric._id, metric])).values()]
  // The inputs of the calculated metrics shown. Those that no block shows, here worked_hours,
  // total_incident_count and lost_days, go into dependentOnMetricSpecRefs so that companies are
  // asked for them too.
  const sources = calculatedSpecs
    .filter(({ _id }) => metricSpecRefs.some((metric) => metric._id === _id))
    .flatMap((spec) => spec.dependentOnMetricSpecIds as string[])
  const [everywhere] = samples.all('company-container')

  // Covers the twelve full months before the current one; the end is the last day of the previous
  // month.
  const spec = samples.add('metric-report-spec', site, {
    name: 'Aylık İSG ve çevre raporu',
    description: 'Yönetim kuruluna her ay sunulur.',
    state: 'Published',
    valueScope: 'MONTHLY',
    startDate: monthStart(12),
    endDate: monthStart(0) - day,
    applicableCompaniesContainerRefs: [refTo('company-container', everywhere!)],
    reportContent: content,
    metricSpecRefs,
    dependentOnMetricSpecRefs: metricSpecs.filter(
      ({ _id }) => sources.includes(_id) && !metricSpecRefs.some((metric) => metric._id === _id),
    ),
    metricReportComponents: [],
    tags: [],
    creationDate: monthStart(12) + 2 * day,
  })
  // The older report goes first, and reports.test.ts counts on that order.
  for (const monthsAgo of [2, 1]) {
    const startDate = monthStart(monthsAgo)
    const date = new Date(startDate)
    // The period ends on the last day of its month, and the report is due nine days after the next
    // month starts, on the 10th.
    samples.add('metric-report', site, {
      name: `${String(spec.name)}, ${months[date.getMonth()]} ${date.getFullYear()}`,
      metricReportSpecRef: refTo('metric-report-spec', spec),
      startDate,
      endDate: monthStart(monthsAgo - 1) - day,
      dueDate: monthStart(monthsAgo - 1) + 9 * day,
      tags: [],
      creationDate: Math.min(monthStart(monthsAgo - 1), Date.now()),
    })
  }
}

export default defineArea({
  seeds: {
    metricReports: { after: ['figures'], fill: ({ samples, sites }) => addReports(samples, sites[0]) },
  },
})
