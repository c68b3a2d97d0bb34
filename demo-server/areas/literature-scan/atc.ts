/*
 * Serves a small extract of the ATC classification with Turkish and English names, and keeps each
 * tenant's changes to the search words of a substance. The two tables are fixed; changes go to the
 * store under `#atc`, with owner and code as the key, and are laid over the table's values when
 * read. `atcTreeOf` joins both for one code, and the routes list, describe and change the
 * substances.
 */
import { defineArea } from '../../areas.ts'
import type { Env } from '../../context.ts'
import { notFound } from '../../refusal.ts'
import type { Store } from '../../records/store.ts'
import { itemsOf, named, rowsOf } from '../../seed/table.ts'
import type { Context } from 'hono'

/** The groups above the substances, by the beginning of their codes. */
const groups = `
  A | Sindirim sistemi ve metabolizma | Alimentary tract and metabolism
  A02 | Asitle ilişkili bozukluk ilaçları | Drugs for acid related disorders
  A02B | Peptik ülser ve reflü ilaçları | Drugs for peptic ulcer and reflux disease
  A02BC | Proton pompası inhibitörleri | Proton pump inhibitors
  D | Dermatolojik ilaçlar | Dermatologicals
  D06 | Dermatolojik antibiyotikler | Antibiotics and chemotherapeutics for the skin
  D06B | Topikal kemoterapötikler | Chemotherapeutics for topical use
  D06BA | Sülfonamidler | Sulfonamides
  J | Sistemik antienfektifler | Antiinfectives for systemic use
  J01 | Sistemik antibakteriyeller | Antibacterials for systemic use
  J01C | Beta-laktam antibakteriyeller, penisilinler | Beta-lactam antibacterials, penicillins
  J01CA | Geniş spektrumlu penisilinler | Penicillins with extended spectrum
  J07 | Aşılar | Vaccines
  J07B | Viral aşılar | Viral vaccines
  J07BC | Hepatit aşıları | Hepatitis vaccines
  M | Kas ve iskelet sistemi | Musculo-skeletal system
  M01 | Antienflamatuvar ve antiromatizmal ilaçlar | Antiinflammatory and antirheumatic products
  M01A | Steroid dışı antienflamatuvar ilaçlar | Non-steroidal antiinflammatory products
  M01AE | Propiyonik asit türevleri | Propionic acid derivatives
  M02 | Eklem ve kas ağrısı için topikal ilaçlar | Topical products for joint and muscular pain
  M02A | Eklem ve kas ağrısı için topikal ilaçlar | Topical products for joint and muscular pain
  M02AA | Topikal steroid dışı antienflamatuvarlar | Topical antiinflammatory preparations
  N | Sinir sistemi | Nervous system
  N02 | Analjezikler | Analgesics
  N02B | Diğer analjezikler ve antipiretikler | Other analgesics and antipyretics
  N02BE | Anilidler | Anilides
  R | Solunum sistemi | Respiratory system
  R06 | Sistemik antihistaminikler | Antihistamines for systemic use
  R06A | Sistemik antihistaminikler | Antihistamines for systemic use
  R06AE | Piperazin türevleri | Piperazine derivatives
  S | Duyu organları | Sensory organs
  S01 | Göz ilaçları | Ophthalmologicals
  S01X | Diğer göz ilaçları | Other ophthalmologicals
  S01XA | Diğer göz ilaçları | Other ophthalmologicals`

/** Substances, with the words that literature scans look for. */
const substances = `
  A02BC02 | Pantoprazol | Pantoprazole | pantoprazole, proton pump inhibitor
  D06BA01 | Gümüş sülfadiazin | Silver sulfadiazine | silver sulfadiazine
  J01CA04 | Amoksisilin | Amoxicillin | amoxicillin, aminopenicillin
  J07BC01 | Hepatit B, saflaştırılmış antijen | Hepatitis B, purified antigen | hepatitis b vaccine
  M01AE01 | İbuprofen | Ibuprofen | ibuprofen
  M02AA15 | Diklofenak (topikal) | Diclofenac (topical) | diclofenac
  N02BE01 | Parasetamol | Paracetamol | paracetamol, acetaminophen
  R06AE07 | Setirizin | Cetirizine | cetirizine
  S01XA20 | Suni gözyaşı | Artificial tears | artificial tears`

/** As drugs name the code of their substance. */
export const atcCodeRef = (code: string) => ({
  _id: code,
  name: itemsOf(substances, 'tr').find(({ _id }) => _id === code)?.name ?? code,
})

/**
 * Both fields are optional because a stored entry holds just what the tenant has changed.
 */
interface AtcSettings {
  /**
   * One text with commas between the words, as in the last column of `substances`.
   */
  keywords?: string
  includeNameInKeywordSearch?: boolean
}

/** What a tenant has changed at a substance, over what it starts with. */
export function atcSettings(store: Store, ownerId: string, code: string): AtcSettings {
  // Takes the fourth column, so `N02BE01` gives `paracetamol, acetaminophen`. An unknown code
  // falls back to an empty row and leaves the keywords undefined.
  const [, , , keywords] = rowsOf(substances).find(([id]) => id === code) ?? []
  // Undefined until the tenant first saves something; spreading that below adds nothing.
  const changed = store.get('#atc', `${ownerId} ${code}`)?.settings as AtcSettings | undefined
  // The order sets the precedence: the starting values first, then whatever was changed.
  return { keywords, includeNameInKeywordSearch: true, ...changed }
}

/** The levels of a code, from the anatomic group down to the code itself. */
export function atcTreeOf(store: Store, ownerId: string, code: string, language = 'tr') {
  const substance = itemsOf(substances, language).find(({ _id }) => _id === code)
  if (!substance) return
  // Each level is a longer beginning of the code: `N02BE01` gives `N`, `N02`, `N02B` and `N02BE`.
  // The `!` holds as long as `groups` has a row at all four lengths for every substance, so a new
  // substance may need new group rows.
  const group = (length: number) =>
    itemsOf(groups, language).find(({ _id }) => _id === code.slice(0, length))!
  const { keywords, includeNameInKeywordSearch } = atcSettings(store, ownerId, code)
  // The last two levels are the same substance; one carries the keywords, the other the choice
  // about its name.
  return {
    Anatomic: group(1),
    Therapeutic: group(3),
    Pharmacological: group(4),
    Chemical: group(5),
    Compound: { ...substance, keywords },
    Complete: { ...substance, includeNameInKeywordSearch },
  }
}

/**
 * Lower case, to fit the language keys that `itemsOf` takes, such as `tr`.
 */
const languageOf = (c: Context<Env>) => c.var.user.languageId.toLowerCase()

export default defineArea({
  references: { atcCodes: named(substances) },
  routes(app, { store }) {
    app.post('/tulan/pharma/atc/query', (c) => c.json(itemsOf(substances, languageOf(c))))
    app.get('/tulan/pharma/atc/describe', (c) => {
      // Settings are read and written under the user's first owner id, so both routes must pick
      // the same one. A missing code becomes an empty text, matches no substance and ends as not
      // found.
      const tree = atcTreeOf(store, c.var.user.ownerIds[0]!, c.req.query('code') ?? '', languageOf(c))
      if (!tree) throw notFound()
      return c.json(tree)
    })
    app.put('/tulan/pharma/atc', async (c) => {
      c.var.records.demand('DRUG_MODIFY_CREATEDBY_SELF')
      const { _id, keywords, includeNameInKeywordSearch } = await c.req.json<AtcSettings & { _id?: string }>()
      // Keeps entries for codes outside the table from being stored.
      if (!rowsOf(substances).some(([id]) => id === _id)) throw notFound()
      const key = `${c.var.user.ownerIds[0]!} ${_id}`
      // Starts from the saved changes, so a request with just `keywords` leaves the other setting
      // alone. The comparison with `undefined` lets an empty text and `false` through as real
      // values; a plain truth test would lose them.
      const settings = {
        ...(store.get('#atc', key)?.settings as AtcSettings | undefined),
        ...(keywords !== undefined && { keywords }),
        ...(includeNameInKeywordSearch !== undefined && { includeNameInKeywordSearch }),
      }
      // Replaces the whole entry, which is why the earlier settings were merged in first.
      store.put('#atc', { _id: key, settings })
      return c.json({ _id, ...settings })
    })
  },
})
