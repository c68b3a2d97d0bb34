/*
 * Seeds one large assessment for the automotive site, with sections for shops, subsections for
 * machines and a row for each hazard. Scores are drawn by chance within limits set by the wording
 * of the risk. Rows with the highest scores also create an action that points back to the row. Ids
 * come from names, so an action can refer to the assessment before the form itself is added at the
 * end.
 */
import { defineArea } from '../../areas.ts'
import { namedRecordId } from '../../records/recordIds.ts'
import { at } from '../../seed/random.ts'
import type { Samples, Site } from '../../seed/samples.ts'
import { type HazardLine, machineHazards, machinesByShop } from './assessmentSamplesHazards.ts'
import { fieldOf } from './assessmentSamplesTemplate.ts'

/** The assessment of a whole factory: 5 shops with 4 machines each, and 25 hazards a machine. */
export const largeAssessmentId = namedRecordId('large assessment')
const name = 'Fabrika geneli risk değerlendirmesi'

/**
 * The order matters: rowOf takes the first two for a probability above 1 and the last two
 * otherwise, so a likely hazard isn't described as under control.
 */
const situations = [
  'Saha turunda gözlendi, önlem alınmamış',
  'Önlem var, ancak her vardiyada uygulanmıyor',
  'Geçici önlem alınmış',
  'Önlem uygulanıyor, takibi sürüyor',
]

/**
 * Wraps each value with its Turkish heading, the same shape that imported rows have.
 */
const answers = (values: Record<string, unknown>) =>
  Object.fromEntries(
    Object.entries(values).map(([code, value]) => [code, { name: fieldOf(code, 'tr').name, value }]),
  )

/**
 * Makes one row and, for a very high score, its action as well. The action is created before the
 * answers are wrapped, because its id is one of them.
 */
function rowOf(samples: Samples, site: Site, machine: string, [danger, risks, precautions]: HazardLine) {
  const { chance } = site
  // Machine and danger together differ in every row, so no two rows share a code. The action below
  // uses the same code for its link.
  const code = namedRecordId(`${machine} ${danger}`)
  const dangers = `${machine}: ${danger}`
  // The pattern is case-sensitive and fits the wording of the hazard table: "Elektrik çarpması" is
  // grave, while "Takılma, çarpma" isn't.
  const isGrave = /ölüm|kaptırma|çarpması|Yangın|Ağır|Yüksekten/.test(risks)
  // Repeated numbers in these lists raise their share of the draws, so 15 comes up more often than
  // 40.
  const severity = chance.pick(isGrave ? [15, 15, 40] : [3, 7, 7])
  const probability = chance.pick([0.5, 0.5, 1, 1, 1, 3, 3, 6])
  const frequency = chance.pick([1, 2, 3, 3, 6])
  // The Fine-Kinney score is the plain product: probability 1, frequency 3 and severity 15 give
  // 45.
  const riskScore = probability * frequency * severity
  const values: Record<string, unknown> = {
    dangers,
    risks,
    currentSituation: chance.pick(probability > 1 ? situations.slice(0, 2) : situations.slice(2)),
    precautions,
    affecteds: /bakım|ayar/.test(danger) ? ['Bakım personeli'] : ['Operatörler'],
    probability,
    frequency,
    severity,
    riskScore,
  }
  // About half of the rows that score 70 or more count as completed. Lower ones stay open.
  const completed = riskScore >= 70 && chance.chance(0.5)
  // Measures lower the probability to 0.2 and leave the rest. Dividing by 5 does the same without
  // the rounding error of 0.2: frequency 3 and severity 15 give 9.
  if (completed)
    Object.assign(values, {
      probabilityOnActionTaken: 0.2,
      frequencyOnActionTaken: frequency,
      severityOnActionTaken: severity,
      riskScoreOnActionTaken: (frequency * severity) / 5,
    })
  // Only severity 40 can get here, as 6 × 6 × 15 is just 540. With it, probability 3 and frequency
  // 6 give 720 and so an action.
  if (riskScore >= 700)
    values.preventive = samples.of('preventive', site, {
      name: `${machine}: ${precautions}`,
      cpaType: 'PREVENTIVE',
      capaBehaviour: { _class: '.ActionBehaviour' },
      state: completed ? 'Completed' : 'Open',
      creationDate: at(44, 15),
      dueDate: at(-20, 17),
      completionDate: completed ? at(12, 16) : undefined,
      supervisingUserRef: site.safety,
      assigneeRefs: [site.safety],
      riskScoring: { _class: '.FineKinneyRiskScoring', probability, frequency, severity, riskScore },
      channel: 'WEB',
      stemmingEntityRefs: [
        { _id: largeAssessmentId, name, type: 'FILLED_FORM' },
        {
          _id: code,
          parentId: largeAssessmentId,
          name: dangers,
          type: 'com.halvestor.tulan.model.form.FormInputItem',
        },
      ],
    })._id
  return { code, completed, ...answers(values) }
}

/**
 * Keys each header by an id made from its name, so names within one level must differ or the later
 * would replace the earlier.
 */
const headers = (names: string[], content: (name: string) => unknown) =>
  Object.fromEntries(names.map((one) => [namedRecordId(`header ${one}`), { name: one, data: content(one) }]))

export default defineArea({
  seeds: {
    largeAssessment: {
      after: ['incidents'],
      fill({ samples, sites }) {
        const site = sites.find(({ company }) => company.key === 'automotive')!
        // The outer call makes a section for each shop, the inner one a subsection for each
        // machine, whose data is the list of its rows.
        const risks = headers(Object.keys(machinesByShop), (shop) =>
          headers(machinesByShop[shop]!, (machine) =>
            machineHazards.map((hazard) => rowOf(samples, site, machine, hazard)),
          ),
        )
        // The form is its own original, as the first revision. The next mandatory date lies four
        // years of 365 days after its creation: 45 - 1460 is -1415, so 1415 days ahead.
        samples.of('form', site, {
          _id: largeAssessmentId,
          originalEntityId: largeAssessmentId,
          name,
          companyRef: undefined,
          companyRefs: [site.companyRef],
          entityRef: site.companyRef,
          templateRef: { _id: 'RSKDEG', name: 'Risk değerlendirmesi', type: 'FORM_TEMPLATE' },
          subTemplateId: 'risks',
          subTemplateName: 'Boş değerlendirme',
          properties: { method: 'FINE_KINNEY' },
          revisionNumber: 1,
          creationDate: at(45, 10),
          userSpecifiedCreationDate: at(45, 0),
          initialRevisionCreationDate: at(45, 10),
          nextMandatoryDate: at(45 - 4 * 365, 0),
          zoneRefs: [],
          operationReferences: [],
          data: { risks },
        })
      },
    },
  },
})
