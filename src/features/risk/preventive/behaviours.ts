/*
 * Decides which behaviours a tenant's actions may have, filling gaps in the stored settings with
 * defaults.
 */
import type { ConfigStrategy } from '@/core/tenants/managingEntityService'
import type { Behaviour } from './preventive'

/** The behaviours that a tenant lets its actions have. */
export interface CapaBehaviourStrategy extends ConfigStrategy {
  actionBehaviourEnabled?: boolean
  processBehaviourEnabled?: boolean
}

/**
 * The two switches come after the spread so that a stored null also falls back to its default,
 * whereas a stored `_class` replaces the one above it.
 */
export const withDefaults = (stored: Partial<CapaBehaviourStrategy> | null): CapaBehaviourStrategy => ({
  _class: 'com.halvestor.tulan.model.managingentity.config.CapaBehaviourManagingEntityConfigStrategy',
  ...stored,
  actionBehaviourEnabled: stored?.actionBehaviourEnabled ?? true,
  processBehaviourEnabled: stored?.processBehaviourEnabled ?? false,
})

export function offeredBehaviours(
  stored: Partial<CapaBehaviourStrategy> | null,
  hasProcessModule: boolean,
): Behaviour[] {
  // Without the process module the stored settings are ignored, even a switched-off action
  // behaviour, and the result is `.ActionBehaviour` alone.
  const { actionBehaviourEnabled, processBehaviourEnabled } = withDefaults(hasProcessModule ? stored : null)
  return [
    ...(actionBehaviourEnabled ? (['.ActionBehaviour'] as const) : []),
    ...(processBehaviourEnabled ? (['.ProcessBehaviour'] as const) : []),
  ]
}
