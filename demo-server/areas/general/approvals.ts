import { defineArea } from '../../areas.ts'

/** What users may do with the records of others. */
export default defineArea({
  routes(app, { store }) {
    /** With an approved request that still holds. */
    app.get('/tulan/auth-delegation/can-modify-entity/:id', (c) => {
      const id = c.req.param('id')
      const canModify = store.all('auth-delegation').some((delegation) => {
        const { contextEntityRef, userRef } = delegation as {
          contextEntityRef?: { _id: string }
          userRef?: { _id: string }
        }
        return contextEntityRef?._id === id && userRef?._id === c.var.records.user._id
      })
      return c.json({ canModify })
    })
  },
  defaults: { 'command-request': () => ({ approvalState: 'PENDING' }) },
  filters: {
    'entity-history': {
      historyOwnerIds: (wanted, record) =>
        (wanted as string[]).includes((record.entityRef as { _id: string } | undefined)?._id ?? ''),
    },
  },
})
