/*
 * Reads one examination by its id, works on a copy of it, and opens that copy in a dialog for
 * viewing, where the kind picks the title and the page component is imported on demand.
 */
import type { Employee } from '@/features/employees'
import { entityService, t } from '@/framework/recordScreen'
import { openRecord } from '@/framework/records/recordDialog'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { fullClass } from '../healthRecord/healthRecord'
import { type Examination, kindOf, titles } from './examination'

/** Shows a stored examination above the page. */
export async function showExamination(id: string, employee: Employee): Promise<void> {
  const examination = copyOf(await entityService.queryById<Examination>('examination', id))
  const kind = kindOf(examination)
  // Without a kind there is no title to look up, so nothing opens.
  if (!kind) return
  await openRecord({
    title: t(titles[kind]),
    screen: () => import('./ExaminationPage.vue'),
    props: { employee, examination, examinationClass: fullClass(examination._class) },
    isForViewing: true,
  })
}
