/*
 * Checks how a user's notification settings are copied, completed with the offered groups, and
 * later merged with what was switched in the form. The first test runs copyOf, offeredGroups and
 * addSettings in that order on one record; the second hands switchOver three states of the same
 * settings.
 */
import { expect, it } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { addSettings, copyOf, offeredGroups, switchOver } from './preferences'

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
  // The DAILY type makes offeredGroups drop STOCK_ITEM. toMatchObject also compares the length of
  // arrays, so a setting for that group would fail here.
  expect(copy).toMatchObject({
    notificationPreferences: { SMS: { AUDIT: true }, EMAIL: {} },
    notificationSettings: [
      { summaryGroupId: 'GONE', enabled: true },
      { summaryGroupId: 'TRAINING', name: 'New', label: 'Trainings', enabled: true },
      { summaryGroupId: 'EXAMINATION', label: 'Examinations', enabled: false },
    ],
  })
  // addSettings renames in place, so this fails if the copy shares its setting objects with the
  // stored record.
  expect(stored).toEqual(before)
})

it('stores only what was switched, over what was saved elsewhere since', () => {
  const settingsOf = (EMAIL: object, groups: Record<string, boolean>) =>
    copyOf({
      notificationPreferences: { EMAIL },
      notificationSettings: Object.entries(groups).map(([summaryGroupId, enabled]) => ({
        summaryGroupId,
        enabled,
      })),
    })
  const before = settingsOf({}, { TRAINING: true })
  const edited = settingsOf({ AUDIT: true }, { TRAINING: true, STOCK: false, DRILL: true })
  const newest = settingsOf({ DAILYSCHEDULEABLE: true }, { STOCK: true, TRAINING: false, GONE: true })
  // TRAINING is on both before and in the form, so it was not switched and the newer false wins.
  // STOCK is off in the form and absent before, which also counts as unswitched, so the newer true
  // stays. DRILL and AUDIT were switched on and are stored. GONE is unknown to the form and comes
  // first, because the other settings precede the edited ones.
  expect(switchOver({ finishedProductTours: ['x'], ...newest }, before, edited)).toEqual({
    finishedProductTours: ['x'],
    ...settingsOf(
      { DAILYSCHEDULEABLE: true, AUDIT: true },
      { GONE: true, TRAINING: false, STOCK: true, DRILL: true },
    ),
  })
})
