import type { Condition } from '@/catalog/conditions'

/** Evaluates a condition on rights or modules. `lacks` answers for an id that stands directly in a `not`. */
export function meets<Id extends string>(
  condition: Condition<Id>,
  has: (id: Id) => boolean,
  lacks = (id: Id) => !has(id),
): boolean {
  const isMet = (inner: Condition<Id>) => meets(inner, has, lacks)
  if (typeof condition === 'string') return has(condition)
  if ('anyOf' in condition) return condition.anyOf.some(isMet)
  if ('allOf' in condition) return condition.allOf.every(isMet)
  return typeof condition.not === 'string' ? lacks(condition.not) : !isMet(condition.not)
}

/** Every id that a condition names. */
export function idsOf<Id extends string>(condition: Condition<Id>): Id[] {
  if (typeof condition === 'string') return [condition]
  if ('not' in condition) return idsOf(condition.not)
  return ('anyOf' in condition ? condition.anyOf : condition.allOf).flatMap(idsOf)
}
