import { defineArea } from '../../areas.ts'
import type { Reference, User } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import { newRecordId } from '../../records/recordIds.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'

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

function liveSession(records: Records, id: string): Session {
  records.demand('TRAINING_CREATE')
  const session = records.get<Session>('training', id)
  if (session.completed || !session.remoteTrainingInfo?.synchronous) throw new Refusal(409, 'NOT_SYNCHRONOUS')
  return session
}

const sentFor = (records: Records, { _id }: Session): Message[] =>
  records
    .all<Message>('user-communication-log')
    .filter(({ trainingSessionRef, url }) => url && trainingSessionRef?._id === _id)

/** By what a person can be reached; trainers from outside can't. */
function reachableBy(store: Store, { _id, type }: Reference): { type: string; address: string }[] {
  const user = type === 'MANAGING_USER' ? store.get<User>('user', _id) : undefined
  if (user)
    return [
      { type: 'EMAIL', address: user.account.email },
      { type: 'SYSTEM_NOTIFICATION', address: user.account.email },
    ]
  const { cellPhone, email } = (store.get('employee', _id) ?? {}) as { cellPhone?: string; email?: string }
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
      const people = [
        ...(session.assigneeRefs ?? []).map((personRef) => ({ personType: 'Trainer', personRef })),
        ...(session.attendeeRefs ?? [])
          .filter(({ _id }) => !called.has(_id))
          .map((personRef) => ({ personType: 'Trainee', personRef })),
      ].map((person) => ({ ...person, ways: reachableBy(store, person.personRef) }))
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
      const { trainingSessionId, callTypes = {} } = await c.req.json<{
        trainingSessionId: string
        callTypes?: Record<string, string[]>
      }>()
      const session = liveSession(records, trainingSessionId)
      const linkFor = () => `https://live.example/${session._id}/${newRecordId()}`
      const callResultsForTrainees = records.together(() =>
        Object.entries(callTypes).flatMap(([messageType, ids]) =>
          ids.map((id) => {
            const recipient = session.attendeeRefs?.find(({ _id }) => _id === id)
            const way = recipient && reachableBy(store, recipient).find(({ type }) => type === messageType)
            if (!way) throw new Refusal(400, 'MALFORMED_REQUEST')
            const url = linkFor()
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
      const callResultsForTrainers = (session.assigneeRefs ?? []).map((recipient) =>
        reachableBy(store, recipient).length
          ? { recipient, url: linkFor(), failed: false }
          : { recipient, failed: true, failureReason: 'E-posta adresi yok.' },
      )
      return c.json({ callResultsForTrainers, callResultsForTrainees })
    })
  },
  seeds: {
    liveTraining: {
      after: ['training'],
      /** A planned session is held live. All but the last of its attendees have a phone, some an e-mail address. */
      fill({ store }) {
        const session = store
          .all<Session>('training')
          .find(({ completed, dueDate }) => !completed && Number(dueDate) > Date.now())!
        store.put('training', {
          ...session,
          remoteTrainingInfo: { remoteTraining: true, synchronous: true },
          trainingLocation: undefined,
        })
        session.attendeeRefs!.slice(0, -1).forEach(({ _id }, index) => {
          const employee = store.get('employee', _id)!
          store.put('employee', {
            ...employee,
            cellPhone: `+90 555 020 ${1000 + index}`,
            ...(index % 3 === 0 && { email: `calisan${index + 1}@ornek.example` }),
          })
        })
      },
    },
  },
})
