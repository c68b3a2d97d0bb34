/*
 * Mounts the form over details that it changes itself, and checks how the last day follows the
 * document's date and how it is compared with the days of a job.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { nextTick, reactive } from 'vue'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import DocumentFields from './DocumentFields.vue'
import type { DocumentDetails } from './newDocument'

const resourceCategoryRef = { _id: 'RC1', name: 'Health report', expirable: true, expiresInMonths: 12 }
/**
 * Months count from 1 here, unlike in `Date`: `day(2026, 12)` is 15 December 2026.
 */
const day = (year: number, month: number) => new Date(year, month - 1, 15).getTime()

it('counts the last day anew when the date is corrected, unless somebody has chosen it', async () => {
  const details = reactive<DocumentDetails>({
    name: 'Report',
    resourceCategoryRef,
    documentDate: day(2026, 12),
    expiryDate: day(2027, 12),
  })
  mount(DocumentFields, {
    props: { details, categories: [resourceCategoryRef] },
    global: { plugins: [vuetify, texts] },
  })
  // The last day is still exactly 12 months after the old date, so it counts as calculated and
  // moves to March 2027.
  details.documentDate = day(2026, 3)
  await nextTick()
  expect(details.expiryDate).toBe(day(2027, 3))

  // September 2026 isn't 12 months after March 2026, so it is somebody's choice and April doesn't
  // move it.
  details.expiryDate = day(2026, 9)
  details.documentDate = day(2026, 4)
  await nextTick()
  expect(details.expiryDate).toBe(day(2026, 9))
})

it.each([
  [14, 'Too early'],
  [15, 'Ends during the job'],
  [20, ''],
])('a document that is valid until the %i. is compared with the days of a job', async (last, message) => {
  // Whole days are compared. Midnight on the 15th lies before the limit of 8:00 that day, yet
  // isn't too early; midnight on the 20th lies before 18:00, yet raises no alert.
  const view = mount(DocumentFields, {
    props: {
      details: { name: 'Report', resourceCategoryRef, expiryDate: new Date(2026, 11, last).getTime() },
      limits: {
        expiryDateBefore: new Date(2026, 11, 15, 8).getTime(),
        expiryDateBeforeDescription: 'Too early',
        showAlertIfExpiryDateBeforeSpecifiedDate: new Date(2026, 11, 20, 18).getTime(),
        showAlertIfExpiryDateBeforeSpecifiedDateDescription: 'Ends during the job',
      },
    },
    global: { plugins: [vuetify, texts] },
  })
  await nextTick()
  expect(view.text().match(/Too early|Ends during the job/)?.[0] ?? '').toBe(message)
})
