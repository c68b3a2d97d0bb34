/*
 * Adds two open risks to the first site when the demo data is seeded, once the `incidents` seed
 * has run.
 */
import { defineArea } from '../../areas.ts'
import { at } from '../../seed/random.ts'

/**
 * The score is derived from the two factors, so `matrix(3, 5)` gives 15 and `matrix(3, 3)` gives
 * 9.
 */
const matrix = (probability: number, severity: number) => ({
  _class: '.MatrixRiskScoring',
  probability,
  severity,
  riskScore: probability * severity,
})

/** Risks that still wait for their measures; the older samples have theirs. */
export default defineArea({
  seeds: {
    openRisks: {
      after: ['incidents'],
      // Only the first site is taken from the list; the other sites get nothing here.
      fill({ samples, sites: [site] }) {
        // One scoring object stands in three fields, since nothing has been done yet that would
        // set the current score apart from the first. `fields` is spread last and so can replace
        // any default.
        const add = (days: number, riskScoring: object, description: string, fields: object) =>
          samples.of('risk', site, {
            findingDate: at(days, 0),
            creationDate: at(days, 11),
            state: 'IDENTIFIED',
            riskAffected: { _class: 'com.halvestor.tulan.model.risk.FreeTextRiskAffected', description },
            riskScoring,
            currentRiskScoring: riskScoring,
            activeScore: riskScoring,
            ...fields,
          })
        add(12, matrix(3, 5), 'Bakım ekibi', {
          name: 'Çatı ışıklıklarından düşme',
          potentialHarm: 'Ölüm, ağır yaralanma',
          definition: 'Işıklıkların çevresinde korkuluk yok',
        })
        add(5, matrix(3, 3), 'Ziyaretçiler ve şoförler', {
          name: 'Otoparkta buzlanma',
          potentialHarm: 'Kayma, kırık',
          controlMeasures: 'Sabahları tuzlama',
          zoneRefs: site.zones.slice(0, 1),
        })
      },
    },
  },
})
