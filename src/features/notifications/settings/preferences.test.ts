import { expect, it } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { addSettings, copyOf, offeredGroups } from './preferences'

it('adds and renames settings on a copy, and keeps those that are not offered', async () => {
  await useRealTexts('en')
  const stored = {
    notificationPreferences: { SMS: { AUDIT: true } },
    notificationSettings: [
      { summaryGroupId: 'GONE', enabled: true },
      { summaryGroupId: 'TRAINING', name: 'Old', enabled: true },
    ],
  }
  const before = structuredClone(stored)
  const group = (_id: string, alertType = 'WEEKLY_AND_MONTHLY') => ({
    _id,
    name: 'New',
    category: _id,
    alertType,
  })
  const copy = copyOf(stored)
  addSettings(
    copy.notificationSettings,
    offeredGroups([group('EXAMINATION'), group('TRAINING'), group('STOCK_ITEM', 'DAILY')]),
  )
  expect(copy).toMatchObject({
    notificationPreferences: { SMS: { AUDIT: true }, EMAIL: {} },
    notificationSettings: [
      { summaryGroupId: 'GONE', enabled: true },
      { summaryGroupId: 'TRAINING', name: 'New', label: 'Trainings', enabled: true },
      { summaryGroupId: 'EXAMINATION', label: 'Examinations', enabled: false },
    ],
  })
  expect(stored).toEqual(before)
})
