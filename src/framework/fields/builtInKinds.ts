/*
 * Merges the groups of field kinds into one lookup by name. The order of the spreads matters: a
 * key in two groups takes the later definition.
 */
import type { KindDefinition } from './fieldKinds'
import { choiceKinds } from './kinds/choices'
import { dateKinds } from './kinds/dates'
import { readOnlyKinds } from './kinds/readOnly'
import { recordKinds } from './kinds/records'
import { richKinds } from './kinds/rich'
import { textKinds } from './kinds/texts'

export const builtInKinds: Readonly<Record<string, KindDefinition<never, never>>> = {
  ...textKinds,
  ...choiceKinds,
  ...dateKinds,
  ...recordKinds,
  ...readOnlyKinds,
  ...richKinds,
}
