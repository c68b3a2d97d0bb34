/*
 * Stores notifications for users, seeds samples of them and serves each user's list. `notify` is
 * the way in for other code: it writes one record per user in that user's language, then signals
 * their open pages. A new command request reaches its approvers through it. The routes filter the
 * stored records by user, read state and date, and let users mark their own as read or unread.
 */
import { defineArea } from '../../areas.ts'
import type { Reference, Services, User } from '../../context.ts'
import { namedRecordId, newRecordId } from '../../records/recordIds.ts'
import { notFound } from '../../refusal.ts'
import { sampleUserId } from '../../seed/accounts.ts'
import { companyRef, sampleCompanies } from '../../seed/companies.ts'
import { day, daysAgo } from '../../seed/random.ts'
import { providerId } from '../../seed/tenants.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { refTo } from '../../seed/samples.ts'
import type { CommandRequest } from '../tasks/commandRequests.ts'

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

/**
 * Serves both as the key in the store and as part of the routes below.
 */
const path = 'message/notification'
const validity = 90 * day

type Text = [english: string, turkish: string]
type Sample = [subject: Text, content: Text, fields: Pick<Notification, 'priority'> & Record<string, unknown>]

function samplesFor(account: string, store: Store): Sample[] {
  // Takes one reference, a list or nothing; a missing value becomes a list with one undefined
  // entry, which matches no user.
  const isOwn = (references: unknown) =>
    [references]
      .flat()
      .some((reference) => (reference as Reference | undefined)?._id === sampleUserId(account))
  // At least one incident of the provider must exist, or reading its name below fails. The seed
  // therefore runs after the incidents.
  const incident = store.all('incident').find(({ ownerId }) => ownerId === providerId)!
  const task = store
    .all('simple-task')
    .find(({ state, assigneeRefs }) => state === 'Open' && isOwn(assigneeRefs))
  // At most two pending requests are shown, and only those this account is to decide on.
  const requests = store
    .all<CommandRequest>('command-request')
    .filter(
      ({ approvalState, approvalStrategy }) =>
        approvalState === 'PENDING' && isOwn(approvalStrategy?.approverRefs),
    )
    .slice(0, 2)
  const company = (index: number) => companyRef(sampleCompanies[index]!)
  // Gives three to six samples: the incident, the facility and the plan always, up to two requests
  // and a task if there are any.
  return [
    [
      ['Incident reported', 'Kaza bildirildi'],
      [`“${incident.name}” is waiting for your review.`, `“${incident.name}” incelemenizi bekliyor.`],
      { priority: 'URGENT', entityRef: refTo('incident', incident), companyRef: incident.companyRef },
    ],
    ...requests.map((request): Sample => {
      const [author, record] = [request.createdByRef.name, request.contextEntityRef?.name ?? '']
      return [
        ['Approval requested', 'Onayınız isteniyor'],
        [
          `${author} asks for your decision on “${record}”.`,
          `${author}, “${record}” için kararınızı bekliyor.`,
        ],
        { priority: 'MODERATE', otherEntityRefs: [{ _id: request._id, type: request._class }] },
      ]
    }),
    ...(task ? [task] : []).map((task): Sample => [
      ['New task', 'Yeni görev'],
      [`“${task.name}” has been assigned to you.`, `“${task.name}” size atandı.`],
      { priority: 'MODERATE', taskRef: refTo('simple-task', task), entityRef: refTo('simple-task', task) },
    ]),
    [
      ['Facility updated', 'Tesis bilgileri güncellendi'],
      ['The number of its employees has changed.', 'Tesisin çalışan sayısı değişti.'],
      { priority: 'MINOR', companyRef: company(1) },
    ],
    [
      ['Annual work plan', 'Yıllık çalışma planı'],
      ['The plan for the new period is ready.', 'Yeni dönemin çalışma planı hazır.'],
      { priority: 'MODERATE', companyRef: company(0), read: true },
    ],
  ]
}

function seedNotifications({ store }: Services): void {
  const notifications = ['admin', 'safety', 'doctor', 'turkish'].flatMap((account) => {
    const language = account === 'turkish' ? 1 : 0
    return samplesFor(account, store).map(([subject, content, fields], index): Notification => {
      // The first sample is one day old and each further one two days older: 1, 3, 5 and so on.
      const creationDate = daysAgo(index * 2 + 1)
      // `fields` comes last so that a sample can override the defaults, as the work plan does with
      // `read: true`.
      return {
        _id: namedRecordId(`notification ${account} ${index}`),
        ownerId: providerId,
        userId: sampleUserId(account),
        subject: subject[language],
        content: content[language],
        read: false,
        creationDate,
        validUntil: creationDate + validity,
        ...fields,
      }
    })
  })
  store.putAll(path, notifications)
}

/**
 * What a caller of `notify` passes: both texts in English and Turkish, and optional fields that
 * replace the defaults.
 */
type Told = Omit<Partial<Notification>, 'subject' | 'content'> & { subject: Text; content: Text }

/** Sends users a notification in their own languages; it reaches their open pages too. */
export function notify(
  { store, push }: Services,
  userIds: string[],
  { subject, content, ...fields }: Told,
): void {
  for (const userId of userIds) {
    const user = store.get<User>('user', userId)
    // Any language but Turkish, and a user who is not found, gets English.
    const language = user?.languageId.toLowerCase() === 'tr' ? 1 : 0
    // The caller's fields are spread last and win over the defaults; `notifyApprovers` uses this
    // to set the owner to that of the request.
    store.put<Notification>(path, {
      _id: newRecordId(),
      ownerId: user?.ownerIds[0],
      userId,
      subject: subject[language],
      content: content[language],
      priority: 'MODERATE',
      read: false,
      creationDate: Date.now(),
      validUntil: Date.now() + validity,
      ...fields,
    })
  }
  // Sent once, after all records are stored, so a page that reloads on the signal finds its
  // notification. The filter limits it to the users addressed.
  push.broadcast({ type: 'notification' }, ({ _id }) => userIds.includes(_id))
}

/** Tells the approvers of a new request. */
function notifyApprovers(request: CommandRequest, services: Services): void {
  // Approvers without an id are dropped. With none left, `notify` stores nothing.
  const approverIds = (request.approvalStrategy?.approverRefs ?? []).flatMap(
    (approver) => approver?._id ?? [],
  )
  const author = request.createdByRef.name
  notify(services, approverIds, {
    subject: ['Approval requested', 'Onayınız isteniyor'],
    content: [`${author} asks for your decision.`, `${author} kararınızı bekliyor.`],
    ownerId: request.ownerId,
    otherEntityRefs: [{ _id: request._id, type: request._class }],
  })
}

export default defineArea({
  seeds: { notifications: { after: ['commandRequests', 'incidents', 'processes'], fill: seedNotifications } },
  afterCreate: {
    'command-request': (request, _records, services) => notifyApprovers(request as CommandRequest, services),
  },
  routes(app, { store }) {
    app.post(`/tulan/${path}/query`, async (c) => {
      const query = await c.req.json<Query>()
      // Without flags only unread notifications are returned.
      const { includeRead = 'false', includeUnread = 'true', validOn, creationDateFrom, userId } = query
      const { records, user } = c.var
      // Reading another user's notifications takes a right; one's own do not.
      if (userId && userId !== user._id) records.demand('USER_LIST')
      // The flags may arrive as booleans or strings, hence the comparison as text. A date in
      // `validOn` must lie between creation and expiry, both included; without one, expired
      // notifications are listed too.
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
      // A missing notification and one of another user get the same answer, so the route does not
      // reveal that the id exists.
      if (notification?.userId !== c.var.user._id) throw notFound()
      return c.json(store.put(path, { ...notification, read: c.req.param('mark') === 'markAsRead' }))
    })
  },
})
