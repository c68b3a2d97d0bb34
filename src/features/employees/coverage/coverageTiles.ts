import type { Coverage, CoverageRow, CoverageTile, Proof } from './useCoverage'

interface Needs<Kind extends Proof> {
  /** So many things everybody needs. */
  needed: number
  /** So many of them the employee lacks. */
  lacking(row: CoverageRow<Kind>): number
  /** So many all of them have. */
  present: number
  /**
   * Keys of the texts: for the employees, those who have everything and those who lack something; then for
   * what they have, need and lack together.
   */
  labels: readonly [string, string, string, string, string, string]
}

/** The figures of a requirement that asks for several things, such as tests or permits. */
export function coverageTiles<Kind extends Proof>(
  { rows }: Coverage<Kind>,
  { needed, lacking, present, labels }: Needs<Kind>,
): CoverageTile[] {
  const missing = rows.map(lacking)
  const incomplete = missing.filter(Boolean).length
  const figures: [CoverageTile['kind'], number][] = [
    ['required', rows.length],
    ['present', rows.length - incomplete],
    ['missing', incomplete],
    ['present', present],
    ['required', rows.length * needed],
    ['missing', missing.reduce((sum, count) => sum + count, 0)],
  ]
  return figures.map(([kind, count], place) => ({ label: labels[place]!, kind, count }))
}
