/*
 * Builds the columns for tables of subcontractors' employees. The settings can add the firm with
 * the prohibition columns, and the state of each employee's documents. The states come through a
 * function that is called anew whenever a cell or the column's condition needs them, so they may
 * arrive after the columns were made.
 */
import { rendererService } from '@/framework/renderers/rendererService'
import { type Column, column } from '@/framework/table/columns'
import { status } from '@/framework/renderers/markup'
import { codeText, t } from '@/ui/translate'
import { type DocumentStateMap, documentStateTone } from '../documents/requiredDocuments'
import { prohibitionColumns } from '../prohibition/prohibitionColumns'
import type { SubcontractorEmployee } from './subcontractorEmployee'

interface EmployeeTableSettings {
  /** With their firm and what a ban says: for lists that are not about one firm. */
  withProhibition?: boolean
  /** By id: adds the state of their documents for a job. */
  documentStates?: () => DocumentStateMap | undefined
}

/** The columns of every list of subcontractors' employees. */
export function employeeColumns({ withProhibition, documentStates }: EmployeeTableSettings = {}) {
  const renderText = rendererService.Renderer('STRING')
  const isProhibitionShown = () => !!withProhibition
  const columns: Column<SubcontractorEmployee>[] = [
    column('SUBCONTRACTOR_EMPLOYEE.INTERNAL_OR_PASSPORT_NUMBER', 'uniqueName', (number, type, row) =>
      renderText(number || row.internalOrPassportNumber, type, row),
    ),
    column('LIST.GENERAL.FULL_NAME', '_id', 'SUBCONTRACTOR_EMPLOYEE', { card: 'title', order: 'asc' }),
    column('LIST.GENERAL.DUTY', 'occupation', 'STRING', { card: 'text' }),
    column('SUBCONTRACTOR.SUBCONTRACTOR_COUNT', 'subcontractorRef', 'ENTITY_RELATION', {
      when: isProhibitionShown,
      card: 'end',
    }),
    ...prohibitionColumns<SubcontractorEmployee>(isProhibitionShown),
    column(
      'SUBCONTRACTOR.DOCUMENT_STATE',
      '_id',
      (id: string, type) => {
        // Undefined while there are no states, or none for this employee; the cell then reads
        // UNDEFINED.
        const state = documentStates?.()?.[id]
        const text = state
          ? codeText(`SUBCONTRACTOR.DOCUMENT_APPROVAL_STATE.STATES.${state}`)
          : t('UNDEFINED')
        // Only the display gets markup. For other types the bare text is returned, so that tags
        // and tone don't mix with the words.
        return type === 'display' ? status(documentStateTone(state), text) : text
      },
      { when: () => !!documentStates?.(), card: 'start' },
    ),
  ]
  return columns
}
