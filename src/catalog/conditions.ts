import type { ModuleId } from './modules'
import type { RightId } from './rights'

export type Condition<Id extends string> =
  | Id
  | { anyOf: readonly Condition<Id>[] }
  | { allOf: readonly Condition<Id>[] }
  | { not: Condition<Id> }

/**
 * A right, or several that are combined.
 * @example
 * permission: { allOf: ['USER_CREATE', { not: 'USER_LIST' }] }
 */
export type RightCondition = Condition<RightId>

/** Asks for no right: whoever gets to see the place may. */
export const everybody = { allOf: [] } as const satisfies RightCondition

/**
 * A module, or several that are combined.
 * @example
 * <module-show :of="{ anyOf: ['SAFETY', 'HEALTHCARE'] }">
 */
export type ModuleCondition = Condition<ModuleId>
