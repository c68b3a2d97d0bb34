import { isSameContent } from './mergeRecord'

/**
 * Before a save: the fields that a choice has hidden lose their values. What was hidden before the edit already, and is
 * as it was, stays.
 *
 * @example dropHidden(record, screen.stored, ['refuseDate'], ({ approve }) => !approve)
 */
export function dropHidden<Kind extends object>(
  record: Kind,
  before: Readonly<Kind>,
  fields: readonly (keyof Kind)[],
  isShown: (record: Readonly<Kind>) => unknown,
): void {
  if (isShown(record)) return
  const wasHidden = !isShown(before)
  for (const field of fields)
    if (!wasHidden || !isSameContent(record[field], before[field]))
      Object.assign(record, { [field]: undefined })
}
