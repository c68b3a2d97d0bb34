/** What stands at a path such as "employeeRef.name"; nothing when a step is missing. */
export function getByDotNotation(object: unknown, path: string): unknown {
  let value = object
  for (const name of path.split('.')) {
    if (value === null || typeof value !== 'object') return undefined
    value = (value as Record<string, unknown>)[name]
  }
  return value
}
