/*
 * Treats a POST of an `indenture` with a known `_id` as an update; without one, the request goes
 * on to the next handler.
 */
import { defineArea } from '../../areas.ts'
import type { StoredRecord } from '../../records/store.ts'

export default defineArea({
  routes(app) {
    // A contract is changed by POST too.
    app.post('/tulan/indenture', async (c, next) => {
      const { records } = c.var
      const sent = await c.req.json<StoredRecord>()
      const isKnown = !!sent._id && !!records.find('indenture', sent._id)
      return isKnown ? c.json(records.update('indenture', sent)) : next()
    })
  },
})
