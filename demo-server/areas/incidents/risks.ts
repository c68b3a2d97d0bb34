/*
 * Fills a sample site with risks, one assessment form that lists them, and suggestions from
 * employees. Each known hazard yields a preventive action and a risk that refer to each other, and
 * the same hazards then become the rows of the form. Days are counted backwards, so a smaller
 * number is a later day. Suggestions are independent of the risks.
 */
import { addAction, hazardsAt, moment, placeOf, scoring } from './actions.ts'
import { hazardOf } from '../../seed/employees.ts'
import { at } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'

/** The register of risks and the assessment that they come from. */
export function addRisks(samples: Samples, site: Site): void {
  const turkish = site.language === 'tr'
  const known = hazardsAt(site)
  // Drawn once for the whole site, so that all risks and the assessment share one day.
  const identified = site.chance.number(200, 340)
  const risks = known.map(({ hazard, departments }) => {
    // The action lowers the probability by two, but not below 1, and leaves the severity: 5
    // becomes 3, and 2 becomes 1.
    const mitigated = { ...hazard, probability: Math.max(hazard.probability - 2, 1) }
    // The action comes first because the risk refers to it and takes its current score from its
    // state. It is dated ten days after the risk was identified.
    const action = addAction(
      samples,
      site,
      { hazard, department: departments[0]!, days: identified - 10 },
      [],
    )
    const actionRef = refTo('preventive', action)
    // Both scores are kept, before and after the action. The current one is the lower, mitigated
    // score only once the action is completed.
    const risk = samples.of('risk', site, {
      name: hazard.danger,
      potentialHarm: hazard.incident,
      definition: hazard.finding,
      domainContext: 'HSE',
      findingDate: at(identified, 0),
      creationDate: at(identified, 14),
      state: 'RESOLUTION_DEFINED',
      ...placeOf(site, departments[0]!),
      riskAffected: { _class: 'com.halvestor.tulan.model.risk.Everyone' },
      controlMeasures: hazard.action,
      currentControlMeasureRefs: [],
      riskScoring: scoring(hazard),
      riskResolverRefs: [actionRef],
      riskScoringAfterActions: [{ riskScoring: scoring(mitigated), relatedEntity: actionRef }],
      currentRiskScoring: scoring(action.state === 'Completed' ? mitigated : hazard),
      activeScore: scoring(action.state === 'Completed' ? mitigated : hazard),
      stemmingEntityRefs: [],
    })
    // Closes the circle: this link can only be set now, as the risk did not exist when the action
    // was made.
    action.stemmingEntityRefs = [refTo('risk', risk)]
    return { risk, hazard }
  })
  const text = (name: string, value: unknown) => ({ name, value })
  // The form belongs to its company through the list companyRefs, so the single companyRef is
  // blanked. Its rows show the score before mitigation, for example severity 4 times probability 3
  // gives 12. With 300 days and a HIGH hazard class, the next date is 300 - 730 = -430, that is
  // 430 days ahead.
  samples.of('form', site, {
    companyRef: undefined,
    companyRefs: [site.companyRef],
    entityRef: site.companyRef,
    name: turkish ? 'Risk değerlendirmesi' : 'Risk assessment',
    templateRef: { _id: 'RSKDEG', name: 'Risk değerlendirmesi', type: 'FORM_TEMPLATE' },
    properties: { method: 'MATRIX' },
    revisionNumber: 1,
    userSpecifiedCreationDate: at(identified, 0),
    initialRevisionCreationDate: at(identified, 0),
    nextMandatoryDate: at(identified - { HIGH: 2, NORMAL: 4, LOW: 6 }[hazardOf(site.company)] * 365, 0),
    creationDate: at(identified, 14),
    zoneRefs: [],
    operationReferences: [],
    data: {
      risks: risks.map(({ hazard }, index) => ({
        code: String(index + 1),
        completed: true,
        dangers: text(turkish ? 'Tehlike' : 'Danger', hazard.danger),
        severity: text(turkish ? 'Şiddet' : 'Severity', hazard.severity),
        probability: text(turkish ? 'Olasılık' : 'Probability', hazard.probability),
        riskScore: text(turkish ? 'Risk puanı' : 'Risk score', hazard.severity * hazard.probability),
        precautions: text(turkish ? 'Önlemler' : 'Precautions', hazard.action),
      })),
    },
  })
}

const ideas = [
  'Vardiya değişiminde beş dakikalık güvenlik konuşması',
  'Soyunma odasına boy aynası ve KKD hatırlatması',
  'Dar geçitlere dışbükey ayna',
  'Kulaklıkların renk koduyla ayrılması',
  'Yemekhane yolunun aydınlatılması',
  'Ramak kala bildirenlere aylık ödül',
]

export function addSuggestions(samples: Samples, site: Site): void {
  // The ideas exist in Turkish only, so other sites get none.
  if (site.language !== 'tr') return
  const { chance } = site
  // The bound may be a fraction: 100 employees give 4.5 and so five rounds. The cap is seven
  // suggestions.
  for (let number = 0; number < Math.min(2 + site.employees.length / 40, 7); number++) {
    const days = chance.number(3, 330)
    const idea = chance.pick(ideas)
    // Doubling makes each part even; draws of 1, 3 and 5 become 2, 6 and 10 and a score of 18.
    const [preparation, creativity, hseFactor] = [1, 2, 3].map(() => 2 * chance.number(1, 5))
    // Age decides the state: over 120 days it is completed, from 41 to 120 either planned or
    // refused, and up to 40 still waiting.
    samples.of('suggestion', site, {
      name: idea,
      description: `${idea} öneriyorum.`,
      state:
        days > 120 ? 'Completed' : days > 40 ? chance.pick(['ActionPlanned', 'Refused']) : 'AwaitingApproval',
      creationDate: moment(site, days),
      departmentRef: site.employeeOf().departmentRef,
      zoneRefs: [chance.pick(site.zones)],
      channel: 'WEB',
      assigneeRefs: [],
      stemmingEntityRefs: [],
      suggestionEvaluation: {
        _class: '.HseFactorCreativityPreparationSuggestionEvaluation',
        preparation,
        creativity,
        hseFactor,
        suggestionScore: preparation! + creativity! + hseFactor!,
      },
    })
  }
}
