import { type Column, column } from '@/framework/listScreen'
import type { Blueprint } from './blueprint'

/** Of every table of floor plans. */
export const blueprintColumns = (): Column<Blueprint>[] => [
  column('drct_list_blueprint-list.REFERENCE', 'uniqueName', 'STRING', { card: 'start' }),
  column('LIST.GENERAL.NAME', '_id', 'BLUEPRINT', { card: 'title' }),
  column('CREATED_BY', 'createdByRef', 'ENTITY_RELATION'),
  column('COMPANY.RELATED', 'companyRef', 'COMPANY', { card: 'text' }),
  column('CREATION_DATE', 'creationDate', 'SORTDATE', { card: 'end', order: 'desc' }),
]
