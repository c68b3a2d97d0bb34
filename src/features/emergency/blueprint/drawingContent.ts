/**
 * What a drawing's text says, to compare it with another. The time of writing doesn't count, nor do the last
 * digits of places, which change when objects are selected together.
 */
export function contentOf(json = '{}'): string {
  const { objects, connectionSystem } = JSON.parse(json) as Record<string, unknown>
  return JSON.stringify([objects, connectionSystem], (_, value: unknown) =>
    typeof value === 'number' ? Math.round(value * 100) / 100 : value,
  )
}
