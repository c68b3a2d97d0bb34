import { modules } from '@/features'
import { registerModules } from '@/framework/declaration/registerModules'
import { isDeclared, registerStates } from '@/framework/router/router'
import type { StateDef } from '@/framework/router/stateDef'
import { coming } from '@/framework/states/coming'
import { chooserStates } from '@/shell/choosers/chooserStates'
import shell from './module'
import { comingStates } from './states/comingStates'
import { generalStates } from './states/generalStates'
import { startStates } from './states/startStates'

const isPlaceholder = ({ component }: StateDef): boolean => component === coming

/**
 * Registers the shell's states and the features, and answers with what had to be left out. A placeholder
 * gives way to a feature's state of the same name.
 */
export function registerPages(): string[] {
  registerStates([
    ...startStates,
    ...generalStates.filter((state) => !isPlaceholder(state)),
    ...chooserStates,
  ])
  const faults = registerModules({ ...modules, shell })
  const placeholders = [...generalStates.filter(isPlaceholder), ...comingStates]
  registerStates(placeholders.filter(({ name }) => !isDeclared(name)))
  return faults
}
