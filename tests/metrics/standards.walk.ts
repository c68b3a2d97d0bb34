/*
 * Gives the walk a category, 403-9, to open its page with.
 */
import { defineWalkHints } from '../walk/hints.ts'

export default defineWalkHints({
  'sustainability-category-info': { params: { sustainabilityCategoryId: '403-9' } },
})
