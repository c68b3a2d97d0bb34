import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { nextTick, reactive } from 'vue'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import DocumentFields from './DocumentFields.vue'
import type { DocumentDetails } from './newDocument'

const day = (year: number, month: number) => new Date(year, month - 1, 15).getTime()

it('counts the last day anew when the date is corrected, unless somebody has chosen it', async () => {
  const resourceCategoryRef = { _id: 'RC1', name: 'Health report', expirable: true, expiresInMonths: 12 }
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
  details.documentDate = day(2026, 3)
  await nextTick()
  expect(details.expiryDate).toBe(day(2027, 3))

  details.expiryDate = day(2026, 9)
  details.documentDate = day(2026, 4)
  await nextTick()
  expect(details.expiryDate).toBe(day(2026, 9))
})
