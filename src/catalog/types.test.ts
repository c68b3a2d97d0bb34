import { expectTypeOf, test } from 'vitest'
import type { ModuleCondition, RecordAddress, RecordClass, RightCondition } from '.'

// One `string` in a table would widen a whole type and let every typo through. `npm run check` runs these.
test('only what the catalogue holds is a class, an address, a right or a module', () => {
  expectTypeOf<'com.halvestor.tulan.model.company.Zones'>().not.toExtend<RecordClass>()
  expectTypeOf<'zones'>().not.toExtend<RecordAddress>()
  expectTypeOf<{ anyOf: ['ZONE_LIST', { not: 'ZONE_LSIT' }] }>().not.toExtend<RightCondition>()
  expectTypeOf<{ allOf: ['SAFETY', 'zone'] }>().not.toExtend<ModuleCondition>()
})
