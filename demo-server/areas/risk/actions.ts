/*
 * Serves preventive actions and their items: changes of state, links to the findings that they
 * stem from, and the defaults, filters, imports and reports of both types. A changed state goes
 * through changeState, which judges rights by the stored record, while other edits go through
 * records.update. Changes that touch several records run inside store.together. Items depend on
 * their action: they may not be due after it, can hold back its completion and are removed with
 * it.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { noteState } from '../../records/history.ts'
import { type Records, referenceTo, typeOf } from '../../records/records.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import { actionReport, itemReport } from './actionReports.ts'
import { actionImport, isDueAfter, itemImport } from './actionImports.ts'
import { openRowsOf } from './assessmentRows.ts'

type Fields = Record<string, unknown>

/**
 * Takes a missing value, one reference or a list: undefined gives [], { _id: 'a' } gives ['a'],
 * and a list gives the id of each member.
 */
const idsOf = (references: unknown) => ([references ?? []].flat() as Reference[]).map(({ _id }) => _id)
const itemsOf = (store: Store, { _id }: StoredRecord) =>
  store.all('action-item').filter(({ parentRef }) => idsOf(parentRef).includes(_id))

/** The origins that end with their action, and the states in which they wait for it. */
const completedWithAction: Record<string, string[]> = {
  'non-conformity': ['Open', 'ActionPlanned'],
  'near-miss': ['Open', 'ActionPlanned'],
}

/**
 * The ids are tried under both paths, and those not found there drop out, such as the ids of
 * assessments. A near miss in ActionPlanned is returned, a completed one isn't. The path is kept
 * beside each record because the update needs it.
 */
const openOrigins = (records: Records, action: StoredRecord) =>
  Object.entries(completedWithAction).flatMap(([path, states]) =>
    idsOf(action.stemmingEntityRefs)
      .flatMap((id) => records.find(path, id) ?? [])
      .filter(({ state }) => states.includes(String(state)))
      .map((record) => ({ path, record })),
  )

/** Whoever does the work or supervises it may move it on; anything else needs the right to change it. */
function changeState(store: Store, records: Records, path: string, known: StoredRecord, sent: Fields) {
  const { state } = sent
  // The user may be named by account or by employee record, so both ids are tried. The stored
  // references count, not the sent ones: naming oneself assignee in the same request gives no
  // right to it.
  const isInCharge = [...idsOf(known.assigneeRefs), ...idsOf(known.supervisingUserRef)].some((id) =>
    [records.user._id, ...idsOf(records.user.employeeRef)].includes(id),
  )
  if (!isInCharge) records.demandChange(path, known, 'modify')
  const isCompleted = state === 'Completed'
  // Archived items don't hold an action back: with one completed and one open but archived item,
  // it can still be completed.
  const hasOpenItems = () =>
    itemsOf(store, known).some((item) => item.state !== 'Completed' && !item.archived)
  if (
    isCompleted &&
    (known.capaBehaviour as Fields | undefined)?._class === '.ProcessBehaviour' &&
    hasOpenItems()
  )
    throw new Refusal(400, 'CAPA_HAS_OPEN_ACTION_ITEMS')
  noteState(store, records, known, state)
  // Leaving Completed clears the date, because the undefined value overwrites the stored one in
  // the spread below. A completion without a sent date gets the current time.
  const completionDate = isCompleted ? (sent.completionDate ?? Date.now()) : undefined
  return store.put(path, { ...known, state, completionDate })
}

/**
 * Turns the refusal that demandChange throws into false, so that a caller can go on with less
 * instead of failing.
 */
function mayModify(records: Records, path: string, record: StoredRecord): boolean {
  try {
    records.demandChange(path, record, 'modify')
    return true
  } catch {
    return false
  }
}

/**
 * Runs when an item is created and when its due date changes. An item whose date stays as it was
 * can thus still be edited after its action has been given an earlier date.
 */
function checkItem(records: Records, { parentRef, dueDate }: Fields): void {
  const parent = records.get('preventive', idsOf(parentRef)[0] ?? '')
  if (isDueAfter(dueDate, parent)) throw new Refusal(400, 'ACTION_ITEM_DUE_AFTER_PARENT')
}

export default defineArea({
  routes(app, { store }) {
    app.put('/tulan/:path{preventive|action-item}', async (c, next) => {
      const path = c.req.param('path')
      const sent = await c.req.json<Fields>()
      // Lists, and requests whose full path isn't exactly this one, are left to the next handler.
      if (Array.isArray(sent) || c.req.path !== `/rest/tulan/${path}`) return next()
      const { records } = c.var
      const known = records.get(path, String(sent._id))
      if (path === 'action-item' && sent.dueDate !== known.dueDate) checkItem(records, sent)
      if (sent.state === known.state) return c.json(records.update(path, sent))
      return c.json(
        store.together(() => {
          // The state moves first, which those in charge may do. Without the right to modify, the
          // answer is that moved record and the other sent fields are dropped. With it, the whole
          // body is saved, but with the completion date that changeState settled.
          const moved = changeState(store, records, path, known, sent)
          if (!mayModify(records, path, known)) return moved
          return records.update(path, { ...sent, completionDate: moved.completionDate })
        }),
      )
    })

    app.get('/tulan/preventive/:id/complete', (c) => {
      const { records } = c.var
      const action = records.get('preventive', c.req.param('id'))
      // A second call returns the action unchanged and so keeps its first completion date.
      const isDone = action.state === 'Completed'
      return c.json(
        isDone ? action : changeState(store, records, 'preventive', action, { state: 'Completed' }),
      )
    })
    app.get('/tulan/preventive/:id/not-completed-stemming-entities', (c) => {
      const { records } = c.var
      records.demand(typeOf('preventive').rights.read)
      const action = records.get('preventive', c.req.param('id'))
      return c.json([
        ...openOrigins(records, action).map(({ record }) => record),
        ...openRowsOf(records, action),
      ])
    })
    app.get('/tulan/preventive/:id/complete-stemming-entities', (c) => {
      const { records } = c.var
      const origins = openOrigins(records, records.get('preventive', c.req.param('id')))
      // Only whole records are completed here. Rows of assessments, which the route above also
      // lists, are completed one by one through a route of their own.
      const complete = ({ path, record }: (typeof origins)[number]) => {
        const completed = records.update(path, {
          ...record,
          state: 'Completed',
          completionDate: Date.now(),
          completedByRef: referenceTo(records.user),
        })
        noteState(store, records, record, 'Completed')
        return completed
      }
      return c.json(store.together(() => origins.map(complete)))
    })
    app.post('/tulan/preventive/insert-stemming', async (c) => {
      const { stemmingEntity, stemmedEntities } = await c.req.json<{
        stemmingEntity?: Reference
        stemmedEntities?: string[]
      }>()
      if (!stemmingEntity?._id || !Array.isArray(stemmedEntities)) throw new Refusal(400, 'MALFORMED_REQUEST')
      const { records } = c.var
      const link = (id: string) => {
        const action = records.get('preventive', id)
        // An earlier link to the same entity is dropped before the new one is appended, so linking
        // twice leaves one reference, with the newest details.
        const others = ((action.stemmingEntityRefs ?? []) as Reference[]).filter(
          ({ _id }) => _id !== stemmingEntity._id,
        )
        return records.update('preventive', { ...action, stemmingEntityRefs: [...others, stemmingEntity] })
      }
      return c.json(store.together(() => stemmedEntities.map(link)))
    })
  },

  hidden: {
    // Actions that wait for a task still show when the query sets includeAwaitingTaskCompletion or
    // asks for records by ids.
    preventive: ({ state }, query) =>
      state === 'AwaitingTaskCompletion' && !query.includeAwaitingTaskCompletion && !query.ids,
  },
  filters: {
    preventive: { responsibleEmployeeId: (id, { assigneeRefs }) => idsOf(assigneeRefs).includes(String(id)) },
  },
  defaults: {
    preventive: () => ({ state: 'Open', channel: 'WEB', origin: 'MANAGING_USER' }),
    'action-item'(sent, records) {
      checkItem(records, sent)
      return { state: 'Open' }
    },
  },
  afterRemove: {
    preventive(action, { store }) {
      for (const { _id } of itemsOf(store, action)) store.remove('action-item', _id)
    },
  },
  imports: { preventive: actionImport, 'action-item': itemImport },
  reports: { PREVENTIVE: actionReport, ACTION_ITEM: itemReport },
})
