/*
 * Builds the columns and header buttons for lists of training sessions. The columns share a common
 * start and differ at the end, depending on whether the list is the ministry's. The buttons get
 * the list as functions, so the spreadsheet is made from the query that holds at the moment of the
 * click. The download first asks whether a report can be had and only then requests the file.
 */
import type { ReportQuery, EntityQuery } from '@/core/records/types'
import { ministryButtons } from '@/features/prescriptions'
import {
  createButton,
  type Column,
  column,
  go,
  type HeaderButton,
  openNewRecord,
} from '@/framework/listScreen'
import { t } from '@/ui/translate'
import { inMinutes } from '../inMinutes'
import type { TrainingSession } from './trainingSession'

/**
 * The columns of every list of training sessions. For the ministry's list they say how its report went, and not
 * whether the session has been held.
 */
export const sessionColumns = ({ forMinistry = false } = {}): Column<TrainingSession>[] => [
  column('LIST.GENERAL.NAME', '_id', 'TRAININGSESSION', { card: 'title' }),
  column('COMPANY.LABEL', 'companyRefs', 'ENTITY_RELATION', { card: 'text' }),
  column('LIST.GENERAL.DATE', 'endDate', 'SORTDATE', { card: 'end', order: 'desc' }),
  column('LIST.GENERAL.TRAINEE', 'assigneeRefs', 'ENTITY_RELATION'),
  column(inMinutes('LIST.GENERAL.DURATION'), 'durationInMilliseconds', 'DURATION'),
  column('LIST.GENERAL.TOTAL_ATTENDEE', 'totalAttendee', 'INTEGER'),
  ...(forMinistry
    ? [
        column<TrainingSession>('IBYS.STATUS', 'ministerySendState', 'MINISTERY_SEND_STATES', {
          card: 'start',
        }),
        ...ministryButtons<TrainingSession>(({ _id, ministerySendState }) => {
          // A missing state counts like NOT_SENT: the falsy value spreads to nothing, and the link
          // carries only the trainingId. With any other state it also carries scrollToSendLog.
          const wasSent = ministerySendState && ministerySendState !== 'NOT_SENT'
          return go('training', { trainingId: _id, ...(wasSent && { scrollToSendLog: 'true' }) })
        }),
      ]
    : [
        column<TrainingSession>('LIST.GENERAL.STATE', 'completed', 'TRAINING_COMPLETION_STATES', {
          card: 'start',
        }),
      ]),
]

/** Saves the server's spreadsheet of the listed sessions. */
async function downloadDetails(listQuery: EntityQuery | ReportQuery, foundIds?: string[]): Promise<void> {
  // Loaded with the first download, so that showing a list doesn't need it.
  const { downloadService } = await import('@/framework/downloads/downloadService')
  const list = { path: 'training' as const, listQuery, foundIds }
  // The same list goes into the check and the download, so both concern the same sessions. After a
  // negative answer nothing more happens here.
  if (!(await downloadService.checkExcelReport(list))) return
  await downloadService.downloadQueriedItemsWithPost({
    ...list,
    subPath: 'detailed-excel-report',
    format: 'excel',
    fileName: t('BACKEND.EXCEL.SHEETNAME.TRAINING_SESSION'),
  })
}

/**
 * Functions rather than values, because the button outlives a single state of the list.
 */
interface ShownSessions {
  rows(): readonly object[] | undefined
  /** What they were found with. */
  query(): EntityQuery | ReportQuery
}

export const sessionSheetButton = ({ rows, query }: ShownSessions): HeaderButton => ({
  label: 'ACTIONS.DETAILED_EXCEL',
  icon: 'fa-file-excel',
  testId: 'detailed-excel-button',
  exports: true,
  // Rows that aren't there yet count like an empty list.
  when: () => !!rows()?.length,
  click: (foundIds) => downloadDetails(query(), foundIds),
})

/** Of a list that isn't the ministry's. Without a company its page is asked for on the way. */
export const sessionButtons = (shown: ShownSessions): HeaderButton[] => [
  createButton({
    label: 'ACTIONS.NEW.TRAINING',
    permission: 'TRAINING_CREATE',
    click: () => openNewRecord('company.training-new'),
  }),
  {
    label: 'ACTIONS.BATCH.TRAINING',
    icon: 'fa-file-import',
    permission: { allOf: ['UI_GENERAL_CREATE', 'UI_IMPORT'] },
    click: () => openNewRecord('company.training-import'),
  },
  sessionSheetButton(shown),
]
