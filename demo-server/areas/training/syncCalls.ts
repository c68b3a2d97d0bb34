/*
 * Two routes call people to a training that is held live, and a seed prepares one such training.
 * The first route writes nothing: it tells by what each trainer and each trainee not yet called
 * can be reached, and who already has a link. The second takes the chosen attendees by message
 * type, logs a message for each and answers with the links. Its entries in
 * `user-communication-log` are what the first route finds next time, so the log alone decides
 * which trainees count as called.
 */
import { defineArea } from '../../areas.ts'
import type { Reference, User } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import { trainingLink } from '../../session/contentTokens.ts'

interface Session extends StoredRecord {
  title?: string
  attendeeRefs?: Reference[]
  assigneeRefs?: Reference[]
  completed?: boolean
  remoteTrainingInfo?: { synchronous?: boolean }
}

/** What was sent to somebody for a session. */
interface Message extends StoredRecord {
  recipientRef?: Reference
  trainingSessionRef?: Reference
  url?: string
}

/**
 * Both routes get their session here, so neither goes on with one that is completed or not marked
 * `synchronous`: that ends in a 409.
 */
function liveSession(records: Records, id: string): Session {
  records.demand('TRAINING_CREATE')
  const session = records.get<Session>('training', id)
  if (session.completed || !session.remoteTrainingInfo?.synchronous) throw new Refusal(409, 'NOT_SYNCHRONOUS')
  return session
}

/**
 * Entries without a `url` carry no link to the session and do not count as a call.
 */
const sentFor = (records: Records, { _id }: Session): Message[] =>
  records
    .all<Message>('user-communication-log')
    .filter(({ trainingSessionRef, url }) => url && trainingSessionRef?._id === _id)

/** By what a person can be reached; trainers from outside can't. */
function reachableBy(store: Store, { _id, type }: Reference): { type: string; address: string }[] {
  // Just the type `MANAGING_USER` leads to the users; a reference with another type, or with none,
  // is looked up as an employee.
  const user = type === 'MANAGING_USER' ? store.get<User>('user', _id) : undefined
  if (user)
    return [
      { type: 'EMAIL', address: user.account.email },
      { type: 'SYSTEM_NOTIFICATION', address: user.account.email },
    ]
  // An unknown id becomes an empty object and so gives an empty list, not an error.
  const { cellPhone, email } = (store.get('employee', _id) ?? {}) as { cellPhone?: string; email?: string }
  // The order matters, as the first way becomes `defaultType`: an employee with both a phone and
  // an e-mail address gets SMS. An empty list means that the person can't be reached.
  return [
    ...(cellPhone ? [{ type: 'SMS', address: cellPhone }] : []),
    ...(email ? [{ type: 'EMAIL', address: email }] : []),
  ]
}

export default defineArea({
  routes(app, { store }) {
    app.post('/tulan/training/populate-sync-training-call/:id', (c) => {
      const { records } = c.var
      const session = liveSession(records, c.req.param('id'))
      const sent = sentFor(records, session)
      const called = new Set(sent.map(({ recipientRef }) => recipientRef?._id))
      // Only attendees are held against `called`; trainers are offered again on each request.
      const people = [
        ...(session.assigneeRefs ?? []).map((personRef) => ({ personType: 'Trainer', personRef })),
        ...(session.attendeeRefs ?? [])
          .filter(({ _id }) => !called.has(_id))
          .map((personRef) => ({ personType: 'Trainee', personRef })),
      ].map((person) => ({ ...person, ways: reachableBy(store, person.personRef) }))
      // Of three attendees, one called before, one with a phone and one without any contact, the
      // first lands in `callAlreadySentTo`, the second in `perPerson` and the third in
      // `cannotSendTo`.
      return c.json({
        perPerson: people
          .filter(({ ways }) => ways.length)
          .map(({ ways, ...person }) => ({
            ...person,
            applicableTypes: ways.map(({ type }) => type),
            defaultType: ways[0]!.type,
          })),
        cannotSendTo: people.filter(({ ways }) => !ways.length).map(({ personRef }) => personRef),
        callAlreadySentTo: sent.map(({ recipientRef, url }) => ({ personRef: recipientRef, url })),
      })
    })

    app.post('/tulan/training/create-sync-training', async (c) => {
      const { records } = c.var
      // Attendee ids by message type: `{ SMS: ['a', 'b'], EMAIL: ['a'] }` makes three log entries,
      // two of them for `a`. Without `callTypes` no trainee is called, but the trainers still get
      // their results.
      const { trainingSessionId, callTypes = {} } = await c.req.json<{
        trainingSessionId: string
        callTypes?: Record<string, string[]>
      }>()
      const session = liveSession(records, trainingSessionId)
      /** Users meet on the session's own page, everybody else where they need no account. */
      function linkFor({ _id }: Reference): string {
        const employee = store.get('employee', _id)
        return employee
          ? trainingLink(c, store, employee)
          : `${new URL(c.req.url).origin}/main#/training/${session._id}`
      }
      const callResultsForTrainees = records.together(() =>
        Object.entries(callTypes).flatMap(([messageType, ids]) =>
          ids.map((id) => {
            const recipient = session.attendeeRefs?.find(({ _id }) => _id === id)
            const way = recipient && reachableBy(store, recipient).find(({ type }) => type === messageType)
            // Refuses an id that is no attendee as well as an attendee who lacks this way, such as
            // EMAIL for somebody with only a phone. One such id ends the whole request.
            if (!way) throw new Refusal(400, 'MALFORMED_REQUEST')
            const url = linkFor(recipient)
            records.create('user-communication-log', {
              ownerId: session.ownerId,
              recipientRef: recipient,
              toAddress: way.address,
              messageType,
              sent: true,
              subject: session.title,
              message: url,
              trainingSessionRef: { type: 'TRAINING_SESSION', _id: session._id, name: session.title },
              url,
            })
            return { recipient, url }
          }),
        ),
      )
      // Trainers get a link in the answer but no log entry, and one who can't be reached is
      // reported as failed instead of refusing the request.
      const callResultsForTrainers = (session.assigneeRefs ?? []).map((recipient) =>
        reachableBy(store, recipient).length
          ? { recipient, url: linkFor(recipient), failed: false }
          : { recipient, failed: true, failureReason: 'E-posta adresi yok.' },
      )
      return c.json({ callResultsForTrainers, callResultsForTrainees })
    })
  },
  seeds: {
    liveTraining: {
      after: ['training'],
      /** A planned session is held live. Its last attendee can't be reached, some also have an e-mail address. */
      fill({ store }) {
        // A missing `dueDate` becomes NaN, which is never greater, so such a session is passed
        // over. The seed relies on at least one open session in the future.
        const session = store
          .all<Session>('training')
          .find(({ completed, dueDate }) => !completed && Number(dueDate) > Date.now())!
        store.put('training', {
          ...session,
          remoteTrainingInfo: { remoteTraining: true, synchronous: true },
          trainingLocation: undefined,
        })
        const last = session.attendeeRefs!.length - 1
        for (const [index, { _id }] of session.attendeeRefs!.entries()) {
          // Indexes 0, 3, 6 and so on have the remainder 0 and get an e-mail address beside the
          // phone; the others get the phone alone.
          const contact = {
            cellPhone: `+90 555 020 ${1000 + index}`,
            email: index % 3 ? undefined : `calisan${index + 1}@ornek.example`,
          }
          // The keys must be there with `undefined`: left out, the spread below would keep the
          // contacts that the employee already has.
          const none = { cellPhone: undefined, email: undefined }
          store.put('employee', { ...store.get('employee', _id)!, ...(index === last ? none : contact) })
        }
      },
    },
  },
})
