import type { Preferences } from '@/core/session/sessionUser'
import { groupName, type SummaryGroup } from '@/features/summaries'
import { t } from '@/ui/translate'

const settingClass = 'com.halvestor.tulan.model.preference.notification.SummaryNotificationSetting'

export interface SummaryNotificationSetting {
  _class: string
  summaryGroupId: string
  name?: string
  label?: string
  enabled: boolean
}

/** The members of a user's preferences that the settings form edits. */
export interface NotificationPreferences {
  notificationPreferences: { EMAIL: { DAILYSCHEDULEABLE?: boolean; AUDIT?: boolean } }
  notificationSettings: SummaryNotificationSetting[]
}

/** A deep copy, with the levels that a user's record may lack. */
export function copyOf(preferences: Preferences = {}): NotificationPreferences {
  const { notificationPreferences: channels, notificationSettings }: Partial<NotificationPreferences> =
    JSON.parse(JSON.stringify(preferences ?? {}))
  return {
    notificationPreferences: { ...channels, EMAIL: channels?.EMAIL ?? {} },
    notificationSettings: notificationSettings ?? [],
  }
}

export const offeredGroups = (groups: readonly SummaryGroup[]): SummaryGroup[] =>
  groups.filter(({ alertType }) => alertType === 'WEEKLY_AND_MONTHLY')

/** Gives each group a setting with today's name and caption. The settings of other groups stay. */
export function addSettings(settings: SummaryNotificationSetting[], groups: readonly SummaryGroup[]): void {
  for (const { _id, name } of groups) {
    const label = t('NOTIFICATION.SETTINGS.ABOUT_SUBJECT', { summary: groupName({ _id, name }) })
    const known = settings.find(({ summaryGroupId }) => summaryGroupId === _id)
    if (known) Object.assign(known, { name, label })
    else settings.push({ _class: settingClass, summaryGroupId: _id, name, label, enabled: false })
  }
}

/** What was switched in the form, over what the user has stored since it was opened. */
export function switchOver(
  stored: Preferences,
  before: NotificationPreferences,
  edited: NotificationPreferences,
): Preferences {
  const newest = copyOf(stored)
  const { EMAIL } = newest.notificationPreferences
  for (const name of ['DAILYSCHEDULEABLE', 'AUDIT'] as const) {
    const isOn = !!edited.notificationPreferences.EMAIL[name]
    if (isOn !== !!before.notificationPreferences.EMAIL[name]) EMAIL[name] = isOn
  }
  const isOn = ({ notificationSettings }: NotificationPreferences, id: string) =>
    !!notificationSettings.find(({ summaryGroupId }) => summaryGroupId === id)?.enabled
  const settings = edited.notificationSettings.map((one) => {
    const isSwitched = one.enabled !== isOn(before, one.summaryGroupId)
    return { ...one, enabled: isSwitched ? one.enabled : isOn(newest, one.summaryGroupId) }
  })
  const isOther = (one: SummaryNotificationSetting) =>
    settings.every(({ summaryGroupId }) => summaryGroupId !== one.summaryGroupId)
  return {
    ...stored,
    ...newest,
    notificationSettings: [...newest.notificationSettings.filter(isOther), ...settings],
  }
}

/** The same text for preferences with the same switches on. */
export function switchedOn({
  notificationPreferences,
  notificationSettings,
}: NotificationPreferences): string {
  const { DAILYSCHEDULEABLE, AUDIT } = notificationPreferences.EMAIL
  const groups = notificationSettings
    .filter(({ enabled }) => enabled)
    .map(({ summaryGroupId }) => summaryGroupId)
    .toSorted()
  return [!!DAILYSCHEDULEABLE, !!AUDIT, ...groups].join()
}
