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

/** The same text for preferences with the same switches on. */
export function switchedOn({
  notificationPreferences,
  notificationSettings,
}: NotificationPreferences): string {
  const { DAILYSCHEDULEABLE, AUDIT } = notificationPreferences.EMAIL
  const groups = notificationSettings
    .filter(({ enabled }) => enabled)
    .map(({ summaryGroupId }) => summaryGroupId)
  return [!!DAILYSCHEDULEABLE, !!AUDIT, ...groups].join()
}
