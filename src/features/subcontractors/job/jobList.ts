/*
 * What lists of jobs share, whether they show one firm's jobs or those of several: the columns,
 * the header buttons and the reports behind them. A firm passed to `jobButtons` narrows the
 * reports to its jobs and becomes the firm of a new job. `jobColumns` has its own option for such
 * a list.
 */
import { clock } from '@/ui/clock'
import { type Column, column, createButton, go, type HeaderButton, t } from '@/framework/listScreen'
import type { Subcontractor } from '../subcontractor/subcontractor'
import type { SubcontractorJob } from './subcontractorJob'

/**
 * In milliseconds, as `clock.now()` counts. At 08:00 on Monday the window below takes jobs that
 * start up to 11:00 on Tuesday and are due from 11:00 on Monday.
 */
const hour = 3_600_000

/** Work that has begun or begins within a day, and doesn't end in the next hours. */
export const ongoingWindow = () => ({
  startDateTo: new Date(clock.now() + 27 * hour).toISOString(),
  dueDateStartDate: new Date(clock.now() + 3 * hour).toISOString(),
})

async function downloadReport(isOngoing: boolean, firm?: Subcontractor): Promise<void> {
  // Loaded at the first report, so showing a list doesn't need the download code.
  const { downloadService } = await import('@/framework/downloads/downloadService')
  // `isOngoing` chooses the path and adds the two states; the window is part of the query in both
  // cases. Paging is turned off so that the report isn't limited to the page on screen. Without a
  // firm `listQuery` is undefined.
  await downloadService.downloadQueriedItemsWithPost({
    path: 'subcontractor-job',
    subPath: isOngoing ? 'query-ongoing/pdf-report' : 'query-all/pdf-report',
    format: 'pdf',
    fileName: t('BACKEND.REPORTS.FILENAME.SUBCONTRACTOR_JOB_EMPLOYEE'),
    // Dialogs on a firm's page may have asked for the jobs of others since.
    listQuery: firm && { subcontractorIds: [firm._id!] },
    query: {
      pageSize: -1,
      notPaged: true,
      ...ongoingWindow(),
      entityQuery: { pageSize: -1, notPaged: true },
      ...(isOngoing && { statesIn: ['APPROVED', 'IN_PROGRESS'] }),
    },
  })
}

interface JobColumnOptions {
  /** The jobs are those of one firm. */
  ofFirm?: boolean
}

type Job = SubcontractorJob

export const jobColumns = ({ ofFirm }: JobColumnOptions = {}): Column<Job>[] => [
  column<Job>('FORMS.REFERENCE', 'uniqueName', 'STRING'),
  column<Job>('LIST.GENERAL.NAME', '_id', 'SUBCONTRACTOR_JOB', {
    nameSource: 'name',
    card: 'title',
    width: '200px',
  }),
  column<Job>('LIST.GENERAL.DESCRIPTION', 'description', 'STRING', { wraps: true }),
  column<Job>('LIST.GENERAL.STATE', 'jobState', 'SUBCONTRACTOR_JOB_STATE', { card: 'text' }),
  column<Job>('SUBCONTRACTOR.NAME', 'subcontractorRef', 'ENTITY_RELATION', {
    // On a firm's own list this column would repeat the same firm in each row.
    when: () => !ofFirm,
    card: 'start',
  }),
  column<Job>('LIST.DATE.BEGINNING_DATE', 'startDate', 'SORTDATE', { card: 'end', order: 'desc' }),
  column<Job>('LIST.DATE.COMPLETION_DATE', 'endDate', 'SORTDATE'),
  column<Job>('COMPANY.LABEL', 'companyRef', 'ENTITY_RELATION'),
  column<Job>('CREATED_BY', 'createdByRef', 'ENTITY_RELATION'),
  column<Job>('FORMS.ASSIGNEE', 'assigneeRefs', 'ENTITY_RELATION'),
  column<Job>('COMPANY.APPROVED_BY', 'approvedByRef', 'ENTITY_RELATION'),
  column<Job>('CREATION_DATE', 'creationDate', 'SORTDATE'),
]

/**
 * `rows` is a function so that the buttons see the rows of the moment, not those present when the
 * buttons were made.
 */
interface ListedJobs {
  rows(): readonly Job[] | undefined
  firm?: Subcontractor
  /** Runs before a new job is begun; false stops it. */
  beforeNew?(): Promise<boolean>
}

export function jobButtons({ rows, firm, beforeNew }: ListedJobs): HeaderButton[] {
  // False while the rows are still unread as well as when there are none, so there is no report on
  // an empty list.
  const when = () => !!rows()?.length
  return [
    { label: 'ACTIONS.REPORT', icon: 'fa-file-pdf', when, click: () => downloadReport(false, firm) },
    { label: 'ACTIONS.ONGOING_REPORT', icon: 'fa-file-pdf', when, click: () => downloadReport(true, firm) },
    createButton({
      label: 'SUBCONTRACTOR_JOB.ACTIONS.NEW',
      permission: { allOf: ['SUBCONTRACTOR_CREATE', 'UI_GENERAL_CREATE'] },
      // Also true without a firm, since `undefined` differs from `PROHIBITED`.
      when: () => firm?.state !== 'PROHIBITED',
      // Just an exact false stops here. A list without `beforeNew` gives undefined and goes
      // straight on to the new job, with no firm's id if it has no firm.
      click: async () =>
        (await beforeNew?.()) !== false && go('subcontractor.new-job', { subcontractorId: firm?._id }),
    }),
  ]
}
