/*
 * Defines the columns and header buttons for lists of a firm's machines, shared by the general
 * lists and the list on a job. The caller's options decide the variant: `documentStates` adds the
 * document column and is also what the prohibition columns' condition looks at, while `create`,
 * `choose` and `job` adapt the buttons.
 */
import { type Column, column, createButton, go, type HeaderButton, inform, t } from '@/framework/listScreen'
import { labelService } from '@/framework/modules/labels'
import { entryOf } from '@/framework/renderers/lookups'
import { status } from '@/framework/renderers/markup'
import {
  type DocumentStateMap,
  documentStateTone,
  isSubcontractorJobEndDateBeforeToday,
} from '../documents/requiredDocuments'
import { prohibitionColumns } from '../prohibition/prohibitionColumns'
import type { SubcontractorMachinery } from './subcontractorMachinery'

type Row = SubcontractorMachinery
/** Of all documents that the job requires of the machine. */
const documentColumn = (states: () => DocumentStateMap): Column<Row> =>
  column(
    'SUBCONTRACTOR.DOCUMENT_STATE',
    '_id',
    (id: string, type) => {
      // The function is called for each cell, so a redrawn row shows the states of that moment.
      const state = states()[id]
      const text = labelService.label('subcontractorDocumentState', state)
      // Only the display gets the coloured markup; for other purposes, and for a machine without a
      // state, the cell gives the plain label.
      return type === 'display' && state ? status(documentStateTone(state), text) : text
    },
    { card: 'start', keptInSight: true },
  )

interface MachineryTable {
  /** With the states of their documents, the columns are those of a job's machines. */
  documentStates?: () => DocumentStateMap
  /** Banned machines are among them. */
  withBanned?: boolean
}

/**
 * The default makes a call without arguments valid: the ten fixed columns, then the prohibition
 * columns, and no document column.
 */
export const machineryColumns = ({ documentStates, withBanned }: MachineryTable = {}): Column<Row>[] => [
  column('FORMS.REFERENCE', 'uniqueName', 'STRING', { fixed: true }),
  column('FORMS.NAME', '_id', 'SUBCONTRACTOR_MACHINERY', { card: 'title', fixed: true }),
  column('machineries.EQUIPMENT_TYPE', 'machineryTypeRef', entryOf('machineryTypes')),
  column('SUBCONTRACTOR.NAME', 'subcontractorRef', 'ENTITY_RELATION', { card: 'text' }),
  column('SUBCONTRACTOR.MACHINERY.BRAND', 'model', 'STRING'),
  column('LIST.GENERAL.CAPACITY', 'capacity', 'STRING'),
  column('SUBCONTRACTOR.MACHINERY.INTERNAL_UNIQUE_NAME', 'internalUniqueName', 'STRING'),
  column('machinery.DATE_OF_MANUFACTURE', 'dateOfManufacture', 'SORTDAY'),
  column('machineries.LAST_INSPECTION_DATE', 'checkedAt', 'SORTDAY'),
  column('machinery.NEXT_INSPECTION_DATE', 'toBeCheckedAt', 'SORTDAY', { card: 'end' }),
  ...prohibitionColumns<Row>(() => !documentStates, { keptInSight: withBanned }),
  ...(documentStates ? [documentColumn(documentStates)] : []),
]

interface MachineryButtons {
  /** Replaces the page of a new machine. */
  create?(): unknown
  /** Lets the user choose the job's machines. */
  choose?(): unknown
  /**
   * Taken from the signature of the date check, so the type follows whatever that function
   * accepts.
   */
  job?: Parameters<typeof isSubcontractorJobEndDateBeforeToday>[0]
}

/**
 * All three buttons ask for it, choosing and importing included.
 */
const permission = 'SUBCONTRACTOR_MACHINERY_CREATE'

/** On a page of no firm, the pages behind them ask for it. */
export const machineryButtons = ({ create, choose, job }: MachineryButtons = {}): HeaderButton[] => [
  createButton({
    label: 'SUBCONTRACTOR_MACHINERY.ACTIONS.NEW',
    permission,
    click: create ?? (() => go('subcontractor.new-machinery')),
  }),
  ...(choose
    ? [
        {
          label: 'MACHINERY.ACTIONS.ADD_OR_REMOVE',
          icon: 'fa-list-check',
          permission,
          click: choose,
        } as const,
      ]
    : []),
  {
    label: 'SUBCONTRACTOR_MACHINERY.ACTIONS.BATCH',
    icon: 'fa-file-import',
    permission,
    // The end date is checked at the click, not when the buttons are built, so a page left open
    // past the job's last day still gets the message instead of the import.
    click: () =>
      isSubcontractorJobEndDateBeforeToday(job)
        ? inform({ message: t('SUBCONTRACTOR.DOCUMENT_CANNOT_BE_UPDATED') })
        : go('subcontractor.subcontractor-machinery-import'),
  },
]
