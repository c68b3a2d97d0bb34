import type { ReferenceItem } from '@/core/records/types'
import { findText, t } from '@/ui/translate'

/** The server may know procedures that have no text here. */
export const procedureName = ({ _id, name }: Partial<ReferenceItem>): string =>
  findText(`INTERVENTION.PROCEDURE_TYPES.${_id}`) ?? name ?? t('UNDEFINED')
