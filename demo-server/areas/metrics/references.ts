/*
 * Holds the catalogue of metrics and of summary groups, written as small text tables and turned
 * into reference lists. Entered metrics come from companies, calculated ones carry a formula over
 * the entered ones, and both end up in one numbered list. Other areas tell the two kinds apart by
 * whether expressionText is present, so an entered metric must not have that field.
 */
import { defineArea, type ReferenceList } from '../../areas.ts'
import { named, rowsOf } from '../../seed/table.ts'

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
/**
 * The code serves as both id and name, so formulas, which use codes, can be matched against
 * either. An empty last column, as with waste_amount, gives showOnBulkInsert false.
 */
const enteredSpecs = rowsOf(entered).map(([code = '', category, bulk]) => ({
  _id: code,
  name: code,
  _class: `${model}.metric.MetricSpec`,
  categoryIds: [category],
  showOnBulkInsert: !!bulk,
}))
/**
 * The inputs are read off the formula as words that begin with a lower-case letter, so "lost_days
 * * 1000 / worked_hours" gives lost_days and worked_hours but not 1000. A row without a last
 * column gets no target field.
 */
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

/**
 * Numbers follow the position, 1 to 10 for the entered metrics and 11 to 15 for the calculated
 * ones, so a new entered metric shifts every calculated one.
 */
export const metricSpecs = [...enteredSpecs, ...calculatedSpecs].map((spec, index) => ({
  ...spec,
  externalId: index + 1,
}))

const summaryGroups = `
  EXAMINATION | Muayeneler | Examinations
  HEALTHDATA_STATE.INCOMPLETE_EXAMINATION | Tamamlanmamış muayeneler | Incomplete examinations | EXAMINATION
  TRAINING | Eğitimler | Trainings
  TRAINING_SPEC | Eksik eğitimler | Missing trainings
  IMMUNIZATION_PROGRAM | Bağışıklama programları | Immunisation programmes
  STOCK_ITEM | Tarihi geçen stok | Expiring stock
  STOCK_ITEM_INSUFFICIENT | Yetersiz stok | Insufficient stock | STOCK_ITEM
  EMERGENCY_PLAN | Acil durum planı | Emergency plan`

/**
 * A group without a fourth column is its own category, as TRAINING is; STOCK_ITEM_INSUFFICIENT
 * falls under STOCK_ITEM.
 */
const namedSummaryGroups = named(summaryGroups, (_id, [category]) => ({
  category: category ?? _id,
  alertType: _id === 'EMERGENCY_PLAN' ? 'DAILY' : 'WEEKLY_AND_MONTHLY',
}))

const references: Record<string, ReferenceList> = {
  'metric-specs': metricSpecs,
  'summary-groups': namedSummaryGroups,
  relatedsummarygroups: namedSummaryGroups,
}

export default defineArea({ references })
