import { defineArea } from '../../areas.ts'

/** What users may do with the records of others. */
export default defineArea({
  routes(app) {
    app.get('/tulan/auth-delegation/can-modify-entity/:id', (c) =>
      c.json({ canModify: c.var.records.isDelegated(c.req.param('id'), 'MODIFY') }),
    )
  },
  filters: {
    'entity-history': {
      historyOwnerIds: (wanted, record) =>
        (wanted as string[]).includes((record.entityRef as { _id: string } | undefined)?._id ?? ''),
    },
  },
})
