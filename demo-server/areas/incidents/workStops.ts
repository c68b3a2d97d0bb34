/*
 * Serves the orders that stop work, and seeds one lifted stop at each site with more than 40
 * employees. Creating and changing share a route and pass the same check, which refuses malformed
 * orders and brings dates and job into line with the state. A change also hands the earlier record
 * and the new state to the history.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { noteState } from '../../records/history.ts'
import type { Records } from '../../records/records.ts'
import { Refusal } from '../../refusal.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'
import { minute } from '../../seed/random.ts'
import { hazardsAt, moment, placeOf, scoring } from './actions.ts'

const path = 'work-stop'

interface Order {
  _id?: string
  name?: string
  description?: string
  state?: string
  stopDate?: number
  resumeDate?: number
  relatedSubcontractorJob?: Reference | null
  [field: string]: unknown
}

/** The order as it is stored: the dates follow the state, and of the job only a reference is kept. */
function checked(records: Records, sent: Order): Order {
  const { description, stopDate = Date.now(), state = 'STOPPED' } = sent
  // A missing resume date counts as the stop date and so passes; one before the stop is refused.
  const isInOrder = (sent.resumeDate ?? stopDate) >= stopDate
  if (!description || !isInOrder || !['STOPPED', 'RESUMED'].includes(state))
    throw new Refusal(400, 'MALFORMED_REQUEST')

  const order: Order = { ...sent, name: sent.name || description.slice(0, 400), stopDate, state }
  const before = records.find(path, sent._id ?? '')?.state
  // Lifting a stop takes effect now at the latest and never before the stop itself. A resume date
  // of tomorrow is cut to the present, and a missing one becomes the present by way of `Infinity`.
  if (before === 'STOPPED' && state === 'RESUMED')
    order.resumeDate = Math.max(stopDate, Math.min(sent.resumeDate ?? Infinity, Date.now()))
  // An order that stands again must not keep the date on which it was once lifted.
  if (before === 'RESUMED' && state === 'STOPPED')
    Object.assign(order, { resumeDate: undefined, resumeDateSet: false })

  const job = records.find('subcontractor-job', sent.relatedSubcontractorJob?._id ?? '')
  // A known job sets both job and subcontractor, and an explicit null empties both. A request that
  // leaves the field out changes neither.
  if (job || sent.relatedSubcontractorJob === null)
    Object.assign(order, {
      relatedSubcontractorJob: job && refTo('subcontractor-job', job),
      subcontractorRef: job?.subcontractorRef,
    })
  return order
}

/** A stop that somebody declared on the spot, and that was lifted within hours. */
function addFieldStop(samples: Samples, site: Site): void {
  const { hazard, departments } = site.chance.pick(hazardsAt(site))
  // At least ten days back, so the end, 3 to 12 half hours later, is past as well.
  const stopDate = moment(site, site.chance.number(10, 120))
  samples.of(path, site, {
    name: `${departments[0]}: ${hazard.danger}`,
    description: `${hazard.finding}. ${hazard.danger}.`,
    sourceContext: 'MOBILE_SWA',
    immediateDanger: hazard.severity > 3,
    restartCondition: hazard.action,
    stopDate,
    resumeDate: stopDate + site.chance.number(3, 12) * 30 * minute,
    state: 'RESUMED',
    creationDate: stopDate,
    riskScoring: scoring(hazard),
    ...placeOf(site, departments[0]!),
    stemmingEntityRefs: [],
  })
}

export default defineArea({
  routes(app, { store }) {
    app.on(['POST', 'PUT'], `/tulan/${path}`, async (c) => {
      const { records } = c.var
      const order = checked(records, await c.req.json<Order>())
      if (c.req.method === 'POST') return c.json(records.create(path, order))
      // Read before the update, because the history needs the state that the update replaces.
      const before = records.get(path, String(order._id))
      const stored = records.update(path, order)
      noteState(store, records, before, stored.state)
      return c.json(stored)
    })
  },
  seeds: {
    workStops: {
      after: ['incidents'],
      fill({ samples, sites }) {
        for (const site of sites) if (site.employees.length > 40) addFieldStop(samples, site)
      },
    },
  },
})
