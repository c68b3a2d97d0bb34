/*
 * Answers substance lookups from a small built-in table and lists the records that refer to a
 * chemical product. The route and the sample data both go through `lookUp`, so a seeded product
 * holds its substances in the same shape that the client receives. The seed also links its cleaner
 * to a glove definition, which is why it runs after the equipment has been filled in.
 */
import { defineArea } from '../../areas.ts'
import { Refusal } from '../../refusal.ts'
import { at } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import { rowsOf } from '../../seed/table.ts'
import { ghsClassifications } from '../equipment/references.ts'
import { ownersOf } from '../organisation/places.ts'

const path = 'chemical-product'

/** Stands in for the European Chemicals Agency: id | name | EC number | CAS number | formula | hazards. */
const registeredSubstances = rowsOf(`
  100.003.297 | Toluene | 203-625-9 | 108-88-3 | C7H8 | H225 H336
  100.000.602 | Acetone | 200-662-2 | 67-64-1 | C3H6O | H225 H319 H336
  100.000.599 | Methanol | 200-659-6 | 67-56-1 | CH4O | H225 H301 H331
  100.013.805 | Sodium hydroxide | 215-185-5 | 1310-73-2 | NaOH | H290 H314
  100.028.760 | Ammonia, anhydrous | 231-635-3 | 7664-41-7 | NH3 | H280 H314 H331 H400`)

/**
 * The id has to match a row exactly, as a string; anything else, a missing id included, is refused
 * with 400. The language decides only the names of the classifications, as the substance's own
 * name comes from the table.
 */
function lookUp(echaId: unknown, language: string) {
  const found = registeredSubstances.find(([id]) => id === echaId)
  if (!found) throw new Refusal(400, 'ECHA_SUBSTANCE_NOT_FOUND')
  const [echaSubstanceId, name, ecListNo, casNumber, molecularFormula, hazards = ''] = found
  // Codes are compared whole against the list of classifications. Toluene's `H225 H336` keeps the
  // entries with these two ids, in the order of that list; a code that the list lacks drops out
  // without an error.
  const ghsClassificationRefs = ghsClassifications(language)
    .filter(({ _id }) => hazards.split(' ').includes(_id))
    .map(({ _id, name, _class: type }) => ({ _id, name, type }))
  return {
    echaSubstanceId,
    name,
    ecListNo,
    casNumber,
    ghsClassificationRefs,
    substanceInfo: { molecularFormula },
  }
}

export default defineArea({
  routes(app) {
    app.get(`/tulan/${path}/scraper/is-echa-scraper-up`, (c) => c.json({ value: true }))
    app.post(`/tulan/${path}/scraper/retrieve-echa`, async (c) => {
      const { records } = c.var
      records.demand('CHEMICAL_READ')
      const { echaSubstanceId } = await c.req.json<{ echaSubstanceId?: string }>()
      return c.json(lookUp(echaSubstanceId, records.user.languageId.toLowerCase()))
    })
    app.get(`/tulan/${path}/chemical-owners/:id`, (c) => {
      const { records } = c.var
      records.demand('CHEMICAL_READ')
      return c.json(ownersOf(records, ['chemicalProductRefs'], records.get(path, c.req.param('id'))._id))
    })
  },
  seeds: {
    mixedChemicals: {
      after: ['equipment'],
      fill({ samples, store, sites: [provider] }) {
        const cleaner = samples.add(path, provider, {
          name: 'Boya tabancası temizleyicisi',
          manufacturer: 'Boyakim',
          chemicalSubstances: [lookUp('100.003.297', 'tr'), lookUp('100.000.602', 'tr')],
          creationDate: at(140),
        })
        samples.add(path, provider, { name: 'Antifriz', creationDate: at(30) })
        // The `!` relies on a definition with “eldiven” in its name. Renaming the sample gloves
        // means changing this pattern too.
        const gloves = store.all('ppe-spec').find(({ name }) => /eldiven/i.test(String(name)))!
        store.put('ppe-spec', { ...gloves, chemicalProductRefs: [refTo(path, cleaner)] })
      },
    },
  },
})
