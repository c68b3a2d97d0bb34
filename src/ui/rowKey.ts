const keys = new WeakMap<object, number>()
let lastKey = 0

/**
 * Tells rows apart that have no id yet, so that each keeps its fields when another one goes.
 *
 * @example <li v-for="step in steps" :key="rowKey(step)">
 */
export function rowKey(row: object): number {
  const key = keys.get(row) ?? ++lastKey
  keys.set(row, key)
  return key
}
