/*
 * Checks three rules for vaccinations: how many doses a save takes from which stock, which stock
 * entries are offered, and which leaflet addresses are accepted.
 */
import { expect, test } from 'vitest'
import { dosesToRemove, safeAddress, type Vaccination, vaccinesIn } from './vaccination'

/**
 * Approved, from the stock, two doses of box a: the cases below each change one of these facts.
 */
const given: Vaccination = { approve: true, stock: { removeFromStock: true }, stockId: 'a', dosage: 2 }

// The third value is the record before the save, undefined for a new one. Going from 2 doses to 3
// removes 1, going down to 1 removes nothing, and a change to box b removes the full 2 there.
test.each<[string, Vaccination, Vaccination | undefined, object]>([
  ['a dose that was given', given, undefined, { a: 2 }],
  ['one whose number nobody entered', { ...given, dosage: undefined }, undefined, { a: 1 }],
  ['a refused one', { ...given, approve: false }, undefined, {}],
  ['one that is not from the stock', { ...given, stock: { removeFromStock: false } }, undefined, {}],
  ['a record that is only corrected', given, given, {}],
  ['one more dose', { ...given, dosage: 3 }, given, { a: 1 }],
  ['fewer doses', { ...given, dosage: 1 }, given, {}],
  ['another box', { ...given, stockId: 'b' }, given, { b: 2 }],
  ['a refusal that turned into consent', given, { ...given, approve: false }, { a: 2 }],
])('the stock loses %s', (_, saved, before, removed) => expect(dosesToRemove(saved, before)).toEqual(removed))

test('the stock offers vaccines and sera, and no antibiotics', () => {
  // The code of the serum is in lower case on purpose of the case: it must still match. J01 is the
  // ATC group of antibacterials and J06 that of sera; the last drug has no code at all.
  const drugs = [
    { _id: 'serum', name: 'Serum', atcCodeRef: { _id: 'j06aa01' } },
    { _id: 'pill', name: 'Pill', atcCodeRef: { _id: 'J01CA04' } },
    { _id: 'bare', name: 'Bare' },
  ]
  const drug = (_id?: string) => ({ _id: `of ${_id}`, stockableRef: { _id, type: 'model.Drug' } })
  const vaccine = { _id: 'of HBV', stockableRef: { _id: 'HBV', type: 'model.Vaccine' } }
  // Includes an entry whose reference has no id and one without a reference; both must be left out
  // without an error. The vaccine is expected although it is not among the drugs.
  const stock = [drug('serum'), drug('pill'), drug('bare'), drug(), { _id: 'empty' }, vaccine]
  expect(vaccinesIn(stock, drugs).map(({ _id }) => _id)).toEqual(['of serum', 'of HBV'])
})

// Of these addresses only the one with https is accepted; one without a scheme is refused, and so
// is a missing one.
test.each([
  ['https://leaflets.example/1', true],
  ['http://leaflets.example/1', false],
  ['javascript:alert(1)', false],
  ['//leaflets.example', false],
  [undefined, false],
])('%s is framed: %s', (address, isSafe) => expect(!!safeAddress(address)).toBe(isSafe))
