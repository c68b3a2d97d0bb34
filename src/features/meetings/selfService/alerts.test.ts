/*
 * Checks how groupAlerts gathers, orders and leaves out alerts.
 */
import { expect, test } from 'vitest'
import { groupAlerts } from './alerts'

/**
 * Without a group, summaryGroupRef is left out altogether.
 */
const alert = (group: string | undefined, summaryDetailName: string) => ({
  summaryType: 'DAILY' as const,
  summaryDetailName,
  ...(group && { summaryGroupRef: { _id: group } }),
})

test('alerts stand under their group, in the order of the answer and without missing trainings', () => {
  // The eye test comes last but joins the hearing test, whose group took its place first.
  const given = [
    alert('EXAMINATION', 'Hearing test'),
    alert('TRAINING_SPEC', 'Work at height'),
    alert('PPE', 'Helmet'),
    alert(undefined, 'Nothing'),
    alert('EXAMINATION', 'Eye test'),
  ]
  expect(groupAlerts(given)).toEqual([
    { _id: 'EXAMINATION', name: undefined, summaries: [given[0], given[4]] },
    { _id: 'PPE', name: undefined, summaries: [given[2]] },
  ])
})
