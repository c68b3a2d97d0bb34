/**
 * The points at which a host looks up what other modules contribute, each with the type of one entry.
 *
 * @example
 * // The host:
 * declare module '@/framework/sections/contributions' {
 *   interface Contributions { taskSteps: LazyComponent }
 * }
 * // Another module:
 * contributions: { taskSteps: { PREVENTIVE: () => import('./PreventiveStep.vue') } }
 */
export interface Contributions {}

export type ContributionsByPoint = { [Point in keyof Contributions]?: Record<string, Contributions[Point]> }

const points = new Map<string, Map<string, unknown>>()

export function registerContribution(point: string, key: string, value: unknown): void {
  points.set(point, (points.get(point) ?? new Map()).set(key, value))
}

/**
 * What the modules contribute to a point, by key and in the order of the modules.
 *
 * @example
 * const step = contributionsTo('taskSteps').get(task.formKey)
 */
export function contributionsTo<Point extends keyof Contributions>(
  point: Point,
): ReadonlyMap<string, Contributions[Point]> {
  return (points.get(point) ?? new Map()) as ReadonlyMap<string, Contributions[Point]>
}
