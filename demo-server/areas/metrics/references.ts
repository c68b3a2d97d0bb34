import { defineArea, type ReferenceList } from '../../areas.ts'
import { itemsOf, named, rowsOf } from '../../seed/table.ts'

/** Figures that companies report every month: code | category | offered where many are looked at or entered. */
const entered = `
  employee_count | WORKFORCE | yes
  worked_hours | WORKFORCE | yes
  lost_time_incident_count | ACCIDENTS | yes
  total_incident_count | ACCIDENTS | yes
  lost_days | ACCIDENTS | yes
  near_miss_count | ACCIDENTS | yes
  training_hours | TRAINING | yes
  energy_consumption | ENVIRONMENT | yes
  water_consumption | ENVIRONMENT | yes
  waste_amount | ENVIRONMENT |`

/** Figures that follow from others: code | category | formula | what it should not exceed. */
const calculated = `
  lost_time_incident_frequency_total | ACCIDENTS | lost_time_incident_count * 1000000 / worked_hours | 8
  total_incident_count_frequency | ACCIDENTS | total_incident_count * 1000000 / worked_hours | 20
  lost_day_severity | ACCIDENTS | lost_days * 1000 / worked_hours | 0.2
  near_miss_per_employee | ACCIDENTS | near_miss_count / employee_count
  training_hours_per_employee | TRAINING | training_hours / employee_count`

const model = 'com.halvestor.tulan.model'
const enteredSpecs = rowsOf(entered).map(([code = '', category, bulk]) => ({
  _id: code,
  name: code,
  _class: `${model}.metric.MetricSpec`,
  categoryIds: [category],
  showOnBulkInsert: !!bulk,
}))
export const calculatedSpecs = rowsOf(calculated).map(
  ([code = '', category, expressionText = '', target]) => ({
    _id: code,
    name: code,
    _class: `${model}.metric.DependentMetricSpec`,
    categoryIds: [category],
    showOnBulkInsert: true,
    expressionText,
    dependentOnMetricSpecIds: expressionText.match(/[a-z]\w+/g) ?? [],
    ...(target && { target: Number(target) }),
  }),
)

export const metricSpecs = [...enteredSpecs, ...calculatedSpecs].map((spec, index) => ({
  ...spec,
  externalId: index + 1,
}))

/** Items of the sustainability standards: id | names | category | matching items of the other standard. */
const standards: Record<string, { class: string; items: string }> = {
  GRI: {
    class: `${model}.sustainability.GriSustainabilityStandard`,
    items: `
      302-1 | Kuruluş içindeki enerji tüketimi | Energy consumption within the organisation | 302 Enerji / 302 Energy | SDG-7 SDG-13
      303-5 | Su tüketimi | Water consumption | 303 Su / 303 Water | SDG-6
      305-1 | Doğrudan sera gazı emisyonları | Direct greenhouse gas emissions | 305 Emisyonlar / 305 Emissions | SDG-13
      306-3 | Oluşan atık | Waste generated | 306 Atık / 306 Waste | SDG-12
      403-1 | İSG yönetim sistemi | Occupational health and safety management system | 403 İş sağlığı ve güvenliği / 403 Occupational health and safety | SDG-8
      403-5 | Çalışanların İSG eğitimi | Worker training on health and safety | 403 İş sağlığı ve güvenliği / 403 Occupational health and safety | SDG-4 SDG-8
      403-9 | İşe bağlı yaralanmalar | Work-related injuries | 403 İş sağlığı ve güvenliği / 403 Occupational health and safety | SDG-3 SDG-8`,
  },
  SDG: {
    class: `${model}.sustainability.SdgSustainabilityStandard`,
    items: `
      SDG-3 | Sağlık ve kaliteli yaşam | Good health and well-being | İnsan / People | 403-9
      SDG-4 | Nitelikli eğitim | Quality education | İnsan / People | 403-5
      SDG-6 | Temiz su ve sanitasyon | Clean water and sanitation | Gezegen / Planet | 303-5
      SDG-7 | Erişilebilir ve temiz enerji | Affordable and clean energy | Refah / Prosperity | 302-1
      SDG-8 | İnsana yakışır iş ve ekonomik büyüme | Decent work and economic growth | Refah / Prosperity | 403-1 403-5 403-9
      SDG-12 | Sorumlu üretim ve tüketim | Responsible consumption and production | Gezegen / Planet | 306-3
      SDG-13 | İklim eylemi | Climate action | Gezegen / Planet | 302-1 305-1`,
  },
}

const standardItems = (language: string) =>
  Object.fromEntries(
    Object.entries(standards).map(([standard, { class: _class, items }]) => [
      standard,
      itemsOf(items, language, (_id, [names = '']) => {
        const category = names.split(' / ')[language === 'tr' ? 0 : 1]
        return { _class, categoryId: `${standard}-${names.split(' / ')[1]}`, category }
      }),
    ]),
  )

const matches = new Map(
  Object.values(standards).flatMap(({ items }) =>
    rowsOf(items).map(([id, , , , others = '']) => [id, others.split(' ')] as const),
  ),
)

const summaryGroups = `
  EXAMINATION | Muayeneler | Examinations
  HEALTHDATA_STATE.INCOMPLETE_EXAMINATION | Tamamlanmamış muayeneler | Incomplete examinations | EXAMINATION
  TRAINING | Eğitimler | Trainings
  TRAINING_SPEC | Eksik eğitimler | Missing trainings
  STOCK_ITEM | Tarihi geçen stok | Expiring stock
  STOCK_ITEM_INSUFFICIENT | Yetersiz stok | Insufficient stock | STOCK_ITEM
  EMERGENCY_PLAN | Acil durum planı | Emergency plan`

const namedSummaryGroups = named(summaryGroups, (_id, [category]) => ({
  category: category ?? _id,
  alertType: _id === 'EMERGENCY_PLAN' ? 'DAILY' : 'WEEKLY_AND_MONTHLY',
}))

const references: Record<string, ReferenceList> = {
  'metric-specs': metricSpecs,
  'sustainability-categories-map': ({ language }) => standardItems(language),
  'matching-sustainability-standard': ({ language, rest: [id = ''] }) => {
    const wanted = matches.get(id)
    const all = Object.values(standardItems(language)).flat()
    return wanted && all.filter(({ _id }) => wanted.includes(_id))
  },
  'summary-groups': namedSummaryGroups,
  relatedsummarygroups: namedSummaryGroups,
}

export default defineArea({ references })
