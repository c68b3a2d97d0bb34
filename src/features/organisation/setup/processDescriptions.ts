/** A sentence, or a list of what a process holds. Texts are given by their keys. */
export type Paragraph = { lead?: string; parts: string[] } | { items: string[] }

const forLargeCompanies: Paragraph = {
  parts: ['processdesc_ISGKONTRAT_1_WF.RECOMMENDED_FOR_LARGE_COMPANIES'],
}

const safety = (when: string, outcome: string): Paragraph[] => [
  forLargeCompanies,
  {
    items: [
      'FORMS.TRAINING.NAME',
      'MEASUREMENT.MULTIPLE_NAME',
      'RISK_ASSESSMENT.NAME',
      'processdesc_ISGKONTRAT_1_WF.CHOICE_OF_PROTECTIVE_EQUIPMENT',
    ],
  },
  { parts: ['processdesc_ISGKONTRAT_1_WF.RISK_ASSESSMENT_COMES', when, outcome] },
]
const assessmentLate = safety(
  'processdesc_ISGKONTRAT_1_WF.AFTER',
  'processdesc_ISGKONTRAT_1_WF.STEPS_SUCH_AS_GETTING_MEASUREMENT',
)
const health = [
  forLargeCompanies,
  { parts: ['processdesc_ISSKONTRAT_1_WF.LEADS_WORKPLACE_PHYSICIAN_THROUGH_TASKS'] },
]

/** How the work goes under a contract with a workflow, by the contract's id. */
export const processDescriptions: Record<string, Paragraph[] | undefined> = {
  ISGCHECKLIST_WF: [
    { parts: ['processdesc_ISGCHECKLIST_WF.AFTER_FIRST_ASSESSMENT_ALL_TASKS'] },
    {
      lead: 'processdesc_ISGCHECKLIST_WF.DISADVANTAGE_LABEL',
      parts: ['processdesc_ISGCHECKLIST_WF.DISADVANTAGE'],
    },
    {
      lead: 'processdesc_ISGCHECKLIST_WF.ADVANTAGE_LABEL',
      parts: ['processdesc_ISGCHECKLIST_WF.ADVANTAGE'],
    },
  ],
  ISG_ST_1: assessmentLate,
  ISGKONTRAT_1_WF: assessmentLate,
  ISGKONTRAT_2_WF: safety('processdesc_ISGKONTRAT_2_WF.BEFORE', 'processdesc_ISGKONTRAT_2_WF.OUTCOME'),
  ISS_ST_1: health,
  ISSKONTRAT_1_WF: health,
}
