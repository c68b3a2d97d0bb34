import { modules } from '@/features'
import { registerModules } from '@/framework/declaration/registerModules'
import { registerStates } from '@/framework/router/router'
import { chooserStates } from '@/shell/choosers/chooserStates'
import shell from './module'
import { generalStates } from './states/generalStates'
import { startStates } from './states/startStates'

/** Registers the shell's states and the features, and answers with what had to be left out. */
export function registerPages(): string[] {
  registerStates([...startStates, ...generalStates, ...chooserStates])
  return registerModules({ ...modules, shell })
}
