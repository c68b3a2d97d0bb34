/*
 * Reads the firm's candidates, lets the user tick among them in a form, and merges the result into
 * the job on saving. The job as it was at opening is the base of that merge, so what others change
 * while the form is open survives. The query runs before the form opens, so a failed one rejects
 * without a dialog.
 */
import { reactive } from 'vue'
import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import type { TulanRecord } from '@/core/records/types'
import { byName } from '@/framework/lists/byName'
import { attempt } from '@/ui/attempt'
import { openForm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import type { JobPage } from '../job/jobPage'
import { type ChoiceKind, withChoice } from './choice'
import ChoiceForm from './ChoiceForm.vue'

const fields = { employee: 'relatedEmployeeRefs', machinery: 'relatedMachineryRefs' } as const
const titles = { employee: 'EMPLOYEE_SELECTION', machinery: 'machinery.CHOICE_OF_EQUIPMENT' }

/** Asks which of the firm's people or machines work on the job. Rejects when they can't be read. */
async function choose(kind: ChoiceKind, { job, change }: JobPage): Promise<void> {
  const field = fields[kind]
  const found = await entityService.queryList<TulanRecord>(`subcontractor-${kind}`, {
    subcontractorIds: [job.subcontractorRef?._id],
    excludedProhibitionStates: ['PROHIBITED'],
    pageSize: -1,
    notPaged: true,
  })
  // A Map keeps the order of insertion, so this serves both as the list sorted by name and for
  // lookup by id.
  const candidates = new Map(byName(found).map((one) => [one._id!, one]))
  const atOpening = [...(job[field] ?? [])]
  const offered = atOpening.flatMap(({ _id }) => (candidates.has(_id) ? _id : []))
  // On the job, but no longer among the candidates. They can't be ticked, so any save drops them.
  const leaving = atOpening.filter(({ _id }) => !candidates.has(_id))
  const choice = reactive({ ids: offered })

  await openForm({
    title: t(titles[kind]),
    body: ChoiceForm,
    props: {
      kind,
      choice,
      candidates: [...candidates.values()],
      leaving,
      jobId: job._id,
    },
    saveLabel: t('ACTIONS.SAVE'),
    async onSave() {
      // The order of ticking doesn't count. Without a difference nothing is sent, unless somebody
      // has to leave the job.
      const isSame = choice.ids.length === offered.length && offered.every((id) => choice.ids.includes(id))
      if (isSame && !leaving.length) return
      const chosen = choice.ids.map((id) => createReference(candidates.get(id)!))
      let isStored = false
      // The page has told why not; what was ticked stays.
      await attempt(async () => {
        // Works on the job that `change` hands over, not on the one from opening, and may run
        // again when the user retries.
        await change((newest) => {
          newest[field] = withChoice(chosen, atOpening, newest[field])
        })
        isStored = true
      })
      // False after a failure keeps the form open for another try.
      return isStored
    },
  })
}

export const chooseEmployees = (page: JobPage): Promise<void> => choose('employee', page)
export const chooseMachineries = (page: JobPage): Promise<void> => choose('machinery', page)
