import { defineArea } from '../../areas.ts'
import type { StoredRecord } from '../../records/store.ts'

const path = 'healthcare/intervention'

export default defineArea({
  defaults: { [path]: ({ startTime }) => ({ name: 'Revir müdahalesi', occuranceDate: startTime }) },
  routes(app) {
    app.put(`/tulan/${path}`, async (c) => {
      const changed = await c.req.json<StoredRecord>()
      return c.json(c.var.records.update(path, { ...changed, occuranceDate: changed.startTime }))
    })
  },
})
