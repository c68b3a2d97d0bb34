/*
 * Mounts the list in its card style with one read and one unread notification, and checks the
 * highlight and the click.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { vuetify } from '@/ui/theme/vuetify'
import { t } from '@/ui/translate'
import NotificationList from './NotificationList.vue'
import { notificationService } from './notificationService'

it('as cards, highlights the unread and opens one with a click', async () => {
  // Replaced so that the click neither navigates nor sends a mark.
  const clickOnMessage = vi.spyOn(notificationService, 'clickOnMessage').mockReturnValue()
  const notifications = [
    { _id: 'a', subject: 'Fall', read: true },
    { _id: 'b', subject: 'Fire' },
  ]
  const list = mount(NotificationList, {
    props: { notifications, listStyle: 'card' },
    global: { plugins: [vuetify], mocks: { $t: t } },
  })
  const unread = list.get('.notification-card--unread')
  expect(unread.get('strong').text()).toBe('Fire')

  await unread.get('button').trigger('click')
  expect(clickOnMessage).toHaveBeenCalledExactlyOnceWith(notifications[1])
  // As the service is mocked, it can't be what changed here: the list itself stops showing "Fire"
  // in a strong element.
  expect(list.findAll('strong').map((subject) => subject.text())).toEqual(['Fall'])
})
