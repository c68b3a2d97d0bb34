/*
 * Checks how a drug is filled in from package names: the dose and route read from a single name,
 * then the effect of choosing packages one after another.
 */
import { expect, test } from 'vitest'
import type { Drug } from './drug'
import { formOf, prefillFrom } from './prefill'

// A dot before exactly three final digits marks thousands unless the number starts with 0, so
// "1.000" is 1000 and "0.125" a fraction. In "Protel anal merhem" both words fit a route, and the
// row for "merhem" comes first.
test.each([
  ['Norvalin 500 mg tablet', 500, 'mg', 'O'],
  ['Deltan krem 30 g', 30, 'g', 'TRANSDER'],
  // No unit without a number, and none within a word.
  ['Magrel 10 mg film tablet', 10, 'mg', 'O'],
  ['Sorvex 4 gün', undefined, undefined, undefined],
  ['Dorvex 2,5 MG', 2.5, 'mg', undefined],
  ['Norvalin 1.000 mg tablet', 1000, 'mg', 'O'],
  ['Tirolan 0.125 mg', 0.125, 'mg', undefined],
  ['Borval 5ml ŞURUP', 5, 'ml', 'O'],
  ['Kanalix 100 mg', 100, 'mg', undefined],
  ['Protel anal merhem', undefined, undefined, 'TRANSDER'],
  ['Protel ANAL fitil', undefined, undefined, 'REKTAL'],
  ['Ferval 1 g İĞNE', 1, 'g', 'INTRAVEN'],
])('%s', (name, amount, unit, route) => {
  const { routes = [], ...form } = formOf({ _id: '1', name })
  expect([form.amount, form.unit, routes[0]?._id]).toEqual([amount, unit, route])
})

test('a second package adds its form and names the drug anew; a form that was left empty goes', () => {
  const drug: Drug = { name: '', drugForms: [{ drugRelationRef: {}, routes: [] }] }
  const [first, second] = ['Norvalin 500 mg tablet', 'Deltan krem 30 g'].map((name) => ({ _id: name, name }))
  prefillFrom(first!, drug)
  prefillFrom(second!, drug, first)
  expect(drug).toMatchObject({ name: 'Deltan', keywords: 'Deltan' })
  expect(drug.drugForms!.map(({ drugRelationRef }) => drugRelationRef!._id)).toEqual([
    first!._id,
    second!._id,
  ])

  // The typed name differs from what the previous package gave, so it stays, while the unchanged
  // keywords follow the new package.
  drug.name = 'Deltan plus'
  prefillFrom(first!, drug, second)
  expect(drug).toMatchObject({ name: 'Deltan plus', keywords: 'Norvalin' })
})
