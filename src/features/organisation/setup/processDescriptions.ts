/** A sentence, or a list of what a process holds. Texts are given by their keys. */
export type Paragraph = { lead?: string; parts: string[] } | { items: string[] }

const forLargeCompanies: Paragraph = { parts: ['processdesc_ISGKONTRAT_1_WF.49bazfhmq4jv5qkn3c'] }

const safety = (when: string, outcome: string): Paragraph[] => [
  forLargeCompanies,
  {
    items: [
      'FORMS.TRAINING.NAME',
      'MEASUREMENT.MULTIPLE_NAME',
      'RISK_ASSESSMENT.NAME',
      'processdesc_ISGKONTRAT_1_WF.49bazfhmq4jv5qkn3e',
    ],
  },
  { parts: ['processdesc_ISGKONTRAT_1_WF.49bazfhmq4jv5qkn3f', when, outcome] },
]
const assessmentLate = safety(
  'processdesc_ISGKONTRAT_1_WF.49bazfhmq4jv5qkn3g',
  'processdesc_ISGKONTRAT_1_WF.49bazfhmq4jv5qkn3h',
)
const health = [forLargeCompanies, { parts: ['processdesc_ISSKONTRAT_1_WF.49bazfhmq4jv5qkn4p'] }]

/** How the work goes under a contract with a workflow, by the contract's id. */
export const processDescriptions: Record<string, Paragraph[] | undefined> = {
  ISGCHECKLIST_WF: [
    { parts: ['processdesc_ISGCHECKLIST_WF.49bazfhmq4jv5qkn25'] },
    {
      lead: 'processdesc_ISGCHECKLIST_WF.49bazfhmq4jv5qkn30',
      parts: ['processdesc_ISGCHECKLIST_WF.DISADVANTAGE'],
    },
    {
      lead: 'processdesc_ISGCHECKLIST_WF.49bazfhmq4jv5qkn31',
      parts: ['processdesc_ISGCHECKLIST_WF.ADVANTAGE'],
    },
  ],
  ISG_ST_1: assessmentLate,
  ISGKONTRAT_1_WF: assessmentLate,
  ISGKONTRAT_2_WF: safety(
    'processdesc_ISGKONTRAT_2_WF.49bazfhmq4jv5qkn4d',
    'processdesc_ISGKONTRAT_2_WF.OUTCOME',
  ),
  ISS_ST_1: health,
  ISSKONTRAT_1_WF: health,
}
