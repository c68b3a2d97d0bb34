import { defineArea } from '../../areas.ts'
import type { Services, Reference } from '../../context.ts'
import { namedRecordId } from '../../records/recordIds.ts'
import { notFound } from '../../refusal.ts'
import { sampleUserId } from '../../seed/accounts.ts'
import { companyRef, sampleCompanies } from '../../seed/companies.ts'
import { day, daysAgo } from '../../seed/random.ts'
import { providerId } from '../../seed/tenants.ts'
import type { StoredRecord } from '../../records/store.ts'

interface Notification extends StoredRecord {
  userId: string
  subject: string
  content: string
  read: boolean
  priority: 'MINOR' | 'MODERATE' | 'URGENT'
  creationDate: number
  validUntil: number
  companyRef?: Reference
}

interface Query {
  includeRead?: string
  includeUnread?: string
  validOn?: number
  creationDateFrom?: number
  userId?: string
}

const path = 'message/notification'

function seedNotifications({ store }: Services): void {
  type Text = [subject: string, content: string, priority: Notification['priority'], company: number]
  const english: Text[] = [
    ['New assignment', 'You have been assigned to a facility. Please accept the assignment.', 'URGENT', 7],
    ['Facility updated', 'The number of its employees has changed.', 'MINOR', 1],
    ['Annual work plan', 'The plan for the new period is waiting for your approval.', 'MODERATE', 0],
  ]
  const turkish: Text[] = [
    ['Yeni tesis ataması', 'Bir tesiste görevlendirildiniz. Lütfen atamanızı onaylayın.', 'URGENT', 7],
    ['Tesis bilgileri güncellendi', 'Tesisin çalışan sayısı değişti.', 'MINOR', 1],
    ['Yıllık çalışma planı', 'Yeni dönemin çalışma planı onayınızı bekliyor.', 'MODERATE', 0],
  ]
  const notifications = ['admin', 'safety', 'doctor', 'turkish'].flatMap((account) =>
    (account === 'turkish' ? turkish : english).map(
      ([subject, content, priority, company], index): Notification => {
        const creationDate = daysAgo(index * 3 + 1)
        return {
          _id: namedRecordId(`notification ${account} ${index}`),
          ownerId: providerId,
          userId: sampleUserId(account),
          subject,
          content,
          priority,
          read: index === 2,
          creationDate,
          validUntil: creationDate + 90 * day,
          companyRef: companyRef(sampleCompanies[company]!),
        }
      },
    ),
  )
  store.putAll(path, notifications)
}

export default defineArea({
  seeds: { notifications: { fill: seedNotifications } },
  routes(app, { store }) {
    app.post(`/tulan/${path}/query`, async (c) => {
      const { includeRead, includeUnread, validOn, creationDateFrom, userId } = await c.req.json<Query>()
      const { records, user } = c.var
      if (userId && userId !== user._id) records.demand('USER_LIST')
      const list = records
        .all<Notification>(path)
        .filter((one) => one.userId === (userId ?? user._id))
        .filter((one) => String(one.read ? includeRead : includeUnread) === 'true')
        .filter((one) => !validOn || (one.creationDate <= validOn && validOn <= one.validUntil))
        .filter((one) => one.creationDate >= (creationDateFrom ?? 0))
      return c.json(list.toSorted((a, b) => b.creationDate - a.creationDate))
    })
    app.get(`/tulan/${path}/:id/:mark{markAs(Read|Unread)}`, (c) => {
      const notification = store.get<Notification>(path, c.req.param('id'))
      if (notification?.userId !== c.var.user._id) throw notFound()
      return c.json(store.put(path, { ...notification, read: c.req.param('mark') === 'markAsRead' }))
    })
  },
})
