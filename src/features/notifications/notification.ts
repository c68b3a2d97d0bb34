import { parseAnswer } from '@/core/http/json'
import { page } from '@/core/page'
import type { EntityReference } from '@/core/records/types'
import { evalMessageContent } from '@/ui/messages/messageContent'

export interface NotificationCss {
  icon: string
  /** "label-success", "label-warning" or "label-danger". */
  label?: string
}

/** A short message about something that needs the user's attention. */
export interface UserNotification {
  _id: string
  subject?: string
  content?: string
  read?: boolean
  priority?: 'MINOR' | 'MODERATE' | 'URGENT'
  creationDate?: number
  taskRef?: EntityReference
  entityRef?: EntityReference
  companyRef?: EntityReference
  otherEntityRefs?: EntityReference[]
  /** Replaces the look that follows from type and priority. */
  css?: NotificationCss
}

const model = 'com.halvestor.tulan.model.'
const taskIcon = 'fa-check-circle'

/** The first row that fits wins. */
const icons: [icon: string, ...types: string[]][] = [
  ['fa-bell', `${model}preventive.PreventiveAction`, 'PREVENTIVE_ACTION', `${model}monitoring.Monitorable`],
  ['fa-search', `${model}pharma.scan.KeywordScanPerEntityResult`],
  [
    taskIcon,
    'com.halvestor.tulan.service.activiti.TulanActivitiTask',
    `${model}simpletask.SimpleTask`,
    'TASK',
  ],
  ['fa-star', `${model}help.GuidedTourHelpResource`],
  ['fa-graduation-cap', `${model}training.TrainingSession`, 'TRAINING_SESSION'],
  ['fa-exclamation', `${model}ncr.NonConformity`, 'NCR'],
  ['fa-user-injured', `${model}incident.Incident`, 'INCIDENT'],
  ['fa-briefcase', 'COMPANY'],
]
const labels = { MINOR: 'label-success', MODERATE: 'label-warning', URGENT: 'label-danger' }

export function getCss({ css, entityRef, taskRef, priority }: UserNotification): NotificationCss {
  if (css) return css
  const row = icons.find(
    ([icon, ...types]) => types.includes(entityRef?.type ?? '') || (icon === taskIcon && !!taskRef),
  )
  return { icon: row?.[0] ?? 'fa-bullhorn', label: priority && labels[priority] }
}

/** Its text, with the placeholders filled from `user` and the given values. */
export const contentOf = ({ content }: UserNotification, values?: object): string =>
  evalMessageContent(content ?? '', { user: page.user, ...values })

/** Ids of the approval requests that a notification is about. */
export const requestIdsOf = ({ otherEntityRefs }: UserNotification): string[] =>
  (otherEntityRefs ?? []).filter(({ type }) => type?.includes('CommandRequest')).map(({ _id }) => _id)

/** The notification that a push message carries as JSON text; undefined when it carries none. */
export function notificationIn(payload: unknown): UserNotification | undefined {
  const { message, data } = Object(payload)
  try {
    const parsed: unknown = parseAnswer(message || data)
    return parsed && typeof parsed === 'object' ? (parsed as UserNotification) : undefined
  } catch {
    return undefined
  }
}
