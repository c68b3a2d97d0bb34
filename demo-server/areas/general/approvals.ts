import { defineArea } from '../../areas.ts'

/** What users may do with the records of others. */
export default defineArea({
  filters: {
    'entity-history': {
      historyOwnerIds: (wanted, record) =>
        (wanted as string[]).includes((record.entityRef as { _id: string } | undefined)?._id ?? ''),
    },
  },
})
