/*
 * Checks the cell texts of the address and company modules by running a table of values and
 * expected texts through checkCell. The modules, the English texts and the lookup data are set up
 * once beforehand, since the expected texts are made from all three.
 */
import { beforeAll, it } from 'vitest'
import { registerModules } from '@/framework/declaration/registerModules'
import type { KindName } from '@/framework/renderers/rendererService'
import { type Cases, checkCell } from '@/framework/renderers/testCells'
import { useRealTexts } from '@/ui/testTexts'
import { lists } from '@/core/records/storableLists'
import { lookups } from '@/framework/renderers/lookups'
import address from './address/module'
import company from './company/module'

beforeAll(async () => {
  await useRealTexts('en')
  registerModules({ address, company })
  lookups.naceCodes = { '24.51': { _id: '24.51', name: 'Casting', warningClassification: 'HIGH' } }
  // Countries and subdivisions come from lookups but provinces from lists, because the address
  // renderer reads them from these two places.
  lookups.countries = { 792: { _id: '792', name: 'Türkiye' } }
  lookups.subdivisions = { s1: { _id: 's1', name: 'Marmara' } }
  lists.provinces = { '16': { _id: '16', name: 'Bursa', children: [{ _id: '1603', name: 'Gemlik' }] } }
})

const none = 'Not specified'
const empties: Cases = [
  [null, none],
  ['', none],
]
/**
 * For NACE codes the looked-up name beats the one in the value: "Old name" becomes "Casting",
 * while the unlisted code 1 keeps its own. An address with a known province is shown without its
 * street, and one with the unknown country 1 counts as not specified.
 */
const kinds: Partial<Record<KindName, Cases>> = {
  WARNING_CLASSIFICATION: [['LOW', 'Less hazardous'], ...empties],
  WARNING_CLASSIFICATION_BY_NACE_ID: [
    [{ _id: '24.51' }, 'Very hazardous'],
    [{ _id: '1' }, none],
  ],
  NACE_CODE: [
    [{ _id: '24.51', name: 'Old name' }, '24.51 - Casting'],
    [{ _id: '1', name: 'Unlisted' }, '1 - Unlisted'],
    [{ _id: '1' }, '1'],
    ['24.51', none],
  ],
  ADDRESS: [
    [{ addressText: '4th Street' }, '4th Street'],
    [[{ countryId: '792', addressText: '4th Street' }], 'Türkiye / 4th Street'],
    [{ countryId: '1', addressText: '4th Street' }, none],
    [
      { countryId: '792', provinceId: '16', districtId: '1603', addressText: '4th Street' },
      'Türkiye / Bursa / Gemlik',
    ],
    [{ provinceOrSubDivisionId: 's1' }, 'Marmara'],
    [null, none],
  ],
}

// Object.entries widens the keys to string, hence the cast back to KindName.
it.each(Object.entries(kinds))('cells of the kind %s', (kind, cases) => {
  for (const one of cases) checkCell(kind as KindName, one)
})
