/*
 * Checks the look that follows from a notification's references and priority, and the reading of
 * notifications from push messages.
 */
import { expect, it } from 'vitest'
import { getCss, notificationIn, type UserNotification } from './notification'

const ref = (type: string) => ({ _id: '1', type })

// The order of the icon rows decides between an entity and a task: a preventive action stands
// before the task row and keeps its bell, an incident stands after it and gets the task icon. A
// given `css` replaces the label too, even for URGENT.
it.each<[Partial<UserNotification>, string, string?]>([
  [
    { entityRef: ref('PREVENTIVE_ACTION'), taskRef: ref('TASK'), priority: 'URGENT' },
    'fa-bell',
    'label-danger',
  ],
  [{ entityRef: ref('INCIDENT'), taskRef: ref('X'), priority: 'MINOR' }, 'fa-check-circle', 'label-success'],
  [{ entityRef: ref('com.halvestor.tulan.model.incident.Incident') }, 'fa-user-injured'],
  [{ companyRef: ref('COMPANY'), priority: 'MODERATE' }, 'fa-bullhorn', 'label-warning'],
  [{ entityRef: ref('NCR'), priority: 'URGENT', css: { icon: 'fa-star' } }, 'fa-star'],
])('the look of %j', (notification, icon, label?) => {
  expect(getCss({ _id: 'n', ...notification })).toEqual({ icon, label })
})

it.each([
  [{ message: '{"_id":"a"}', data: '{"_id":"b"}' }, 'a'],
  [{ data: '{"_id":"b"}' }, 'b'],
  [{ message: 'Hello' }, undefined],
  [{ message: 'null' }, undefined],
  [undefined, undefined],
])('the notification in the push message %j', (payload, id) => {
  expect(notificationIn(payload)?._id).toBe(id)
})
