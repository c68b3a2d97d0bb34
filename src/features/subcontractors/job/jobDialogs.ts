/*
 * Two dialogs for a job's page, one for the job's dates and one for the firm's score. Both edit a
 * small reactive copy, so the page keeps its values when the user cancels. On saving, the copy is
 * laid over the newest record from the server.
 */
import { reactive } from 'vue'
import { get, put } from '@/core/records/requests'
import { openForm, t } from '@/framework/recordScreen'
import type { Subcontractor } from '../subcontractor/subcontractor'
import FirmScore from './FirmScore.vue'
import JobDates from './JobDates.vue'
import type { JobPage } from './jobPage'

/** For a job that should have ended before it could start. */
export function openJobDates({ job: { startDate, dueDate }, change }: JobPage): Promise<boolean> {
  const dates = reactive({ startDate, dueDate })
  return openForm({
    title: t('SUBCONTRACTOR_JOB.DUE_DATE_CHANGE.HEADER'),
    body: JobDates,
    props: { job: dates, notice: t('SUBCONTRACTOR_JOB.DUE_DATE_CHANGE.MESSAGE') },
    saveLabel: t('ACTIONS.SAVE'),
    onSave: async () => void (await change((newest) => void Object.assign(newest, dates))),
  })
}

/** After a job: what the user thinks of the firm now. */
export function openFirmScore({ subcontractor }: JobPage): Promise<boolean> {
  const firm = reactive({ score: subcontractor.score })
  return openForm({
    title: t('SUBCONTRACTOR.SCORE_CHANGE_HEADER'),
    body: FirmScore,
    props: { firm },
    saveLabel: t('ACTIONS.SAVE'),
    async onSave() {
      // The whole firm is sent back, so it is read past the cache first; an old copy would undo
      // what others have changed. The page gets the new score after `put` has succeeded, and keeps
      // the old one if it rejects.
      const newest = await get<Subcontractor>(['subcontractor', subcontractor._id], { cacheable: false })
      await put('subcontractor', { data: { ...newest, ...firm } })
      subcontractor.score = firm.score
    },
  })
}
