/*
 * Seeds risk assessment forms for the companies listed in `revisionAges`, with answers drawn at
 * random for the metal sector of the template. Each age in a company's list becomes one form, and
 * all its forms point to the first as their original. Only the newest revision stays open; the
 * earlier ones are archived.
 */
import { defineArea } from '../../areas.ts'
import { namedRecordId } from '../../records/recordIds.ts'
import { at } from '../../seed/random.ts'
import type { Site } from '../../seed/samples.ts'
import { assessmentTemplate, type Element } from './assessmentSamplesTemplate.ts'
import { nextMandatoryDate } from './filledForms.ts'

/**
 * The id depends on the company key and the revision alone, so other code can name a form without
 * searching. Leaving out the revision gives the first one.
 */
export const sectorAssessmentId = (companyKey: string, revision = 1) =>
  namedRecordId(`sector assessment ${companyKey} ${revision}`)

/** By company: how many days ago each revision was made. */
const revisionAges: Record<string, number[]> = { metal: [700, 340, 30], shipyard: [210], foundry: [95] }

/**
 * About one row in ten is switched off and holds a marker text in place of answers. The others get
 * factors from the same draw as their score, so 3 and 4 always go with 12.
 */
function answersOf({ chance }: Site, { code, children }: Element) {
  if (chance.chance(0.1)) return '__DISABLED'
  const [probability, severity] = [chance.number(1, 4), chance.number(2, 5)]
  const scores: Record<string, number> = { probability, severity, riskScore: probability * severity }
  // A value in the template wins over a drawn score with the same code. Items that have neither
  // are dropped.
  const items = children!.flatMap(({ code: item, name, value = scores[item!] }) =>
    value ? [[item, { name, value }]] : [],
  )
  return { code, completed: chance.chance(0.7), ...Object.fromEntries(items) }
}

export default defineArea({
  seeds: {
    sectorAssessments: {
      after: ['largeAssessment'],
      fill({ samples, sites, store }) {
        const { _id, name, type, children } = assessmentTemplate('tr')
        // Every company gets this sector's sections, the shipyard and the foundry too.
        const sector = children.find(({ code }) => code === 'metal')!
        for (const site of sites) {
          // Companies without an entry get an empty list and so no form.
          const ages = revisionAges[site.company.key] ?? []
          // Ages run from oldest to newest, and the revision number follows from the position. For
          // `metal` 700, 340 and 30 days become revisions 1, 2 and 3; the first two are archived,
          // and the third names the date 340 days ago as its previous revision.
          for (const [index, age] of ages.entries()) {
            const archived = index < ages.length - 1
            // The data mirrors the template: section codes lead to a name and a list of rows.
            const sections = sector.children!.map((section) => [
              section.code,
              { name: section.name, data: section.children!.map((row) => answersOf(site, row)) },
            ])
            samples.of('form', site, {
              _id: sectorAssessmentId(site.company.key, index + 1),
              originalEntityId: sectorAssessmentId(site.company.key),
              name: 'Üretim alanı risk değerlendirmesi',
              companyRef: undefined,
              companyRefs: [site.companyRef],
              entityRef: site.companyRef,
              templateRef: { _id, name, type },
              subTemplateId: sector.code,
              subTemplateName: sector.name,
              properties: { method: 'MATRIX' },
              revisionNumber: index + 1,
              archived,
              archivementInfo: archived ? { reason: 'revision' } : undefined,
              creationDate: at(age, 11),
              lastModifiedBy: site.safety,
              userSpecifiedCreationDate: at(age, 0),
              initialRevisionCreationDate: at(ages[0]!, 11),
              previousRevisionCreationDate: index ? at(ages[index - 1]!, 11) : undefined,
              nextMandatoryDate: nextMandatoryDate(store.get('company', site.companyRef._id)!, at(age, 0)),
              operationReferences: [],
              data: { metal: Object.fromEntries(sections) },
            })
          }
        }
      },
    },
  },
})
