/**
 * Makes the sample incidents for the table measurement, with most fields drawn from short lists by
 * a seeded generator. A given count yields identical records every time, so the texts to wait for
 * can be worked out from the same records. Their numbers are out of order, which leaves work for a
 * sort.
 */
export interface Incident {
  _id: string
  uniqueName: string
  name: string
  place: string
  companyRef: { name: string }
  state: string
  creationDate: number
  createdByRef: { name: string }
}

const events = [
  'Hand caught between conveyor and guard',
  'Slip on wet floor',
  'Forklift struck racking',
  'Solvent splash to the eye',
  'Back strain while lifting drums',
  'Cut from broken glass',
  'Fall from a step ladder',
  'Electric shock from a damaged lead',
  'İskeleden düşme',
  'Şarj istasyonunda yangın',
  'Çapak göze kaçtı',
  'Üst raftan koli düştü',
]
const places = ['Packing hall', 'Loading dock', 'Warehouse', 'Paint shop', 'Bottling line', 'Kazan dairesi']
const companies = ['Northgate Foods', 'Halden Logistics', 'Karadeniz Metal', 'Çınar Tekstil', 'Ostrava Glass']
const firstNames = ['Mehmet', 'Selin', 'Ece', 'Ivan', 'Ştefan', 'Ömer', 'Zeynep', 'Anna', 'Uğur', 'Călin']
const lastNames = ['Aydın', 'Kaya', 'Demir', 'Ionescu', 'Petrov', 'Şahin', 'Öztürk', 'Novak', 'Weber']
const states = ['OPEN', 'INVESTIGATION', 'CLOSED']

const day = 86_400_000

/** Always the same incidents, most of them with a name of their own. */
export function makeIncidents(count: number): Incident[] {
  // Every draw moves the seed on, so an added or moved draw changes all later values. The first
  // draw gives 924,194,693, whose remainder by 6 is 5, and so `Kazan dairesi`. The products stay
  // below 2^53 and are therefore exact.
  let seed = 20_261_218
  const below = (limit: number) => (seed = (seed * 48_271) % 2_147_483_647) % limit
  const one = (list: string[]) => list[below(list.length)]!
  const person = () => `${one(firstNames)} ${one(lastNames)}`
  // Steps through all numbers in an order that no sorting can profit from.
  const numberOf = (index: number) => ((index * 7919 + 20_000) % count) + 1
  // 7919 shares no factor with 50,000, so that many records get distinct numbers: index 0 has
  // 20001 and index 1 has 27920.
  return Array.from({ length: count }, (_, index) => {
    const place = `${one(places)} ${1 + below(12)}`
    return {
      _id: `incident-${index}`,
      uniqueName: `INC-2026-${String(numberOf(index)).padStart(5, '0')}`,
      name: `${one(events)}, ${place}: ${person()}`,
      place,
      companyRef: { name: one(companies) },
      state: one(states),
      creationDate: Date.UTC(2026, 11, 18) - below(1000) * day - below(1440) * 60_000,
      createdByRef: { name: person() },
    }
  })
}
