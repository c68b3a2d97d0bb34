/*
 * Answers requests to read, create and update blueprints, and fills the sample data with three of
 * them. A request body passes through `checked` before it reaches the records, and what the
 * records give back passes through `withOperations` on its way out, so a client gets its rights
 * along with the drawing. The samples rely on seeds that run earlier: one of them shows a picture
 * kept as a document and may refer to an emergency plan.
 */
import { defineArea } from '../../areas.ts'
import { type Records, typeOf } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import { samplePhoto } from '../../seed/drawings.ts'
import { daysAgo } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import type { Reference } from '../../context.ts'
import { addSampleDocument } from '../documents/resources.ts'
import { officeFloor } from './officeFloor.ts'

const path = 'blueprint'

/**
 * Works out the user's right to delete afresh for each answer, since it depends on who asks. The
 * creator needs `deleteOwn` and everyone else `deleteOthers`; a blueprint without `createdByRef`
 * counts as someone else's. A delegated DELETE is enough where the right itself is missing.
 */
function withOperations(blueprint: StoredRecord, records: Records) {
  const { deleteOwn, deleteOthers } = typeOf(path).rights
  const isOwn = (blueprint.createdByRef as Reference | undefined)?._id === records.user._id
  const mayDelete = records.holds((isOwn ? deleteOwn : deleteOthers)!)
  return {
    ...blueprint,
    availableOperations: {
      operations: { DELETE: mayDelete || records.isDelegated('DELETE', path, blueprint) },
    },
  }
}

/** A drawing is text, and what the answers say of the user's rights is not stored. */
function checked({
  availableOperations: _operations,
  ...blueprint
}: Partial<StoredRecord>): Partial<StoredRecord> {
  // The default covers only a missing list: an explicit null is no array and is refused with 400.
  // `json` has to be sent with an update too, and its text is not parsed here.
  const { json, stemmingEntityRefs = [] } = blueprint
  if (typeof json !== 'string' || !Array.isArray(stemmingEntityRefs))
    throw new Refusal(400, 'MALFORMED_REQUEST')
  return blueprint
}

export default defineArea({
  routes(app) {
    // The pattern takes exactly 24 lowercase hexadecimal digits, so any other id does not match
    // this route.
    app.get(`/tulan/${path}/:id{[0-9a-f]{24}}`, (c) => {
      const { records } = c.var
      records.demand(typeOf(path).rights.read)
      return c.json(withOperations(records.get(path, c.req.param('id')), records))
    })
    app.post(`/tulan/${path}`, async (c) => {
      const { records } = c.var
      return c.json(withOperations(records.create(path, checked(await c.req.json())), records))
    })
    app.put(`/tulan/${path}`, async (c) => {
      const { records } = c.var
      return c.json(withOperations(records.update(path, checked(await c.req.json())), records))
    })
  },
  seeds: {
    blueprints: {
      after: ['cooperation', 'documents'],
      fill({ samples, sites: [office, ...others], store }) {
        // The document has to be stored first, because its `_id` becomes part of the address that
        // is drawn into the plan.
        const picture = addSampleDocument(store, {
          owner: store.get('company', office.companyRef._id)!,
          name: 'Ana giriş.png',
          category: 'RC11',
          age: 50,
          file: { mimeType: 'image/png', data: samplePhoto(4) },
        })
        const address = `/rest/tulan/resource/binary-resource/${picture._id}`
        // Slicing gives a list of one plan or of none, so an office without a plan gets empty
        // references instead of a reference to undefined.
        const plans = samples.ofSite('emergencyPlan', office).slice(0, 1)
        samples.of(path, office, {
          name: `${office.company.name} Kroki`,
          json: officeFloor(office.company.name, address),
          stemmingEntityRefs: plans.map((plan) => refTo('emergencyPlan', plan)),
          creationDate: daysAgo(45),
        })
        samples.of(path, office, {
          name: 'Üretim Holü A',
          json: '[]',
          stemmingEntityRefs: [],
          creationDate: daysAgo(12),
        })
        // Drawn before there was the present editor.
        samples.of(path, others[0]!, {
          name: `${others[0]!.company.name} Kroki`,
          json: JSON.stringify([{ canvasId: 'canvas-1', objects: [] }]),
          stemmingEntityRefs: [],
          creationDate: daysAgo(900),
        })
      },
    },
  },
})
