/*
 * Asks the server for the state of an entry's documents and opens a dialog with the result.
 */
import { attempt } from '@/ui/attempt'
import { openDialog } from '@/ui/dialogs/dialogs'
import { readProblem } from './gate'
import type { SubcontractorSecurityEntry } from './gateEntry'
import GateProblem from './GateProblem.vue'

/** Shows which documents keep somebody out, and why. */
export const showProblem = (entry: SubcontractorSecurityEntry): Promise<unknown> =>
  attempt(async () => {
    const problem = await readProblem(entry)
    // The answer may be null or lack the map; then no dialog opens.
    if (problem?.approvalStatesMap) await openDialog(GateProblem, { entry, problem })
  })
