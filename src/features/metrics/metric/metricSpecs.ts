import { referenceService } from '@/core/records/referenceService'
import type { EntityReference } from '@/core/records/types'
import { codeText, t } from '@/ui/translate'
import type { MetricSpec } from './metric'

export const readMetricSpecs = (): Promise<MetricSpec[]> => referenceService.getMetricSpecs<MetricSpec[]>()

type Classed = Partial<MetricSpec> | EntityReference

const classOf = (spec: Classed): string =>
  ('_class' in spec && spec._class) || ('type' in spec && spec.type) || ''

/** The server calculates its values, so nobody enters them. */
export const isCalculated = (spec: Classed): boolean => classOf(spec).includes('.DependentMetricSpec')

/** What is divided by something differs between groups of companies, and has no total. */
export const isRate = ({ expressionText = '' }: Partial<MetricSpec>): boolean => expressionText.includes('/')

const collator = new Intl.Collator('en', { numeric: true })

/** Those that users enter, in the order of the catalogue. */
export const enteredSpecs = (specs: readonly MetricSpec[]): MetricSpec[] =>
  specs
    .filter((spec) => !isCalculated(spec))
    .toSorted((one, other) => collator.compare(String(one.externalId), String(other.externalId)))

export const metricCategory = (id?: string): string => t(id ? `METRIC.CATEGORY.${id}` : 'UNDEFINED')

/** Of a specification, a reference to one, or the name of a class. */
export const metricSpecClass = (spec: Classed | string): string =>
  codeText(`METRIC.CLASSES.${typeof spec === 'string' ? spec : classOf(spec)}`)

/** A formula with the names of the metrics in place of their codes. */
export function readableFormula(expression: string, specs: readonly MetricSpec[]): string {
  const names = new Map(specs.map(({ _id, name }) => [_id, codeText(`METRIC.NAME.${name}`)]))
  return expression.replace(/[a-z_]+/g, (code) => names.get(code) ?? code)
}
