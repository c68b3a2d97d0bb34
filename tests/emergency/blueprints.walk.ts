import { companyId } from '../../demo-server/seed/companies.ts'
import { defineWalkHints } from '../walk/hints.ts'

export default defineWalkHints({
  // The first of all was drawn with an earlier editor, and shows only a notice.
  blueprint: {
    params: async ({ first }) => ({
      blueprintId: (await first<{ _id: string }>('blueprint', { companyIds: [companyId('metal')] }))?._id,
    }),
  },
})
