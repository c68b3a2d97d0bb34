/*
 * Checks what takeFromAtc adds to a drug when two codes are looked up in turn.
 */
import { expect, test } from 'vitest'
import { takeFromAtc } from './atc'
import type { Drug } from './drug'

test('every code that was chosen adds its substance, but only the last one gives the class', () => {
  const drug: Drug = { atcCodeRef: { _id: 'R06AE07' }, ingredients: [{ name: 'Kafein' }] as never }
  // This tree has no Compound, so the substance takes its name from the code.
  takeFromAtc(
    drug,
    { _id: 'R06AE07', name: 'Setirizin' },
    { Therapeutic: { _id: 'R06', name: 'Antihistaminikler' } },
  )
  // The drug still refers to R06AE07, so this code adds Parasetamol but leaves the class alone.
  takeFromAtc(
    drug,
    { _id: 'N02BE01' },
    { Therapeutic: { _id: 'N02', name: 'Analjezikler' }, Compound: { _id: 'N02BE01', name: 'Parasetamol' } },
  )
  expect(drug.ingredients!.map(({ name }) => name)).toEqual(['Kafein', 'Setirizin', 'Parasetamol'])
  expect(drug.therapeuticClass).toBe('R06 : Antihistaminikler')
})
